/*
 * Asks the player to turn the phone, with an overlay that decides by itself when to appear. The
 * check runs when the element enters the document and again whenever the window is resized. Its
 * result goes into reactive state, from which `render` draws either the dialog or nothing.
 */
import { html, LitElement, nothing } from "lit";
import { customElement, state } from "lit/decorators.js";
import { platformInfo } from "../../foundation/platform/platformInfo";
import { translate } from "../../foundation/text/translate";
import { icon } from "../../kit/icons";
import { onWindow } from "../../kit/pageListeners";
import { hasPhoneApp, isSmallScreen, isStandaloneDisplay } from "../navigation/installPages";
import { renderRotatePhoneIcon } from "./installIcons";

/** Whether an iPhone that opened the game from its home screen is held upright. */
export function shouldShowRotateOverlay(): boolean {
  // Every condition must hold, and the first that fails ends the check. The result describes this
  // moment only, so callers must ask again after the window changes.
  return (
    platformInfo.isIOS &&
    isStandaloneDisplay() &&
    matchMedia("(orientation: portrait)").matches &&
    isSmallScreen()
  );
}

@customElement("orientation-rotate-overlay")
export class OrientationRotateOverlay extends LitElement {
  /**
   * Lit redraws only when the value changes, so the many events of one resize cost little.
   */
  @state() private visible = false;

  override createRenderRoot(): this {
    // Without a shadow root, the style sheets of the page reach the overlay.
    return this;
  }

  override connectedCallback(): void {
    super.connectedCallback();
    // No resize need ever happen, so a phone that is already upright depends on this first check.
    this.updateVisibility();
  }

  /** Turning the phone resizes the window. */
  @onWindow("resize")
  updateVisibility(): void {
    this.visible = shouldShowRotateOverlay();
  }

  override render() {
    if (!this.visible) return nothing;
    return html`
      <div
        class="rotate-overlay rtl-lang"
        role="dialog"
        aria-modal="true"
        aria-live="polite"
        aria-label=${translate("orientation_gate.title")}
      >
        ${renderRotatePhoneIcon("rotate-overlay-phone size-24 text-sky-400")}
        <h2 class="text-2xl font-bold text-white">${translate("orientation_gate.title")}</h2>
        <p class="max-w-sm">${translate("orientation_gate.body")}</p>
        ${hasPhoneApp ? nothing : this.renderCloseButton()}
      </div>
    `;
  }

  /** Sites without a phone app also let players hold the phone upright. */
  private renderCloseButton() {
    // Closing removes the whole element. If it only cleared `visible`, the next resize could bring
    // the overlay back.
    return html`
      <button
        type="button"
        class="icon-button"
        aria-label=${translate("common.close")}
        @click=${() => this.remove()}
      >
        ${icon("close")}
      </button>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "orientation-rotate-overlay": OrientationRotateOverlay;
  }
}
