/*
 * Holds the state and the steps of signing in by phone, for an element that renders them. First a
 * code is requested for the number, then the code is checked, and last the account is loaded and
 * handed to the callback. Changes replace the state object and ask the host for an update. An
 * accepted code is remembered until the account has loaded, so a failure in between can be retried
 * without sending it again.
 */
import type { ReactiveController, ReactiveControllerHost } from "lit";
import type { UserMeResponse } from "../../../protocol/services/account";
import { getUserMeCached } from "../../api/services/userMe";
import { clearUserMeCache } from "../../api/session/accountCache";
import { hasVerifiedJwt } from "../../api/session/authState";
import { normalizePhoneNumber } from "../../api/signIn/phoneNumber";
import { readReferralCode, requestOtp, verifyOtp } from "../../api/signIn/phoneSignIn";
import { showMessage } from "../../foundation/page/showMessage";
import { toAsciiDigits } from "../../foundation/text/numberTexts";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { otpRequestMessage, otpVerifyMessage } from "./otpMessages";

const codeLength = 6;
const resendSeconds = 60;

/** The state of the sign-in form. */
export interface PhoneSignInState {
  otpStep: "request" | "verify";
  phone: string;
  code: string;
  /**
   * Filled from the stored referral code when a code is requested, and editable after that.
   */
  referralCodeInput: string;
  privacyConsentAccepted: boolean;
  otpError: TextKey | null;
  /** The phone number that has received the last code. */
  normalizedPhone: string;
  /** Null until the player has requested a code. */
  otpPhoneHasAccount: boolean | null;
  isRequestingOtp: boolean;
  isVerifyingOtp: boolean;
  /** Seconds until the player can request another code. */
  otpResendCooldownSec: number;
}

/**
 * Shared by the initial state and reset(). The remaining wait is left out on purpose of the type:
 * going back a step doesn't let the player request a code sooner.
 */
const firstStep = {
  otpStep: "request",
  otpError: null,
  code: "",
  referralCodeInput: "",
  normalizedPhone: "",
  otpPhoneHasAccount: null,
} satisfies Partial<PhoneSignInState>;

/** Signs in with a phone number and the code that is sent to it. */
export class PhoneSignIn implements ReactiveController {
  state: Readonly<PhoneSignInState> = {
    ...firstStep,
    phone: "",
    privacyConsentAccepted: false,
    isRequestingOtp: false,
    isVerifyingOtp: false,
    otpResendCooldownSec: 0,
  };
  /** The service has accepted the code, which works only once, but the account isn't loaded. */
  private pendingSignIn: { isNewUser: boolean } | null = null;
  private resendTimer?: ReturnType<typeof setInterval>;

  constructor(
    private readonly host: ReactiveControllerHost,
    private readonly onSignedIn: (userMe: UserMeResponse, isNewUser: boolean) => void,
  ) {
    host.addController(this);
  }

  /**
   * Stops the timer with the host. The wait is set to 0, since a number that no longer counts down
   * would block the player for good.
   */
  hostDisconnected(): void {
    clearInterval(this.resendTimer);
    this.change({ otpResendCooldownSec: 0 });
  }

  /**
   * Several calls in a row are fine, because Lit combines update requests into one render.
   */
  private change(changes: Partial<PhoneSignInState>): void {
    this.state = { ...this.state, ...changes };
    this.host.requestUpdate();
  }

  /** Returns to the first step. Keeps the phone number and the consent. */
  readonly reset = (): void => {
    this.pendingSignIn = null;
    this.change(firstStep);
  };

  typePhone(text: string): void {
    this.change({ phone: toAsciiDigits(text).replace(/[^\d+]/g, ""), otpError: null });
  }

  typeCode(text: string): void {
    // Cuts after removing the other characters. "12 34 567" gives "123456", while cutting first
    // would spend places on the spaces.
    const code = toAsciiDigits(text).replace(/\D/g, "").slice(0, codeLength);
    this.change({ code, otpError: null });
  }

  typeReferralCode(text: string): void {
    this.change({ referralCodeInput: text.trim().toLowerCase().slice(0, 64), otpError: null });
  }

  acceptPrivacy(isAccepted: boolean): void {
    // Spreading false adds nothing, so withdrawing the consent leaves a shown error in place.
    this.change({ privacyConsentAccepted: isAccepted, ...(isAccepted && { otpError: null }) });
  }

