/*
 * Reads the player's balance, claims the daily coins, buys cosmetics and asks for the completion
 * status of a match. Requests go through `ask` or `askOrFalse` with a schema for the reply, and a
 * failure comes back as a value with a reason or message, or as null for the match status. Screens
 * get the balance from `fetchWalletMeCached`, which joins a request on its way or reuses a recent
 * success. That success is dropped when a refresh is requested, and ignored once
 * `authState.changes` has moved on.
 */
import { z } from "zod";
import {
  type MatchCompletionStatus,
  MatchCompletionStatusSchema,
  type WalletInfo,
  WalletInfoSchema,
} from "../../../protocol/services/account";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { jsonBody } from "../http/apiFetch";
import { errorText } from "../http/networkFailure";
import { clearUserMeCache } from "../session/accountCache";
import { plainAuthFetch } from "../session/accountFetch";
import { authFetch, authPost } from "../session/authFetch";
import { authState } from "../session/authState";
import { getGameJoinToken } from "../session/gameTokens";
import { ask, askOrFalse, logFailure } from "./ask";
import { retryWhile } from "./retryWhile";

type Refusal<Reason> = { ok: false; reason: Reason };

export type WalletResult =
  | { ok: true; wallet: WalletInfo }
  | Refusal<"no_auth" | "http_error" | "invalid_response" | "network">;

/**
 * Translates the failure reasons of `ask` into those of `WalletResult`, so callers don't depend on
 * the names that `ask` uses.
 */
const walletReasons = {
  no_session: "no_auth",
  status: "http_error",
  invalid: "invalid_response",
  network: "network",
} as const;

export async function fetchWalletMe(): Promise<WalletResult> {
  const answer = await ask(WalletInfoSchema, () => authFetch("/wallet/me"));
  if (answer.ok) return { ok: true, wallet: answer.record };
  logFailure("fetchWalletMe", answer);
  return { ok: false, reason: walletReasons[answer.reason] };
}

/**
 * The comparison is strict: an answer that is 1499 ms old is reused, one that is 1500 ms old is
 * not.
 */
const maxCacheAgeMs = 1500;

declare global {
  interface DocumentEventMap {
    /** Sent when the balance may have changed. */
    "wallet-refresh-requested": Event;
    /** Sent with each new answer of the service, so that all screens show the same balance. */
    "wallet-loaded": CustomEvent<WalletInfo>;
  }
}

/** `changes` is copied from `authState`, so that another player doesn't get this wallet. */
let lastWallet: { result: WalletResult; at: number; changes: number } | null = null;
let walletInFlight: Promise<WalletResult> | null = null;
/**
 * Tells a fetch on its way that a refresh was requested after it began. Clearing `lastWallet`
 * alone wouldn't do, because that fetch would then store a balance read before the change.
 */
let refreshCount = 0;

// Lets the module load where there is no document, as in Node.
if (typeof document !== "undefined") {
  document.addEventListener("wallet-refresh-requested", () => {
    refreshCount++;
    lastWallet = null;
  });
}

/** Screens that show the balance at the same time share one response. */
export async function fetchWalletMeCached(): Promise<WalletResult> {
  const isSamePlayer = lastWallet?.changes === authState.changes;
  if (lastWallet && isSamePlayer && Date.now() - lastWallet.at < maxCacheAgeMs) {
    return lastWallet.result;
  }
  // Calls during a fetch get the same promise. It is reset after a failure too, otherwise each
  // later call would receive that old failure.
  walletInFlight ??= fetchWalletWithRetries().finally(() => {
    walletInFlight = null;
  });
  return walletInFlight;
}

async function fetchWalletWithRetries(): Promise<WalletResult> {
  // Renews a guest's token that has expired. If that fails, `fetchWalletMe` returns "no_auth".
  await getGameJoinToken().catch(() => null);
  // Read only after the token was requested: if that call signs the player in, `changes` goes up,
  // and an earlier copy would make the first good answer look outdated.
  const { changes } = authState;
  const refresh = refreshCount;
  const result = await retryWhile(isTemporaryFailure, [250, 750], fetchWalletMe);
  // A failure is neither stored nor announced, so the next call asks the service again.
  if (!result.ok) return result;
  // Meanwhile, the player or the balance may have changed.
  if (changes !== authState.changes || refresh !== refreshCount) return fetchWalletWithRetries();
  // The age counts from the arrival of the answer, not from the request. The cache is filled
  // before the event is sent, so a listener that asks for the wallet finds the new one.
  lastWallet = { result, at: Date.now(), changes };
  dispatchDocumentEvent("wallet-loaded", result.wallet);
  return result;
}

