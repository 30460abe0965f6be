import { html, LitElement } from "lit";
import { customElement, query } from "lit/decorators.js";
import { CLIENT_VERSION } from "../../foundation/clientVersion";
import { localStore } from "../../foundation/storage";
import { translate } from "../../foundation/text/translate";
import { isBusyWithMatch } from "./isBusyWithMatch";
import type { NewsModal } from "./NewsModal";
import "./NewsModal";

const lastSeenKey = "last-seen-version";
/** Lets the player see the page before the news open. */
const delayMs = 500;

/** Opens the news. If the player last read those of another version, they open without a click. */
@customElement("news-button")
export class NewsButton extends LitElement {
  @query("news-modal") private readonly newsModal!: NewsModal;

  override createRenderRoot(): this {
    return this;
  }

  override connectedCallback(): void {
    super.connectedCallback();
    this.checkForNewVersion();
  }

  checkForNewVersion(): void {
    const lastSeen = localStore.get(lastSeenKey);
    if (lastSeen === null || lastSeen === CLIENT_VERSION) return;
    setTimeout(() => {
      // A player who has opened a match or a lobby sees the news at the next start of the page.
      if (!isBusyWithMatch()) this.open();
    }, delayMs);
  }

  readonly open = (): void => {
    localStore.set(lastSeenKey, CLIENT_VERSION);
    this.newsModal.open();
  };

  override render() {
    return html`
      <button type="button" class="hidden" @click=${this.open}>
        <img src="/images/Megaphone.svg" alt=${translate("news.title")} />
      </button>
      <news-modal></news-modal>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "news-button": NewsButton;
  }
}
