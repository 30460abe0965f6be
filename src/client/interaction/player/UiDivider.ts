import { html, LitElement, type TemplateResult } from "lit";
import { customElement, property } from "lit/decorators.js";

const margins = new Map([
  ["sm", "my-1"],
  ["md", "my-2"],
  ["lg", "my-4"],
]);

/** A thin line between two parts of a card. */
@customElement("ui-divider")
export class UiDivider extends LitElement {
  @property() spacing = "md";
  /** A CSS class that sets the background colour. */
  @property() color = "";

  override createRenderRoot(): this {
    return this;
  }

  override render(): TemplateResult {
    const margin = margins.get(this.spacing) ?? margins.get("md");
    return html`
      <div
        role="separator"
        aria-hidden="true"
        class="h-px ${margin} ${this.color || "bg-white/10"}"
      ></div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "ui-divider": UiDivider;
  }
}
