/*
 * Shows a Discord user's name, with the picture beside it if there is an address for one. The data
 * comes in as a property, and a new object renders the element again.
 */
import { html, LitElement, nothing } from "lit";
import { customElement, property } from "lit/decorators.js";
import type { DiscordUser } from "../../../protocol/services/account";
import { discordAvatarUrl } from "../../foundation/platform/discordAvatarUrl";
import { translate } from "../../foundation/text/translate";

/** The player's name and picture on Discord. */
@customElement("discord-user-header")
export class DiscordUserHeader extends LitElement {
  /**
   * An object can't be passed as an attribute, so it has to be set as a property. Null leaves the
   * name empty and shows no picture.
   */
  @property({ attribute: false }) data: DiscordUser | null = null;

  override createRenderRoot(): this {
    return this;
  }

  /**
   * The bdi element keeps a name in a right-to-left script from changing the order of the text
   * around it.
   */
  override render() {
    const avatarUrl = this.data && discordAvatarUrl(this.data);
    return html`
      <div class="mt-2 flex items-center gap-3">
        ${
          avatarUrl
            ? html`
              <img
                class="size-12 rounded-full border-2 border-white/20"
                src=${avatarUrl}
                width="48"
                height="48"
                alt=${translate("discord_user_header.avatar_alt")}
              />
            `
            : nothing
        }
        <bdi class="min-w-0 font-bold break-words text-white">${this.data?.username}</bdi>
      </div>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "discord-user-header": DiscordUserHeader;
  }
}
