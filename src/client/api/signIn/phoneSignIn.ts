/*
 * Requests a sign-in code for a phone number and exchanges the code for an account session. Both
 * calls turn failures of the request into a result with `ok: false`, so callers branch on that and
 * don't need to catch network errors. On the way, the second call passes on the guest's identity
 * and a stored invitation code, and after success it hands the tokens to the session code before
 * it announces the session.
 */
import { z } from "zod";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { localStore } from "../../foundation/storage";
import { jsonBody } from "../http/apiFetch";
import { authServerFetch, logAuthRequestFailure } from "../http/authServerFetch";
import { readAuthErrorBody } from "../http/serviceError";
import { hasVerifiedJwt } from "../session/authState";
import { GuestTokenError, getGuestToken } from "../session/guest";
import { getPersistentId } from "../session/persistentId";
import { SignInReplySchema, signInWith } from "../session/refresh";

/**
 * The codes passed on to the caller; any other becomes "unknown". The result type is derived from
 * this list, so a new entry also has to be handled by its users.
 */
const requestErrors = [
  "invalid_phone",
  "invalid_json",
  "rate_limited",
  "provider_error",
  "otp_create_failed",
] as const;

/**
 * `invalid_json` is missing on purpose of the type: `verifyOtp` reports it as `invalid_input`.
 */
const verifyErrors = [
  "invalid_code",
  "code_expired",
  "code_locked",
  "no_active_code",
  "invalid_input",
  "rate_limited",
  "session_failed",
  "otp_verify_failed",
  "guest_token_required",
  "invalid_guest_token",
  "guest_mismatch",
  "invalid_guest_persistent_id",
] as const;

/** `httpStatus` is missing if there was no response. */
interface OtpFailure<Code> {
  ok: false;
  /**
   * "network" means that the request or its handling threw an error. "unknown" means that a
   * response came, but its error code isn't listed or its content is unusable.
   */
  code: Code | "network" | "unknown";
  message?: string;
  httpStatus?: number;
}

export type OtpRequestResult =
  | { ok: true; accountExists: boolean; otpAlreadySent: boolean; retryAfterSec?: number }
  | OtpFailure<(typeof requestErrors)[number]>;

/**
 * Each field falls back by itself, so one bad value doesn't discard the others. The last `catch`
 * covers a reply that isn't an object, such as null. The sign is checked before the cut: 2.5
 * becomes 2, 0.5 becomes 0, and 0 or -1 is dropped.
 */
const OtpRequestReplySchema = z
  .object({
    accountExists: z.boolean().catch(false),
    otpAlreadySent: z.boolean().catch(false),
    retryAfterSec: z.number().positive().transform(Math.trunc).optional().catch(undefined),
  })
  .catch({ accountExists: false, otpAlreadySent: false, retryAfterSec: undefined });

/** The service sends a sign-in code to the phone. */
export async function requestOtp(phone: string): Promise<OtpRequestResult> {
  const path = "/auth/otp/request";
  const timeoutMs = 30_000;
  try {
    const response = await authServerFetch(path, {
      method: "POST",
      ...jsonBody({ phone }),
      timeoutMs,
    });
    // The `await` keeps an error thrown while the body is read inside this `try`.
    if (!response.ok) return await otpFailure(response, requestErrors);
    // A successful status is enough to count as sent. A body that isn't JSON becomes null and
    // yields the defaults.
    const reply = await response.json().catch(() => null);
    return { ok: true, ...OtpRequestReplySchema.parse(reply) };
  } catch (error) {
    logAuthRequestFailure(path, error, timeoutMs);
    return { ok: false, code: "network" };
  }
}

const referralCodeKey = "duskward_referral_code";
const maxReferralCodeLength = 64;

export interface VerifyOtpOptions {
  /** Used instead of the stored code of an invitation link. */
  referralCode?: string;
  /**
   * Takes precedence over `referralCode` and the stored code: neither is sent.
   */
  omitReferral?: boolean;
}

export type OtpVerifyResult =
  | {
      ok: true;
      isNewUser: boolean;
      /** Whether the account has received the guest's coins. */
      walletMerge?: { ok: boolean; error?: string };
      /**
       * Present only if the code was applied. A reply with `applied: false` fails the schema and
       * leaves this undefined.
       */
      referral?: { applied: true; inviterCredited: boolean; inviteeCredited: boolean };
    }
  | OtpFailure<(typeof verifyErrors)[number]>;

