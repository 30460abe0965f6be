/*
 * Supplies the shared text page with the address and title of the changelog, passes the loaded
 * text through the changelog rewriting before it is shown, and puts the credits link beneath it.
 */
import { customElement } from "lit/decorators.js";
import { renderCreditsLink } from "./renderCreditsLink";
import { rewriteChangelog } from "./rewriteChangelog";
import { TextFileModal } from "./TextFileModal";

const CHANGELOG_URL = "/changelog.md";

/** The changelog of the game. */
@customElement("news-modal")
export class NewsModal extends TextFileModal {
  protected override readonly url = CHANGELOG_URL;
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
