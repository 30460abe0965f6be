/*
 * Draws the sign-in page: guest sign-in, phone sign-in and a button to clear the session. The
 * phone part has two steps, and otpStep in the state of the PhoneSignIn object picks the one to
 * draw. Input events go to the methods of that object, and the templates write its state back into
 * the fields. Nothing is kept here, so the page needs a new render after a change of state.
 */
import { html, nothing, type TemplateResult } from "lit";
import { live } from "lit/directives/live.js";
import { ref } from "lit/directives/ref.js";
import { showPage } from "../../foundation/showPage";
import { localNumber } from "../../foundation/text/numberTexts";
import { leftToRight } from "../../foundation/text/textDirection";
import type { TextKey } from "../../foundation/text/textKeys";
import { translate } from "../../foundation/text/translate";
import { icon } from "../../kit/icons";
import type { PhoneSignIn } from "./PhoneSignIn";

interface SignInView {
  /**
   * Its handleRequestOtp, handleVerifyOtp and reset are passed on without the object, so they must
   * not depend on the caller's this.
   */
  phone: PhoneSignIn;
  /**
   * A text key, which renderError translates. Null shows nothing.
   */
  guestError: TextKey | null;
  isLoggingInAsGuest: boolean;
  logInAsGuest: () => void;
  clearSession: () => void;
}

/** The sign-in as a guest and by phone. On a phone held sideways, they stand side by side. */
export function renderSignIn(view: SignInView): TemplateResult {
  // Any otpStep other than "request" draws the step for the code.
  const { phone, isLoggingInAsGuest } = view;
  return html`
    <div class="sign-in">
      <section class="app-section-card sign-in-guest">
        <span class="sign-in-icon">${icon("account", "size-7")}</span>
        <p>${translate("account_modal.sign_in_desc")}</p>
        <button
          type="button"
          class="o-button secondary wide"
          ?disabled=${isLoggingInAsGuest}
          @click=${view.logInAsGuest}
        >
          ${translate(
            isLoggingInAsGuest
              ? "account_modal.logging_in_as_guest"
              : "account_modal.login_as_guest",
          )}
        </button>
        ${renderError(view.guestError)}
      </section>
      <h2 class="sign-in-or">${translate("account_modal.or")}</h2>
      <section class="app-section-card sign-in-phone">
        ${phone.state.otpStep === "request" ? renderRequestStep(phone) : renderVerifyStep(phone)}
      </section>
      <section class="sign-in-footer">
        <button type="button" class="setting-small-button" @click=${view.clearSession}>
          ${translate("account_modal.clear_session")}
        </button>
      </section>
    </div>
  `;
}

function renderError(key: TextKey | null) {
  return key ? html`<p class="account-error" role="alert">${translate(key)}</p>` : nothing;
}

const textOf = (event: Event) => (event.target as HTMLInputElement).value;

/**
 * Makes a submit handler from an action without arguments. Cancelling the event comes first, so
 * the browser doesn't load the page anew even if the action throws.
 */
const submitTo = (action: () => void) => (event: Event) => {
  event.preventDefault();
  action();
};

/**
 * The fields use live, which compares with what the field really contains and not with the last
 * render. That matters if typePhone stores something other than the typed text: the field could
 * otherwise keep the old characters. The privacy link is a button of type "button", so pressing it
 * neither submits the form nor ticks the box around it.
 */
