/*
 * Maps the failure codes of the phone sign-in to text keys, with one function for sending a code
 * and one for checking it. Several codes can share a message, and unlisted ones fall to a general
 * text, so a new code still gives the player a message.
 */
import type { OtpRequestResult, OtpVerifyResult } from "../../api/signIn/phoneSignIn";
import type { TextKey } from "../../foundation/text/textKeys";

/**
 * Collects the codes of the results whose ok is false. Each such result needs a code, or the type
 * becomes never.
 */
type FailureCode<Result> =
  Extract<Result, { ok: false }> extends { code: infer Code } ? Code : never;

/** The error message if the service could not send a code. */
export function otpRequestMessage(code: FailureCode<OtpRequestResult>): TextKey {
  switch (code) {
    case "invalid_phone":
    case "invalid_json":
      return "account_modal.invalid_phone_format";
    case "rate_limited":
      return "account_modal.otp_rate_limited";
    case "provider_error":
      return "account_modal.otp_provider_error";
    case "network":
      return "account_modal.otp_network_error";
    default:
      return "account_modal.failed_to_send_sms_code";
  }
}

/** The error message if the service did not accept a code. */
export function otpVerifyMessage(code: FailureCode<OtpVerifyResult>): TextKey {
  switch (code) {
    case "no_active_code":
      return "account_modal.failed_to_send_sms_code";
    case "rate_limited":
      return "account_modal.otp_rate_limited";
    case "session_failed":
      return "account_modal.profile_fetch_failed";
    case "invalid_input":
      return "account_modal.enter_code";
    case "network":
      return "account_modal.otp_network_error";
    // The four guest failures share one text, because they don't mean that the player typed a
    // wrong code.
    case "guest_token_required":
    case "invalid_guest_token":
    case "guest_mismatch":
    case "invalid_guest_persistent_id":
      return "account_modal.guest_merge_failed";
    default:
      return "account_modal.invalid_code";
  }
}
