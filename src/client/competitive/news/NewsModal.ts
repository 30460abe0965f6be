import { customElement } from "lit/decorators.js";
import { renderCreditsLink } from "./renderCreditsLink";
import { rewriteChangelog } from "./rewriteChangelog";
import { TextFileModal } from "./TextFileModal";

const CHANGELOG_URL = "/changelog.md";

/** What has changed in the game. */
@customElement("news-modal")
export class NewsModal extends TextFileModal {
  protected override readonly address = CHANGELOG_URL;
  protected override readonly titleKey = "news.title";

  protected override rewrite(text: string): string {
    return rewriteChangelog(text);
  }

  protected override renderEnd(): unknown {
    return renderCreditsLink();
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "news-modal": NewsModal;
  }
}
