/*
 * Draws a button for each official channel that `getOfficialChannels` returns, and hides itself if
 * there is none. The channels are read anew at each render. A click goes through `openExternalUrl`
 * instead of the browser's own navigation.
 */
import { html, LitElement, nothing, type TemplateResult } from "lit";
import { customElement, property } from "lit/decorators.js";
import type { OfficialChannel } from "../../../protocol/services/announcements";
import { getOfficialChannels, openExternalUrl } from "../../foundation/page/officialChannels";
import { staticAssetUrl } from "../../foundation/staticAssets";
import { translate } from "../../foundation/text/translate";

/**
 * Contains no values from outside, so one template serves all renders.
 */
const telegramIcon = html`
  <svg class="size-7" viewBox="0 0 24 24" aria-hidden="true">
    <circle cx="12" cy="12" r="12" fill="#229ED9" />
    <path fill="white" d="M4.8 11.8L18 6.3c.8-.3 1.4.2 1.2 1.1l-2 10c-.2.9-.9 1-1.5.6l-3.4-2.5-1.7 1.7c-.4.4-.9.2-1-.3l-1-3.6-3.7-1.1c-.7-.2-.8-.6-.1-.9z" />
    <path fill="#b9dff1" d="M8.6 13.3l7.5-4.9c.4-.2.7.1.4.4l-5.9 5.5-.4 3-.6-.6z" />
  </svg>
`;

/**
 * A function, so that the address of the picture is looked up while rendering and not when the
 * module is imported.
 */
const baleIcon = () => html`
  <img
    class="size-7 rounded-full"
    src=${staticAssetUrl("/resources/images/BaleIcon.jpg")}
    alt=""
    aria-hidden="true"
    draggable="false"
  />
`;

/** Links to the site's own channels in Telegram and Bale. */
@customElement("official-channel-links")
export class OfficialChannelLinks extends LitElement {
  /** Shows smaller buttons, without a card around them. */
  @property({ type: Boolean, reflect: true }) compact = false;
  /** Has an effect only if `compact` is set. */
  @property({ type: Boolean, attribute: "show-heading" }) showHeading = true;

  /**
   * Renders into the element itself, without a shadow root, since the page's style sheets with
   * classes such as `icon-button` would not reach into one.
   */
  override createRenderRoot(): this {
    return this;
  }

  override render() {
    const { telegram, bale } = getOfficialChannels();
    // If hidden, this element takes no space in the layout.
    this.hidden = !telegram && !bale;
    // `hidden` was set in both directions just before, so the element reappears if a later render
    // finds a channel. It isn't a reactive property of Lit, so setting it here starts no further
    // render.
    if (this.hidden) return nothing;
    const heading = html`
      <p class="text-sm font-bold text-white/80">${translate("announcements.official_channels")}</p>
    `;
    const links = html`
      <div class="flex gap-2">
        ${telegram ? this.renderLink(telegram, "telegram", telegramIcon) : nothing}
        ${bale ? this.renderLink(bale, "bale", baleIcon()) : nothing}
      </div>
    `;
    // Only this form can go without the heading; the card always has it.
    if (this.compact) return html`${this.showHeading ? heading : nothing} ${links}`;
    return html`<div class="app-section-card flex flex-col gap-2">${heading} ${links}</div>`;
  }

  private renderLink(
    { handle, url }: OfficialChannel,
    name: "telegram" | "bale",
    icon: TemplateResult,
  ) {
    // The icons are hidden from screen readers, so this label is the only name of the link. The
    // handle is expected without its "@", which is added here.
    const label = `${translate(`announcements.${name}`)} @${handle}`;
    const open = (event: Event) => {
      // Otherwise the browser would follow `href` as well and open the channel a second time.
      event.preventDefault();
      void openExternalUrl(url);
    };
    // The real address stays in `href`, so the link can still be copied, or opened with the middle
    // mouse button, which sends no `click`.
    return html`
      <a
        class="icon-button ${this.compact ? "size-9" : ""}"
        href=${url}
        target="_blank"
        rel="noopener noreferrer"
        title=${label}
        aria-label=${label}
        @click=${open}
      >
        ${icon}
      </a>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "official-channel-links": OfficialChannelLinks;
  }
}
