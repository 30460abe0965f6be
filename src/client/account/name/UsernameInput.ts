/*
 * Edits a player's name in two fields, the clan tag and the rest, and joins them into one text
 * such as "[AB] Player". A loaded or typed name goes through the same check, which sets the error
 * below the fields and the answer of isValid(). Outside display name mode, the check also writes a
 * valid name to localStorage, and a portal's user name can replace the text later. In display name
 * mode this element stores nothing: other code fills it, reads it and saves it.
 */
import { html, LitElement, nothing } from "lit";
import { customElement, property, state } from "lit/decorators.js";
import { live } from "lit/directives/live.js";
import { sanitizeClanTag } from "../../../protocol/names/clanTag";
import { MAX_DISPLAY_NAME_LENGTH } from "../../../protocol/names/validateDisplayName";
import { showMessage } from "../../foundation/page/showMessage";
import { crazyGames } from "../../foundation/platform/crazyGames";
import { localStore } from "../../foundation/storage";
import { textDirection } from "../../foundation/text/textDirection";
import { translate } from "../../foundation/text/translate";
import { MAX_USERNAME_LENGTH } from "../../foundation/text/validateUsername";
import { generateAnonUsername } from "./generateAnonUsername";
import {
  findDisplayNameError,
  findMatchNameError,
  joinName,
  splitName,
  toMatchName,
  usernameKey,
} from "./playerName";

const maxTagLength = 5;

/**
 * The input for a player's name in matches, which this browser stores. In display name mode, for
 * the name of an account, which the account page saves.
 */
@customElement("username-input")
export class UsernameInput extends LitElement {
  /**
   * Has no brackets. It may hold a single letter while the player types, which the check rejects
   * and joinName leaves out.
   */
  @state() private clanTag = "";
  @state() private baseUsername = "";
  @property({ attribute: "display-name-mode", type: Boolean }) displayNameMode = false;
  /** The error message for the name. Empty if the name is valid or still unchecked. */
  @property() validationError = "";

  /**
   * Kept apart from the error message, because a cleared draft is invalid without showing an
   * error.
   */
  private isNameValid = true;

  /**
   * Renders into the element itself instead of a shadow root, so the page's styles apply and the
   * account page can reach the fields with querySelector.
   */
  override createRenderRoot(): this {
    return this;
  }

  /**
   * Shows the stored or a generated name at once, without waiting for the portal. The portal's
   * name replaces it when it arrives.
   */
  override connectedCallback(): void {
    super.connectedCallback();
    if (this.displayNameMode) return;
    this.parseAndSetUsername(this.getUsername());
    void this.loadPortalName();
  }

  private async loadPortalName(): Promise<void> {
    // Without a name, or if toMatchName leaves too little of it, the name already shown stays.
    const usePortalName = (name: string | undefined | null) => {
      const matchName = name ? toMatchName(name) : null;
      if (matchName) this.parseAndSetUsername(matchName);
    };
    usePortalName(await crazyGames.getUsername());
    await crazyGames.addAuthListener((user) => usePortalName(user?.username));
  }

  getCurrentUsername(): string {
    return joinName({ clanTag: this.clanTag, baseName: this.baseUsername });
  }

  isValid(): boolean {
    return this.isNameValid;
  }

  /**
   * Must run after both parts are set. In a match name, typing a valid text stores it immediately,
   * while an invalid text leaves the last stored name untouched.
   */
  validateAndStore(): void {
    const name = { clanTag: this.clanTag, baseName: this.baseUsername };
    const findError = this.displayNameMode ? findDisplayNameError : findMatchNameError;
    this.validationError = findError(name);
    this.isNameValid = this.validationError === "";
    if (this.isNameValid && !this.displayNameMode) {
      localStore.set(usernameKey, this.getCurrentUsername().trim());
    }
  }

  getUsername(): string {
    // An empty stored text counts as no name, which is why this isn't a check for null alone.
    return localStore.get(usernameKey) || this.generateNewUsername();
  }

  generateNewUsername(): string {
    const name = generateAnonUsername();
    // Stored at once, so the next getUsername() returns the same name instead of a new random one.
    if (!this.displayNameMode) localStore.set(usernameKey, name);
    return name;
  }

  /** Replaces the text by a name that was saved elsewhere. */
  applyStoredUsername(name: string): void {
    // A blank name clears the fields in display name mode. For matches it becomes a generated
    // name, which parseAndSetUsername then stores.
    const isBlank = name.trim() === "";
    if (isBlank && this.displayNameMode) this.clearForNewDisplayNameDraft();
    else this.parseAndSetUsername(isBlank ? generateAnonUsername() : name);
  }

  clearForNewDisplayNameDraft(): void {
    this.clanTag = "";
    this.baseUsername = "";
    this.validationError = "";
    this.isNameValid = false;
  }

  private parseAndSetUsername(name: string): void {
    const { clanTag, baseName } = splitName(name);
    this.clanTag = clanTag;
    this.baseUsername = baseName;
    this.validateAndStore();
  }

  private readonly handleClanTagChange = ({ target }: Event): void => {
    const field = target as HTMLInputElement;
    const clanTag = sanitizeClanTag(field.value);
    // Compares in capitals, so a difference in case alone brings no message.
    if (field.value.toUpperCase() !== clanTag) {
      showMessage(translate("username.tag_invalid_chars"), "red", 2000);
    }
    field.value = clanTag;
    this.clanTag = clanTag;
    this.validateAndStore();
  };

  private readonly handleUsernameChange = ({ target }: Event): void => {
    const field = target as HTMLInputElement;
    // Brackets are reserved for the tag: splitName would read "Play[Q1]er" as the tag "Q1" when
    // the name is loaded again.
    const baseName = field.value.replace(/[[\]]/g, "");
    // After "Player[" the cleaned text is "Player" again, so the state may not change and no
    // update would follow. The field is therefore corrected directly.
    if (field.value !== baseName) {
      showMessage(translate("username.invalid_chars"), "red", 2000);
      field.value = baseName;
    }
    this.baseUsername = baseName;
    this.validateAndStore();
  };

  /** Translates the error again, since this element also updates after a change of the language. */
  protected override willUpdate(): void {
    // Setting properties here is still part of the current update and doesn't start another one.
    if (this.validationError) this.validateAndStore();
  }

  /**
   * The live directive compares with the field's real value, not the last rendered one, since
   * typing changes the field without a render.
   */
  override render() {
    const nameLabel = translate("username.enter_username");
    return html`
      <div class="flex gap-2" dir=${textDirection(this.clanTag, this.baseUsername)}>
        <input
          type="text"
          class="setting-field w-20 text-center font-bold uppercase"
          autocomplete="off"
          maxlength=${maxTagLength}
          placeholder=${translate("username.tag")}
          aria-label=${translate("username.tag")}
          .value=${live(this.clanTag)}
          @input=${this.handleClanTagChange}
        />
        <input
          type="text"
          class="setting-field min-w-0 flex-1 font-bold"
          autocomplete="off"
          maxlength=${this.displayNameMode ? MAX_DISPLAY_NAME_LENGTH : MAX_USERNAME_LENGTH}
          placeholder=${nameLabel}
          aria-label=${nameLabel}
          aria-invalid=${this.validationError !== ""}
          .value=${live(this.baseUsername)}
          @input=${this.handleUsernameChange}
        />
      </div>
      ${
        this.validationError
          ? html`
            <div id="username-validation-error" class="mt-2 text-sm text-danger" role="alert">
              ${this.validationError}
            </div>
          `
          : nothing
      }
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "username-input": UsernameInput;
  }
}
