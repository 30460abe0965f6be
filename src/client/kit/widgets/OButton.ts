import { html, LitElement } from "lit";
import { customElement, property } from "lit/decorators.js";
import { classMap } from "lit/directives/class-map.js";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";

@customElement("o-button")
export class OButton extends LitElement {
  @property() override title = "";
  /** Used instead of `title` if set. */
  @property() translationKey: TextKey | "" = "";
  @property({ type: Boolean }) secondary = false;
  /** As wide as its container. */
  @property({ type: Boolean }) block = false;
  /** Half as wide as its container in wide windows. */
  @property({ type: Boolean }) blockDesktop = false;
  /** As wide and as high as its container. */
  @property({ type: Boolean }) fill = false;
  @property({ type: Boolean }) disable = false;
  @property({ type: Boolean }) submit = false;

  override createRenderRoot(): this {
    return this;
  }

  override render() {
    const classes = {
      "o-button": true,
      secondary: this.secondary,
      wide: this.block,
      "half-desktop": this.blockDesktop,
      filling: this.fill,
    };
    return html`
      <button
        type=${this.submit ? "submit" : "button"}
        class=${classMap(classes)}
        ?disabled=${this.disable}
      >
        ${this.translationKey ? translate(this.translationKey) : this.title}
      </button>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "o-button": OButton;
  }
}
