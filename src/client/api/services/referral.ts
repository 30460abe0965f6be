/*
 * Loads the player's referral code, link and rewards. Each failure, from a missing session to a
 * malformed reply, ends as false, and all but the missing session log a warning. Rewards are read
 * leniently, whereas the code and the link must be strings.
 */
import { z } from "zod";
import { parseJson } from "../http/parseJson";
import { plainAuthFetch } from "../session/accountFetch";

/**
 * A missing or unusable reward becomes 0 and doesn't make the whole reply invalid.
 */
const ReferralSchema = z.object({
  code: z.string(),
  link: z.string(),
  /** Both rewards are in coins. */
  inviterReward: z.unknown().optional().transform(toIntegerOrZero),
  inviteeReward: z.unknown().optional().transform(toIntegerOrZero),
});
export type ReferralInfo = z.infer<typeof ReferralSchema>;

/** The code and link with which the player invites others. */
export async function fetchReferralMe(): Promise<ReferralInfo | false> {
  try {
    const response = await plainAuthFetch("/referrals/me", {});
    if (!response) return false;
    const text = await response.text();
    if (response.status !== 200) {
      // Runs of whitespace become one space, so that an HTML error page fits on one log line of at
      // most 120 characters.
      const preview = text.replace(/\s+/g, " ").trim().slice(0, 120) || "(empty body)";
      const { status, statusText } = response;
      console.warn("fetchReferralMe: unexpected status", status, statusText, preview);
      return false;
    }
    const body = parseJson(text);
    if (body === undefined) {
      console.warn(
        "fetchReferralMe: response was not JSON (status 200). content-type:",
        response.headers.get("content-type"),
        "preview:",
        text.slice(0, 200),
      );
      return false;
    }
    const referral = ReferralSchema.safeParse(body);
    if (referral.success) return referral.data;
    console.warn(
      "fetchReferralMe: JSON missing code/link keys; auth-api may be outdated or error payload returned.",
    );
  } catch (error) {
    console.warn("fetchReferralMe: request failed", error);
  }
  return false;
}

/**
 * Decimals are cut towards zero: "12.9" gives 12 and -2.7 gives -2. Text that starts with a number
 * keeps that number, so "7 coins" gives 7. "abc", null, undefined and infinite numbers give 0.
 */
export function toIntegerOrZero(value: unknown): number {
  const number = typeof value === "string" ? Number.parseInt(value, 10) : value;
  return typeof number === "number" && Number.isFinite(number) ? Math.trunc(number) : 0;
}
