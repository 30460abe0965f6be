import { html, LitElement } from "lit";
import { property } from "lit/decorators.js";

/**
 * One row of the settings page: words on one side, a control on the other. It
 * stores nothing, whoever holds it hears of a change.
 */
export abstract class SettingControl extends LitElement {
  @property() label = "Setting";
  @property() description = "";
  /** One of the settings that have to be found. */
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

/** The browser's own "change" says nothing that the control does not say better. */
export function stopEvent(event: Event): void {
  event.stopPropagation();
}