function renderRequestStep(phoneSignIn: PhoneSignIn) {
  const { phone, privacyConsentAccepted, isRequestingOtp, otpResendCooldownSec, otpError } =
    phoneSignIn.state;
  const placeholder = translate("account_modal.phone_placeholder");
  const sendCode = translate("account_modal.send_code");
  // With 30 seconds left, the label is the text followed by 30 in brackets. At 0 the condition is
  // false and the plain label returns.
  const sendLabel = otpResendCooldownSec
    ? `${sendCode} (${localNumber(otpResendCooldownSec)})`
    : sendCode;
  return html`
    <form class="sign-in-step" novalidate @submit=${submitTo(phoneSignIn.handleRequestOtp)}>
      <input
        type="tel"
        class="setting-field"
        dir="ltr"
        autocomplete="tel"
        placeholder=${placeholder}
        aria-label=${placeholder}
        .value=${live(phone)}
        @input=${(event: Event) => phoneSignIn.typePhone(textOf(event))}
      />
      <label class="sign-in-consent">
        <input
          type="checkbox"
          .checked=${live(privacyConsentAccepted)}
          @change=${({ target }: Event) =>
            phoneSignIn.acceptPrivacy((target as HTMLInputElement).checked)}
        />
        <span>
          ${translate("account_modal.privacy_consent_prefix")}
          <button type="button" class="account-link" @click=${() => showPage("page-privacy")}>
            ${translate("account_modal.privacy_policy_link")}</button
          >${translate("account_modal.privacy_consent_suffix")}
        </span>
      </label>
      <button
        class="o-button wide"
        ?disabled=${!privacyConsentAccepted || isRequestingOtp || otpResendCooldownSec > 0}
      >
        ${isRequestingOtp ? translate("account_modal.requesting_code") : sendLabel}
      </button>
      ${renderError(otpError)}
    </form>
  `;
}

/** Focuses the field for the code, and scrolls until the button below it is visible. */
function focusField(field?: Element): void {
  // Lit calls this without a field when the element goes away. As the function stays the same
  // between renders, Lit doesn't call it again for the same field, so a render doesn't take the
  // focus back.
  if (!(field instanceof HTMLInputElement)) return;
  // Lit calls `ref` before the field is on the page.
  queueMicrotask(() => {
    field.focus();
    // "nearest" scrolls just as far as needed, and not at all if the form is already visible.
    field.form?.scrollIntoView({ block: "nearest" });
  });
}

function renderVerifyStep(phoneSignIn: PhoneSignIn) {
  // otpPhoneHasAccount must be exactly false to show the invitation field, so an unknown state
  // doesn't offer it.
  const { phone, code, otpPhoneHasAccount, otpError, isVerifyingOtp } = phoneSignIn.state;
  return html`
    <form class="sign-in-step" novalidate @submit=${submitTo(phoneSignIn.handleVerifyOtp)}>
      <p>${translate("account_modal.sms_code_sent", { phone: leftToRight(phone) })}</p>
      <input
        type="text"
        class="setting-field sign-in-code"
        dir="ltr"
        inputmode="numeric"
        autocomplete="one-time-code"
        placeholder="000000"
        aria-label=${translate("account_modal.enter_code")}
        .value=${live(code)}
        ${ref(focusField)}
        @input=${(event: Event) => phoneSignIn.typeCode(textOf(event))}
      />
      ${otpPhoneHasAccount === false ? renderInvitation(phoneSignIn) : nothing} ${renderError(otpError)}
      <button class="o-button wide" ?disabled=${isVerifyingOtp}>
        ${translate(isVerifyingOtp ? "account_modal.verifying_code" : "account_modal.verify")}
      </button>
      <button type="button" class="account-link self-center" @click=${phoneSignIn.reset}>
        ${translate("account_modal.use_different_phone")}
      </button>
    </form>
  `;
}

/**
 * Sits inside the form of the verify step, so its button submits this field's step too. Nothing in
 * this view requires the field to be filled in.
 */
function renderInvitation(phoneSignIn: PhoneSignIn) {
  return html`
    <label class="flex flex-col gap-2">
      <span class="text-sm font-bold">${translate("account_modal.invite_code_label")}</span>
      <input
        type="text"
        class="setting-field"
        dir="ltr"
        autocomplete="off"
        autocapitalize="off"
        spellcheck="false"
        maxlength="64"
        placeholder=${translate("account_modal.invite_code_placeholder")}
        .value=${live(phoneSignIn.state.referralCodeInput)}
        @input=${(event: Event) => phoneSignIn.typeReferralCode(textOf(event))}
      />
      <span class="sign-in-hint">${translate("account_modal.invite_code_hint")}</span>
    </label>
  `;
}