/**
 * Only the fields of `SignInReplySchema` can make the reply fail. A damaged extra field becomes
 * false or undefined, because the player shouldn't be kept out for it.
 */
const OtpVerifyReplySchema = SignInReplySchema.extend({
  isNewUser: z.boolean().catch(false),
  walletMerge: z
    .object({ ok: z.boolean(), error: z.string().optional().catch(undefined) })
    .optional()
    .catch(undefined),
  referral: z
    .object({
      applied: z.literal(true),
      inviterCredited: z.boolean(),
      inviteeCredited: z.boolean(),
    })
    .optional()
    .catch(undefined),
});

/** Signs in with the code from the phone. The account receives the guest's coins. */
export async function verifyOtp(
  phone: string,
  code: string,
  options: VerifyOtpOptions = {},
): Promise<OtpVerifyResult> {
  const path = "/auth/otp/verify";
  const timeoutMs = 20_000;
  try {
    // A player who already has an account's token has no guest to merge. Otherwise this comes
    // before the request, so a failure here doesn't use up the code.
    const guestToken = hasVerifiedJwt() ? null : await guestTokenForSignIn();
    const { headers, body } = jsonBody({
      phone,
      code,
      guestPersistentId: guestToken ? getPersistentId() : undefined,
      referralCode: options.omitReferral ? undefined : referralCodeToSend(options.referralCode),
    });
    if (guestToken) headers["X-Guest-Authorization"] = `Bearer ${guestToken}`;
    const response = await authServerFetch(path, { method: "POST", headers, body, timeoutMs });
    if (!response.ok) {
      // `invalid_json` is added to the list so that `otpFailure` recognizes it. It would otherwise
      // become "unknown" before the next line could translate it.
      const failure = await otpFailure(response, [...verifyErrors, "invalid_json"]);
      return { ...failure, code: failure.code === "invalid_json" ? "invalid_input" : failure.code };
    }
    const reply = OtpVerifyReplySchema.safeParse(await response.json().catch(() => null));
    // Without a usable token there is no session, even though the status was successful.
    if (!reply.success) return { ok: false, code: "unknown", httpStatus: response.status };
    const { isNewUser, walletMerge, referral } = reply.data;
    // The session must exist before the event, since listeners may use it at once. If this throws,
    // the invitation code stays stored for another attempt.
    await signInWith(reply.data);
    localStore.remove(referralCodeKey);
    dispatchDocumentEvent("auth-session-ready", { source: "otp-verify" });
    return { ok: true, isNewUser, walletMerge, referral };
  } catch (error) {
    logAuthRequestFailure(path, error, timeoutMs);
    return { ok: false, code: "network" };
  }
}

/**
 * Without this token, the guest's coins would be lost, so a temporary failure stops the sign-in.
 * Null if the service refuses the guest's id, which a browser may have damaged.
 */
async function guestTokenForSignIn(): Promise<string | null> {
  try {
    // Without `await`, a rejected promise would bypass the `catch` below.
    return await getGuestToken();
  } catch (error) {
    // A status such as 400 is a final refusal, so the sign-in goes on without the guest. A 503 or
    // a network error is rethrown, and `verifyOtp` reports it as "network", so the player can try
    // again.
    if (error instanceof GuestTokenError && error.status < 500) return null;
    throw error;
  }
}

/** The stored code of an invitation link. Empty if there is none. */
export function readReferralCode(): string {
  // Trimmed before it is cut, so that spaces at the start don't use up the length.
  return localStore.get(referralCodeKey)?.trim().slice(0, maxReferralCodeLength) ?? "";
}

function referralCodeToSend(typed = ""): string | undefined {
  // Text of only spaces counts as not typed, and the stored code is used. If that is empty too,
  // the result is undefined instead of an empty code.
  return typed.trim().slice(0, maxReferralCodeLength) || readReferralCode() || undefined;
}

/**
 * Maps an error response to the codes that the caller knows. If the body has no readable error,
 * the code is "unknown" and the message undefined, but the status is kept.
 */
async function otpFailure<Code extends string>(
  response: Response,
  codes: readonly Code[],
): Promise<OtpFailure<Code>> {
  const error = await readAuthErrorBody(response);
  return {
    ok: false,
    code: codes.find((code) => code === error?.code) ?? "unknown",
    message: error?.message,
    httpStatus: response.status,
  };
}
