import { html, LitElement, nothing } from "lit";
import { customElement } from "lit/decorators.js";
import { openNews } from "../../competitive/news/openNews";
import { duskwardUrl } from "../../foundation/outsideHosts";
import { translate } from "../../foundation/text/translate";
import { NavNotificationController } from "./NavNotificationController";
import { renderDot } from "./navItems";

/** Shows a credit for the game's origin, and a button for the news. */
@customElement("page-footer")
export class PageFooter extends LitElement {
  private readonly notifications = new NavNotificationController(this);

  override createRenderRoot(): this {
    return this;
  }

  override render() {
    return html`
      ${this.renderCredit()} ·
      <button type="button" @click=${this.showNews}>
        ${translate("news.title")} ${this.notifications.showNewsDot() ? renderDot("yellow") : nothing}
      </button>
    `;
  }

  private readonly showNews = (): void => {
    this.notifications.onNewsClick();
    void openNews();
  };

  /**
   * `translatePage` fills in this text, because `translate` would replace the name in it by the
   * name of this game.
   */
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
