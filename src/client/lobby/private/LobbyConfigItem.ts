/*
 * Shows a label with its value below it in a small card, and renders again when either property
 * changes.
 */
import { html, LitElement } from "lit";
import { customElement, property } from "lit/decorators.js";

/** One setting of a lobby. */
@customElement("lobby-config-item")
export class LobbyConfigItem extends LitElement {
  @property() label = "";
  /**
   * Set as a property only, so the value can be anything that Lit renders, not just text.
   */
  @property({ attribute: false }) value: unknown = "";

  /**
   * Renders without a shadow root, so that the page's utility classes apply.
   */
  override createRenderRoot(): this {
    return this;
  }

  override render() {
    return html`
      <div
        class="flex h-full flex-col items-center justify-center gap-1 rounded-xl border
          border-white/10 bg-white/5 p-3 text-center"
      >
        <span class="text-xs opacity-60">${this.label}</span>
        <span class="w-full font-bold wrap-break-word text-white">${this.value}</span>
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "lobby-config-item": LobbyConfigItem;
  }
}
