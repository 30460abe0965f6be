/*
 * Exchanges the token of a login link for a sign-in while a window shows the progress. Opening
 * starts an interval, and each tick makes one attempt unless another is still running or the limit
 * is reached. A success shows the email address for a second and then reloads the page. Code that
 * resumes after a request compares its own token with the field, because the player may have
 * closed the window meanwhile.
 */
import { html } from "lit";
import { customElement, state } from "lit/decorators.js";
import { reloadPage } from "../../api/routing/pageAddress";
import { reloadUserMe } from "../../api/services/userMe";
import { exchangeLoginToken } from "../../api/signIn/loginToken";
import { translate } from "../../foundation/text/translate";
import { wait } from "../../foundation/wait";
import { BaseModal, type CloseOptions } from "../../kit/modal/BaseModal";
import { renderModalHeader } from "../../kit/modal/renderModalHeader";

/**
 * With prompt answers, attempts run at 3, 6, 9 and 12 seconds, and the tick at 15 gives up.
 */
const retryMs = 3000;
const maxAttempts = 4;
/** How long the page shows the account's email address before it reloads. */
const successMessageMs = 1000;

/** Signs in with the token of a link. Tries several times if the service refuses the token. */
@customElement("token-login")
export class TokenLoginModal extends BaseModal {
  /** The email address of the account. Null until the player is signed in. */
  @state() private email: string | null = null;

  /**
   * Null while the window is closed. Late answers compare their own token with it.
   */
  private token: string | null = null;
  private attemptCount = 0;
  private isAttemptingLogin = false;
  private retryInterval?: ReturnType<typeof setInterval>;

  openWithToken(token: string): void {
    this.token = token;
    this.email = null;
    this.attemptCount = 0;
    this.isAttemptingLogin = false;
    this.open();
  }

  override open(): void {
    // Opening without a token does nothing, so openWithToken sets the field first.
    if (this.token === null) return;
    super.open();
    // Without this, opening twice would leave the first interval running with no handle to stop
    // it.
    clearInterval(this.retryInterval);
    this.retryInterval = setInterval(() => void this.tryLogin(), retryMs);
  }

  override close(options?: CloseOptions): void {
    this.token = null;
    clearInterval(this.retryInterval);
    this.attemptCount = 0;
    super.close(options);
    this.isAttemptingLogin = false;
  }

  private async tryLogin(): Promise<void> {
    const { token } = this;
    // This check precedes the limit, so a slow fourth attempt may finish before the window gives
    // up.
    if (this.isAttemptingLogin || token === null) return;
    if (this.attemptCount >= maxAttempts) {
      this.close();
      alert(translate("token_login_modal.failed"));
      return;
    }
    // Counted before the request, so a thrown error uses up an attempt just like a refusal.
    this.attemptCount++;
    this.isAttemptingLogin = true;
    try {
      const email = await exchangeLoginToken(token);
      if (email !== null) await this.welcome(token, email);
    } catch (error) {
      console.error(error);
    } finally {
      // After a close, the flag may already belong to a newer sign-in with another token, which an
      // old answer must not unlock.
      if (token === this.token) this.isAttemptingLogin = false;
    }
  }

  private async welcome(token: string, email: string): Promise<void> {
    if (token === this.token) {
      clearInterval(this.retryInterval);
      this.email = email;
      await wait(successMessageMs);
    }
    // Checked again, since the player can close the window during the wait.
    if (token === this.token) {
      this.close();
      reloadPage();
    } else {
      // The player has closed this window and may be in a match, so the page can't be reloaded.
      await reloadUserMe();
    }
  }

  override render() {
    const title = translate("token_login_modal.title");
    return html`
      <o-modal id="token-login-modal" .title=${title} maxWidth="620px" hideHeader hideCloseButton>
        ${renderModalHeader({
          title,
          onBack: () => this.close(),
          ariaLabel: translate("common.back"),
        })}
        <div class="p-6 text-center" role="status">
          ${
            this.email === null
              ? this.renderLoadingSpinner(translate("token_login_modal.logging_in"))
              : html`
                <p class="flex min-h-[400px] items-center justify-center text-lg font-bold text-white">
                  ${translate("token_login_modal.success", { email: this.email })}
                </p>
              `
          }
        </div>
      </o-modal>
    `;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "token-login": TokenLoginModal;
  }
}
