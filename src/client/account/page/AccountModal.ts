/*
 * Shows the account to players who have linked one, and the sign-in form to the others. Opening
 * the page recovers the session and loads the user, while a sign-in, a saved name or another
 * element reports a user by the "userMeResponse" event. This page listens to that event too, so
 * its handler is where new account data enters the state. After such a change, the name is copied
 * into the input, which has to wait until the page has rendered it. The phone sign-in keeps its
 * own state and calls back once the account is loaded.
 */
import { html } from "lit";
import { customElement, state } from "lit/decorators.js";
import { keyed } from "lit/directives/keyed.js";
import {
  MIN_DISPLAY_NAME_LENGTH,
  validateDisplayName,
} from "../../../protocol/names/validateDisplayName";
import type { UserMeResponse } from "../../../protocol/services/account";
import { reloadPage } from "../../api/routing/pageAddress";
import { getUserMeCached, hasLinkedAccount } from "../../api/services/userMe";
import { fetchWalletMeCached } from "../../api/services/wallet";
import { loginAsGuest } from "../../api/session/guest";
import { recoverSession } from "../../api/session/recovery";
import { logout } from "../../api/signIn/logout";
import { dispatchDocumentEvent, dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { showMessage } from "../../foundation/page/showMessage";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { BaseModal } from "../../kit/modal/BaseModal";
import { onDocument } from "../../kit/pageListeners";
import { applyDisplayNameFromUserMe, findAccountUsernameInput } from "../name/guestName";
import { renderAccount } from "./accountView";
import { PhoneSignIn } from "./PhoneSignIn";
import { saveDisplayName } from "./saveDisplayName";
import { renderSignIn } from "./signInView";
import "../../competitive/competitiveEvents";
import "../../kit/widgets/CopyButton";

/** The coins that every new guest gets for free: the starting balance and the daily coins. */
const freeCoins = 120;

/** The account page. Guests and signed-out players see how to sign in. */
@customElement("account-modal")
export class AccountModal extends BaseModal {
  protected override readonly rendersOnlyWhenOpen = true;
  /**
   * Can also hold a player without a linked account, so having a value here doesn't mean that the
   * account is shown.
   */
  @state() private userMeResponse: UserMeResponse | null = null;
  @state() private isLoadingUser = false;
  /**
   * Covers only the first part of loading and selects the text beside the spinner. isLoadingUser
   * stays true until the user has been fetched too.
   */
  @state() private isRecoveringSession = false;
  @state() private guestError: TextKey | null = null;
  @state() private isLoggingInAsGuest = false;
  @state() private savingDisplayName = false;
  @state() private displayNameSaveError: string | null = null;
  /** Whether to ask a new player for a name. */
  @state() private promptPickDisplayName = false;

  /**
   * Registers itself as a controller of this element, so its changes render this page again.
   */
  private readonly phoneSignIn = new PhoneSignIn(this, (userMe, isNewUser) => {
    void this.welcome(userMe, isNewUser);
  });

  @onDocument("userMeResponse")
  handleUserMe({ detail }: DocumentEventMap["userMeResponse"]): void {
    // Has to be read before the next line replaces the response, or the comparison below would
    // find no difference.
    const known = this.userMeResponse?.player;
    this.userMeResponse = detail || null;
    if (!detail) return;
    const { publicId, displayName } = detail.player;
    // This event is often repeated, and must not replace a name that the player is typing.
    if (publicId === known?.publicId && displayName === known.displayName) return;
    void this.scheduleSyncUsernameInputFromProfile();
  }

  // Opening and closing.

  protected override async onOpen(): Promise<void> {
    // Both flags are set before the first await, so the page starts with the spinner and not with
    // the sign-in form.
    this.isLoadingUser = true;
    this.isRecoveringSession = true;
    this.guestError = null;
    this.displayNameSaveError = null;
    try {
      await this.loadUser();
    } catch (error) {
      console.warn("Failed to fetch user info in AccountModal.open():", error);
      // The finally block still runs, so the spinner goes away, but the event at the end isn't
      // sent.
      return;
    } finally {
      this.isLoadingUser = false;
      this.isRecoveringSession = false;
      // Comes after the loading flags are cleared, because the name's input isn't rendered beside
      // the spinner.
      void this.scheduleSyncUsernameInputFromProfile();
    }
    dispatchDocumentEvent("duel-inbox-updated");
  }

  private async loadUser(): Promise<void> {
    const { recovered, reason } = await recoverSession();
    this.isRecoveringSession = false;
    // Without a recovered session this asks once. With one, an empty first answer is followed by a
    // second request.
    const userMe = (recovered && (await getUserMeCached())) || (await getUserMeCached());
    if (userMe) {
      this.userMeResponse = userMe;
      // If the player has signed in in another tab, the other elements still show a guest.
      if (reason === "ok") dispatchDocumentEvent("userMeResponse", userMe);
      return;
    }
    // Without a user, the form starts again at the phone number, and no request for a name is left
    // over.
    this.phoneSignIn.reset();
    this.promptPickDisplayName = false;
  }

  protected override onClose(): void {
    this.dispatchEvent(new CustomEvent("close", { bubbles: true, composed: true }));
  }

  // Signing in and out.

  private async welcome(userMe: UserMeResponse, isNewUser: boolean): Promise<void> {
    // Both conditions count: a returning player with an invalid name isn't asked here, nor is a
    // new one whose name is already valid.
    const needsName = isNewUser && playerNeedsDisplayNameSetup(userMe);
    // Set before the event, because the event leads to a sync of the name that may clear this flag
    // again.
    this.promptPickDisplayName = needsName;
    dispatchDocumentEvent("userMeResponse", userMe);
    await this.updateComplete;
    if (!needsName) {
      this.closeIfOpen();
      return;
    }
    // The input is an element with its own update cycle. Its fields exist only after that update,
    // so waiting for this page alone isn't enough.
    const editor = findAccountUsernameInput();
    await editor?.updateComplete;
    // Of the two fields, the last is the name and the first is the clan tag.
    editor?.querySelector<HTMLInputElement>("input:last-of-type")?.focus();
  }

  private readonly handleLoginAsGuest = async (): Promise<void> => {
    // Ignores a second press while the first login is still running.
    if (this.isLoggingInAsGuest) return;
    this.guestError = null;
    this.isLoggingInAsGuest = true;
    try {
      const login = await loginAsGuest();
      if (login.ok) {
        this.closeIfOpen();
        // The value false tells listeners that there is no account. In this page, it sets the
        // response to null.
        dispatchDocumentEvent("userMeResponse", false);
        dispatchDocumentEvent("guest-login-success");
      } else {
        this.guestError =
          login.code === "network"
            ? "account_modal.otp_network_error"
            : "account_modal.guest_login_failed";
      }
    } catch (error) {
      console.error("Guest login error:", error);
      this.guestError = "account_modal.guest_login_failed";
    } finally {
      this.isLoggingInAsGuest = false;
    }
  };

  /** During a slow sign-in, the player may have closed this page or joined a match. */
  private closeIfOpen(): void {
    if (this.isModalOpen) this.close();
  }

  private readonly handleLogout = async (): Promise<void> => {
    // The session ends before the page reloads, so the reload starts without it and drops what is
    // still in memory.
    await logout();
    this.close();
    reloadPage();
  };

  private readonly handleClearSession = async (): Promise<void> => {
    const result = await fetchWalletMeCached();
    // A balance of 120 without a stake ends the session without a question. A balance of 121, a
    // stake, or a wallet that couldn't be loaded brings up the confirmation first.
    const hasOnlyFreeCoins =
      result.ok && result.wallet.balance <= freeCoins && !result.wallet.hasStake;
    if (!hasOnlyFreeCoins && !confirm(translate("account_modal.clear_session_confirm"))) return;
    await this.handleLogout();
  };

  // The name of the account.

  /** The name's input exists only after the account has been rendered. */
  private async scheduleSyncUsernameInputFromProfile(): Promise<void> {
    await this.updateComplete;
    // The page may have been removed during the wait, and then there is nothing to fill.
    if (this.isConnected) this.syncUsernameInputFromProfile();
  }

  private syncUsernameInputFromProfile(): void {
    // No input means that the account isn't shown, for example to a guest. The name is then left
    // alone.
    const editor = findAccountUsernameInput();
    if (!editor || !this.userMeResponse) return;
    const name = this.userMeResponse.player.displayName?.trim() ?? "";
    // Counts whole code points, so an emoji made of two code units counts as one character. A name
    // that is long enough also goes to the input for matches, a shorter one only to the editor
    // here, and a missing one leaves an empty draft.
    if ([...name].length >= MIN_DISPLAY_NAME_LENGTH) {
      this.promptPickDisplayName = false;
      applyDisplayNameFromUserMe(this.userMeResponse);
    } else if (name) {
      editor.applyStoredUsername(name);
    } else {
      editor.clearForNewDisplayNameDraft();
    }
  }

  private readonly handleSaveDisplayName = async (): Promise<void> => {
    if (this.savingDisplayName) return;
    const editor = findAccountUsernameInput();
    this.displayNameSaveError = null;
    if (!editor) {
      this.displayNameSaveError = translate("account_modal.display_name_input_missing");
      return;
    }
    // An empty draft is invalid but has no message of its own, so this page supplies one.
    // Otherwise the two would show the same problem twice.
    if (!editor.isValid()) {
      // If the player has typed an invalid name, the input itself shows the error.
      if (!editor.validationError) {
        this.displayNameSaveError = translate("account_modal.display_name_invalid");
      }
      return;
    }
    // Read before the request, so the name announced afterwards is the one that was sent, even if
    // the player types on meanwhile.
    const displayName = editor.getCurrentUsername();
    this.savingDisplayName = true;
    try {
      const save = await saveDisplayName(displayName);
      if (save.ok) this.showNewName(save.userMe, displayName);
      else this.displayNameSaveError = translate(save.errorKey);
    } finally {
      // Also runs if saving throws, so that the player can try again.
      this.savingDisplayName = false;
    }
  };

  /** The player has changed the name, so the error no longer applies. */
  private readonly clearNameError = (): void => {
    this.displayNameSaveError = null;
  };

  private showNewName(userMe: UserMeResponse, displayName: string): void {
    this.promptPickDisplayName = false;
    // Brings the new name back into this page through handleUserMe, which sees that it differs and
    // fills both inputs from it.
    dispatchDocumentEvent("userMeResponse", userMe);
    showMessage(translate("account_modal.display_name_saved"), "", 2500);
    dispatchWindowEvent("display-name-updated", { displayName });
  }

  private readonly openPublicProfile = (): void => {
    const publicId = this.userMeResponse?.player.publicId;
    if (publicId) dispatchDocumentEvent("open-player-profile", { publicId });
  };

  override render() {
    return this.renderPage(
      {
        title: translate("account_modal.title"),
        rightContent: this.userMeResponse
          ? renderPlayerId(this.userMeResponse.player.publicId)
          : undefined,
      },
      html`
        ${keyed(
          // A new key renders a new element, which is scrolled to its top after the sign-in.
          hasLinkedAccount(this.userMeResponse ?? false),
          html`
            <div class="app-page-scroll min-h-0 flex-1 overflow-y-auto p-4 lg:p-6">
              ${this.renderBody()}
            </div>
          `,
        )}
      `,
      { id: "account-modal", title: "" },
    );
  }

  /**
   * Loading comes first, even if a user from an earlier opening is still known. A loaded user
   * without a linked account gets the sign-in form, like a player who isn't signed in.
   */
  private renderBody() {
    if (this.isLoadingUser) {
      return this.renderLoadingSpinner(
        translate(
          this.isRecoveringSession
            ? "account_modal.restoring_session"
            : "account_modal.fetching_account",
        ),
      );
    }
    const { userMeResponse } = this;
    if (userMeResponse && hasLinkedAccount(userMeResponse)) {
      return renderAccount({
        userMe: userMeResponse,
        asksForName: this.promptPickDisplayName,
        isSavingName: this.savingDisplayName,
        nameError: this.displayNameSaveError,
        saveName: this.handleSaveDisplayName,
        clearNameError: this.clearNameError,
        openProfile: this.openPublicProfile,
        logOut: this.handleLogout,
      });
    }
    return renderSignIn({
      phone: this.phoneSignIn,
      guestError: this.guestError,
      isLoggingInAsGuest: this.isLoggingInAsGuest,
      logInAsGuest: this.handleLoginAsGuest,
      clearSession: this.handleClearSession,
    });
  }
}

/**
 * Uses the full validation and not just the length, so a name that is refused for its words also
 * has to be chosen again. A missing name is checked as an empty text.
 */
function playerNeedsDisplayNameSetup({ player }: UserMeResponse): boolean {
  return !validateDisplayName(player.displayName ?? "").isValid;
}

/**
 * With an empty id, the button shows the "not found" text, while the text to copy stays empty.
 */
function renderPlayerId(publicId: string) {
  return html`
    <div class="flex flex-wrap items-center justify-end gap-2">
      <span class="text-sm text-ink-quiet">${translate("account_modal.personal_player_id")}</span>
      <copy-button
        .lobbyId=${publicId}
        .copyText=${publicId}
        .displayText=${publicId || translate("account_modal.not_found")}
      ></copy-button>
    </div>
  `;
}

declare global {
  interface HTMLElementTagNameMap {
    "account-modal": AccountModal;
  }
}