/**
 * Every "http_error" counts as temporary, whatever its status, because `WalletResult` doesn't
 * carry the status. A missing session or an unreadable reply is not retried.
 */
function isTemporaryFailure(result: WalletResult): boolean {
  return !result.ok && (result.reason === "http_error" || result.reason === "network");
}

export type DailyClaimResult =
  | { ok: true; wallet: WalletInfo }
  | Refusal<"no_auth" | "already_claimed" | "forbidden" | "http" | "parse" | "network">;

export async function claimDailyWalletCoins(): Promise<DailyClaimResult> {
  const answer = await ask(WalletInfoSchema, () => authPost("/wallet/daily-claim"));
  if (answer.ok) {
    // The shared account responses date from before the claim. This call drops the cached
    // achievements as well.
    clearUserMeCache();
    return { ok: true, wallet: answer.record };
  }
  logFailure("claimDailyWalletCoins", answer);
  switch (answer.reason) {
    case "no_session":
      return { ok: false, reason: "no_auth" };
    case "invalid":
      return { ok: false, reason: "parse" };
    case "network":
      return { ok: false, reason: "network" };
  }
  // The cases above have returned, so the service has answered with an error status: 409 gives
  // "already_claimed", 403 "forbidden", and 500, for example, "http".
  const { status } = answer.response;
  if (status === 409) return { ok: false, reason: "already_claimed" };
  return { ok: false, reason: status === 403 ? "forbidden" : "http" };
}

export type Cosmetic =
  | { kind: "pattern"; patternName: string; colorPaletteName: string | null }
  | { kind: "flag"; flagCode: string };

/** With the same `idempotencyKey`, a purchase that is sent twice is paid once. */
export type CosmeticPurchase = Cosmetic & { idempotencyKey: string };

/**
 * A missing or malformed field gets a default, so that a completed purchase isn't reported as
 * failed: `{}` becomes false, 0 and "". A balance of 0 can therefore also mean that the service
 * sent none.
 */
const CosmeticPurchaseReplySchema = z.object({
  alreadyOwned: z.boolean().catch(false),
  balance: z.number().catch(0),
  flare: z.string().catch(""),
});

export type CosmeticPurchaseResult =
  ({ ok: true } & z.infer<typeof CosmeticPurchaseReplySchema>) | { ok: false; message: string };

export async function purchaseCosmeticWithCoins(
  purchase: CosmeticPurchase,
): Promise<CosmeticPurchaseResult> {
  const answer = await ask(CosmeticPurchaseReplySchema, () =>
    plainAuthFetch("/wallet/purchase-cosmetic", { method: "POST", ...jsonBody(purchase) }),
  );
  if (answer.ok) {
    clearUserMeCache();
    return { ok: true, ...answer.record };
  }
  // `message` is a dotted key here and for an HTML page, but plain text in the other cases, so
  // callers must handle both.
  if (answer.reason === "no_session") return { ok: false, message: "flag_input.not_logged_in" };
  if (answer.reason !== "status") return { ok: false, message: errorText(answer.error) };
  const { response } = answer;
  // A proxy in front of the service sends a whole page.
  if (response.headers.get("content-type")?.startsWith("text/html")) {
    return { ok: false, message: "territory_patterns.checkout_failed" };
  }
  // An empty or unreadable body falls back to the status, such as "HTTP 502".
  const text = await response.text().catch(() => "");
  return { ok: false, message: text || `HTTP ${response.status}` };
}

export async function fetchMatchCompletionStatus(
  matchId: string,
): Promise<MatchCompletionStatus | null> {
  // Encoding keeps the id a single parameter: "a&b" is sent as "a%26b".
  const path = `/wallet/match-completion-status?matchId=${encodeURIComponent(matchId)}`;
  const status = await askOrFalse("fetchMatchCompletionStatus", MatchCompletionStatusSchema, () =>
    authFetch(path),
  );
  return status || null;
}
