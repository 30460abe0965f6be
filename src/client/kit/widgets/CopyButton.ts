/*
 * Renders a button that shows a game's id, or a text given instead, and copies a link or a fixed
 * text when clicked. Before each render, `willUpdate` brings the visibility and the "copied" state
 * in line with the changed properties. A click takes `copyText` or builds a link, and the
 * clipboard callbacks then set `copySuccess`, which changes the label, the font and the status for
 * screen readers.
 */
import { html, LitElement, nothing, type PropertyValues } from "lit";
import { customElement, property, state } from "lit/decorators.js";
import { loadServerConfig } from "../../api/config/loadServerConfig";
import { buildGameUrl } from "../../api/routing/serviceUrls";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { translate } from "../../foundation/text/translate";
import { copyToClipboard } from "../copyToClipboard";
import { icon } from "../icons";

/**
 * The mask has a fixed length, so it does not show how long the hidden id is.
 */
const mask = "•".repeat(8);

/** Shows the id of a game and copies a link to the game. */
@customElement("copy-button")
export class CopyButton extends LitElement {
  @property({ attribute: "lobby-id" }) lobbyId = "";
  /** Added to the copied link if `includeLobbyQuery` is set. */
  @property({ attribute: "lobby-suffix" }) lobbySuffix = "";
  @property({ attribute: "include-lobby-query", type: Boolean }) includeLobbyQuery = false;
  /** Copied instead of a link. */
  @property({ attribute: "copy-text" }) copyText = "";
  /** Shown instead of the id. */
  @property({ attribute: "display-text" }) displayText = "";
  @property({ attribute: "show-visibility-toggle", type: Boolean }) showVisibilityToggle = true;
  @property({ attribute: "show-copy-icon", type: Boolean }) showCopyIcon = true;
  @property({ type: Boolean }) compact = false;

  @state() private copySuccess = false;
  /**
   * Starts from the user's setting for each new id. The eye button changes only this field, not
   * the stored setting.
   */
  @state() private lobbyIdVisible = true;

  override createRenderRoot(): this {
    return this;
  }

  /** The id may be hidden only if there is a button to show it again. */
  private get canHideId(): boolean {
    return Boolean(this.lobbyId) && this.showVisibilityToggle && !this.compact;
  }

  override willUpdate(changed: PropertyValues<this>): void {
    // A new id reads the setting again, which discards what the eye button had chosen for the
    // previous id.
    if (changed.has("lobbyId")) this.lobbyIdVisible = new UserSettings().lobbyIdVisibility();
    // No timer resets the "copied" label. It stays until the id or the text to copy changes, or a
    // later copy fails.
    if (changed.has("lobbyId") || changed.has("copyText")) this.copySuccess = false;
    // Must come after the setting is read, because it overrules it. A compact button, for example,
    // shows its id even if the setting says hidden, since it has no eye button.
    if (!this.canHideId) this.lobbyIdVisible = true;
  }

  private get plainText(): string {
    // The order differs from that of copying: here the id comes before `copyText`, while a click
    // prefers `copyText` to the link.
    return this.displayText || this.lobbyId || this.copyText;
  }

  private get shownText(): string {
    if (this.copySuccess) return translate("common.copied");
    return this.lobbyIdVisible ? this.plainText : mask;
  }

  private readonly copy = async (): Promise<void> => {
    // The link is built only on a click, so the server configuration is not needed for rendering.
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

  /**
   * Gives null instead of throwing when the configuration or the address fails, so that `copy` can
   * tell the player.
   */
  private async findLink(): Promise<string | null> {
    if (crazyGames.isOnCrazyGames()) return crazyGames.createInviteLink(this.lobbyId);
    try {
      // With the suffix "abc" the query becomes "lobby=&s=abc". It is passed on only if
      // `includeLobbyQuery` is set.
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
    // Without a fixed text and without an id there is nothing to copy, so the copy buttons are
    // disabled. A `displayText` alone does not enable them.
    const cannotCopy = !this.copyText && !this.lobbyId;
    const hint = translate("common.click_to_copy");
    // `aria-label` replaces the text for screen readers, so the description must contain it.
    const accessibleText = this.lobbyIdVisible ? this.plainText : nothing;
    // The status element is always rendered and only its text changes, because screen readers
    // announce changes inside an existing live region more reliably than a newly added one.
    const copyStatus = html`<span class="sr-only" role="status">
      ${this.copySuccess ? translate("common.copied") : nothing}
    </span>`;
    if (this.compact) {
      return html`
        <button
          type="button"
          class="copy-button-compact ${this.copySuccess ? "font-sans" : "font-mono"}"
          title=${hint}
          aria-label=${hint}
          aria-description=${accessibleText}
          ?disabled=${cannotCopy}
          @click=${this.copy}
        >
          ${this.shownText}
        </button>
        ${copyStatus}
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
          aria-description=${accessibleText}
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
      ${copyStatus}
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
