import { html, LitElement, nothing, type PropertyValues } from "lit";
import { customElement, property, state } from "lit/decorators.js";
import { loadServerConfig } from "../../api/config/loadServerConfig";
import { buildGameUrl } from "../../api/routing/serviceUrls";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { translate } from "../../foundation/text/translate";
import { copyToClipboard } from "../copyToClipboard";
import { icon } from "../icons";

const mask = "•".repeat(8);

/** Shows the id of a game and copies the way into it. */
@customElement("copy-button")
export class CopyButton extends LitElement {
  @property({ attribute: "lobby-id" }) lobbyId = "";
  /** Goes into the copied link, with `includeLobbyQuery`. */
  @property({ attribute: "lobby-suffix" }) lobbySuffix = "";
  @property({ attribute: "include-lobby-query", type: Boolean }) includeLobbyQuery = false;
  /** Copied in place of a link. */
  @property({ attribute: "copy-text" }) copyText = "";
  /** Shown in place of the id. */
  @property({ attribute: "display-text" }) displayText = "";
  @property({ attribute: "show-visibility-toggle", type: Boolean }) showVisibilityToggle = true;
  @property({ attribute: "show-copy-icon", type: Boolean }) showCopyIcon = true;
  @property({ type: Boolean }) compact = false;

  @state() private copySuccess = false;
  @state() private lobbyIdVisible = true;

  override createRenderRoot(): this {
    return this;
  }

  /** Only what the eye can show again may be hidden. */
  private get hidesId(): boolean {
    return Boolean(this.lobbyId) && this.showVisibilityToggle && !this.compact;
  }

  override willUpdate(changed: PropertyValues<this>): void {
    if (changed.has("lobbyId")) this.lobbyIdVisible = new UserSettings().lobbyIdVisibility();
    if (changed.has("lobbyId") || changed.has("copyText")) this.copySuccess = false;
    if (!this.hidesId) this.lobbyIdVisible = true;
  }

  private get plainText(): string {
    return this.displayText || this.lobbyId || this.copyText;
  }

  private get shownText(): string {
    if (this.copySuccess) return translate("common.copied");
    return this.lobbyIdVisible ? this.plainText : mask;
  }

  private readonly copy = async (): Promise<void> => {
    const text = this.copyText || (await this.findLink());
    if (!text) {
      alert(translate("private_lobby.copy_failed"));
      return;
    }
    await copyToClipboard(
      text,
      () => {
        this.copySuccess = true;
      },
      () => {
        this.copySuccess = false;
      },
    );
  };

  private async findLink(): Promise<string | null> {
    if (crazyGames.isOnCrazyGames()) return crazyGames.createInviteLink(this.lobbyId);
    try {
      const query = new URLSearchParams({ lobby: "", s: this.lobbySuffix });
      return buildGameUrl(
        await loadServerConfig(),
        this.lobbyId,
        this.includeLobbyQuery ? query.toString() : null,
      );
    } catch (error) {
      console.warn("No link to the game", error);
      return null;
    }
  }

  override render() {
    const cannotCopy = !this.copyText && !this.lobbyId;
    const hint = translate("common.click_to_copy");
    // The label says what a press does, so it hides the text from who only hears it.
    const heardText = this.lobbyIdVisible ? this.plainText : nothing;
    const news = html`<span class="sr-only" role="status">
      ${this.copySuccess ? translate("common.copied") : nothing}
    </span>`;
    if (this.compact) {
      return html`
        <button
          type="button"
          class="copy-button-compact ${this.copySuccess ? "font-sans" : "font-mono"}"
          title=${hint}
          aria-label=${hint}
          aria-description=${heardText}
          ?disabled=${cannotCopy}
          @click=${this.copy}
        >
          ${this.shownText}
        </button>
        ${news}
      `;
    }
    return html`
      <div class="copy-button">
        ${this.showVisibilityToggle ? this.renderEye() : nothing}
        <button
          type="button"
          class="copy-button-text ${this.copySuccess ? "font-sans" : "font-mono"}"
          dir="auto"
          title=${hint}
          aria-label=${hint}
          aria-description=${heardText}
          ?disabled=${cannotCopy}
          @click=${this.copy}
        >
          ${this.shownText}
        </button>
        ${
          this.showCopyIcon
            ? html`
              <button
                type="button"
                title=${hint}
                aria-label=${hint}
                ?disabled=${cannotCopy}
                @click=${this.copy}
              >
                ${icon(this.copySuccess ? "check" : "copy", "size-4")}
              </button>
            `
            : nothing
        }
      </div>
      ${news}
    `;
  }

  private renderEye() {
    const hint = translate("user_setting.toggle_visibility");
    return html`
      <button
        type="button"
        title=${hint}
        aria-label=${hint}
        aria-pressed=${this.lobbyIdVisible}
        ?disabled=${!this.lobbyId}
        @click=${() => {
          this.lobbyIdVisible = !this.lobbyIdVisible;
        }}
      >
        ${icon(this.lobbyIdVisible ? "eye" : "eyeOff", "size-4")}
      </button>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "copy-button": CopyButton;
  }
}
