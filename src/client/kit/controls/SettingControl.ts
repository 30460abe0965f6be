import { html, LitElement } from "lit";
import { property } from "lit/decorators.js";

/**
 * One row of the settings page, with texts and a control. It stores nothing: it reports each
 * change to its parent element by a "change" event.
 */
export abstract class SettingControl extends LitElement {
  @property() label = "Setting";
  @property() description = "";
  /** Whether this is one of the hidden settings. */
  @property({ type: Boolean }) easter = false;

  override createRenderRoot(): this {
    return this;
  }

  protected announceChange(detail: Record<string, unknown>): void {
    this.dispatchEvent(new CustomEvent("change", { detail, bubbles: true, composed: true }));
  }

  protected get rowClass(): string {
    return this.easter ? "setting-row easter" : "setting-row";
  }

  protected renderTexts() {
    return html`
      <div class="setting-texts">
        <div class="setting-label">${this.label}</div>
        <div class="setting-description">${this.description}</div>
      </div>
    `;
  }
}

/** Hides the browser's own "change" event, since the control sends one with more details. */
export function stopEvent(event: Event): void {
  event.stopPropagation();
}
