/*
 * Fetches a Markdown file at the first opening, converts it to HTML and shows it either inline or
 * in a dialog. Subclasses give the address and title, and may override `rewrite` and `renderEnd`.
 * Loading sets `markdown`, its change starts the conversion in `willUpdate`, and `render` shows a
 * loading text until that promise settles.
 */
import { html, nothing, type PropertyValues, type TemplateResult } from "lit";
import { property } from "lit/decorators.js";
import { unsafeHTML } from "lit/directives/unsafe-html.js";
import { until } from "lit/directives/until.js";
import { CLIENT_VERSION } from "../../foundation/clientVersion";
import { openAnnouncedUrl } from "../../foundation/page/officialChannels";
import type { TextKey, TextKeyPart } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { BaseModal } from "../../kit/modal/BaseModal";
import { renderModalHeader } from "../../kit/modal/renderModalHeader";

/** Shows a Markdown file from the server. */
export abstract class TextFileModal extends BaseModal {
  /** Empty until the file is loaded. */
  @property() markdown = "";
  protected abstract readonly url: string;
  protected abstract readonly titleKey: TextKey;
  private initialized = false;
  private content?: Promise<TemplateResult>;

  protected override onOpen(): void {
    // The flag is set before the request starts, so opening the page again while the file is still
    // loading sends no second request.
    if (this.initialized) return;
    this.initialized = true;
    void this.load();
  }

  private async load(): Promise<void> {
    try {
      // The version is part of the address, so a copy that the browser cached under another
      // version is not used.
      const version = encodeURIComponent(CLIENT_VERSION.trim());
      const reply = await fetch(`${this.url}?v=${version}`);
      // `fetch` rejects when the network fails but resolves for a status such as 404, so both this
      // check and the `catch` are needed.
      this.markdown = reply.ok ? this.rewrite(await reply.text()) : text("load_failed");
    } catch {
      this.markdown = text("load_failed");
    }
  }

  /**
   * Lets a subclass change the text of a successful reply before it is converted. The failure text
   * doesn't pass through here.
   */
  protected rewrite(text: string): string {
    return text;
  }

  override willUpdate(changed: PropertyValues<this>): void {
    // The promise is made only when the text changes and is kept in a field. A new one at each
    // render would make `until` fall back to the loading text.
    if (changed.has("markdown") && this.markdown) this.content = convert(this.markdown);
  }

  /** Opens links in a new tab, so that the game stays open. */
  private readonly followLink = (event: Event): void => {
    // The links come from inserted HTML and carry no listeners, so the container handles their
    // clicks. `closest` also finds the link if the press hit an element inside it.
    const link = (event.target as Element).closest("a");
    if (!link) return;
    event.preventDefault();
    if (link.origin === location.origin) window.open(link.href, "_blank");
    else void openAnnouncedUrl(link.href);
  };

  protected renderEnd(): unknown {
    return nothing;
  }

  override render() {
    const title = translate(this.titleKey);
    const loading = html`<p>${text("loading")}</p>`;
    const page = html`
      <div class="flex h-full min-h-0 flex-col lg:max-h-[calc(100vh-8rem)]">
        ${renderModalHeader({
          title,
          onBack: () => this.close(),
          ariaLabel: translate("common.back"),
        })}
        <div class="app-page-scroll min-h-0 flex-1 overflow-y-auto p-4 lg:p-6">
          <div class="news-text" dir="auto" @click=${this.followLink}>
            ${this.content ? until(this.content, loading) : loading}
          </div>
          ${this.renderEnd()}
        </div>
      </div>
    `;
    if (this.inline) return html`<div class=${this.modalContainerClass}>${page}</div>`;
    return html`<o-modal .title=${title} hideHeader hideCloseButton>${page}</o-modal>`;
  }
}

async function convert(markdown: string): Promise<TemplateResult> {
  try {
    const { renderMarkdown } = await import("./renderMarkdown");
    // `unsafeHTML` inserts the string without escaping it, so it may only be given the sanitized
    // output of `renderMarkdown`.
    return html`${unsafeHTML(await renderMarkdown(markdown))}`;
  } catch {
    return html`<p>${text("load_failed")}</p>`;
  }
}

function text(key: TextKeyPart<"news.">): string {
  return translate(`news.${key}`);
}
