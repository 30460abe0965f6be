import { html, LitElement } from "lit";
import { customElement } from "lit/decorators.js";
import { openNews } from "../../competitive/news/openNews";
import { duskwardUrl } from "../../foundation/outsideHosts";
import { translate } from "../../foundation/text/translate";

/**
 * Says where the game comes from. The page's own pass fills in the text, because every other
 * way to a text puts the name of this game in place of that one.
 */
@customElement("page-footer")
export class PageFooter extends LitElement {
  override createRenderRoot(): this {
    return this;
  }

  override render() {
    return html`
      ${this.renderCredit()} ·
      <button type="button" class="hover:text-white" @click=${openNews}>${translate("news.title")}</button>
    `;
  }

  private renderCredit() {
    if (!duskwardUrl) return html`<span data-i18n="footer.duskward_credit"></span>`;
    return html`
      <a
        data-i18n="footer.duskward_credit"
        href=${duskwardUrl}
        target="_blank"
        rel="noopener noreferrer"
      ></a>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "page-footer": PageFooter;
  }
}