  readonly handleRequestOtp = async (): Promise<void> => {
    const { phone, privacyConsentAccepted, isRequestingOtp } = this.state;
    if (isRequestingOtp) return;
    if (!privacyConsentAccepted) {
      this.change({ otpError: "account_modal.privacy_consent_required" });
      return;
    }
    const number = normalizePhoneNumber(phone);
    if (!number) {
      this.change({ otpError: "account_modal.invalid_phone_format" });
      return;
    }
    this.change({ otpError: null, isRequestingOtp: true });
    const reply = await requestOtp(number);
    this.change({ isRequestingOtp: false });
    if (!reply.ok) {
      this.change({ otpError: otpRequestMessage(reply.code) });
      return;
    }
    // A new code starts a new sign-in. An earlier accepted one must not let signIn() skip the
    // check.
    this.pendingSignIn = null;
    this.change({
      otpStep: "verify",
      otpError: reply.otpAlreadySent ? "account_modal.otp_already_sent" : null,
      normalizedPhone: number,
      code: "",
      referralCodeInput: readReferralCode(),
      otpPhoneHasAccount: reply.accountExists,
    });
    // If a code was sent before and the reply names no remaining time, no countdown starts.
    const cooldown = reply.otpAlreadySent ? reply.retryAfterSec : resendSeconds;
    if (cooldown) this.startOtpResendCooldown(cooldown);
  };

  private startOtpResendCooldown(seconds: number): void {
    // Ends the previous countdown, or two timers would write different numbers in turn.
    clearInterval(this.resendTimer);
    // Whole seconds, and at least one: 45.9 becomes 45, and 0.4 becomes 1.
    const wait = Math.max(1, Math.trunc(seconds));
    // A fixed end keeps late ticks from adding up. With a wait of 60, a tick after 1.004 seconds
    // leaves 58.996, which is rounded to 59.
    const end = Date.now() + wait * 1000;
    this.change({ otpResendCooldownSec: wait });
    this.resendTimer = setInterval(() => {
      // Uses the clock, because a phone stops the page while the player reads the message.
      const otpResendCooldownSec = Math.max(0, Math.round((end - Date.now()) / 1000));
      if (otpResendCooldownSec === 0) clearInterval(this.resendTimer);
      this.change({ otpResendCooldownSec });
    }, 1000);
  }

  readonly handleVerifyOtp = async (): Promise<void> => {
    if (this.state.isVerifyingOtp) return;
    this.change({ isVerifyingOtp: true, otpError: null });
    const otpError = await this.signIn();
    this.change({ isVerifyingOtp: false, otpError });
  };

  /** Returns the text for an error. Null after a successful sign-in. */
  private async signIn(): Promise<TextKey | null> {
    // The check is skipped only if the code was accepted before and the session from it still
    // holds. Otherwise the code has to be checked again.
    if (!this.pendingSignIn || !hasVerifiedJwt()) {
      const otpError = await this.checkCode();
      if (otpError) return otpError;
    }
    const userMe = await getUserMeCached();
    if (!userMe) {
      // Drops the cached result, so the next attempt asks for the account anew.
      clearUserMeCache();
      return "account_modal.profile_fetch_failed";
    }
    // Has to be read before reset(), which clears it. The form is back at its first step when the
    // callback runs.
    const isNewUser = this.pendingSignIn?.isNewUser ?? false;
    this.reset();
    this.onSignedIn(userMe, isNewUser);
    return null;
  }

  private async checkCode(): Promise<TextKey | null> {
    const { code, phone, normalizedPhone, referralCodeInput, otpPhoneHasAccount } = this.state;
    // Cleared first, so that a failed check leaves nothing that counts as accepted.
    this.pendingSignIn = null;
    if (code.length !== codeLength) return "account_modal.enter_code";
    // Prefers the number that received the code, because the text in the phone field may have
    // changed since.
    const number = normalizedPhone || normalizePhoneNumber(phone);
    if (!number) return "account_modal.invalid_phone_format";
    const reply = await verifyOtp(number, code, {
      referralCode: referralCodeInput.trim() || undefined,
      // The service accepts referral codes for new accounts only.
      omitReferral: otpPhoneHasAccount !== false,
    });
    if (!reply.ok) return otpVerifyMessage(reply.code);
    if (reply.referral) {
      showMessage(translate("account_modal.referral_applied_toast"), "green", 5000);
    }
    // A reply without a wallet merge isn't a failure and shows no message. A failed merge is
    // reported, but the sign-in goes on.
    if (reply.walletMerge?.ok === false) {
      showMessage(translate("account_modal.wallet_merge_failed"), "orange", 8000);
    }
    this.pendingSignIn = { isNewUser: reply.isNewUser };
    return null;
  }
}
