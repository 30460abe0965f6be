/*
 * Starts payments and loads the coin packs that can be bought. Each call passes a schema and a
 * request to `ask` or `askOrFalse`, so a reply reaches the caller only after it has been checked.
 * Failures come back as values: false for a payment that can't start, an empty list for most pack
 * lists, and a reason for the CPSA list. A started payment yields a link, which must be an http or
 * https URL.
 */
import { z } from "zod";
import { siteOrigin } from "../config/siteOrigin";
import { apiFetch, jsonBody, plainFetch } from "../http/apiFetch";
import { plainAuthFetch } from "../session/accountFetch";
import { getAuthHeader } from "../session/session";
import { ask, askOrFalse, logFailure } from "./ask";

/** The URL that the page opens for the payment. */
const PaymentLinkSchema = z.url({ protocol: /^https?$/ });

export async function createCheckoutSession(
  priceId: string,
  patternName: string,
  colorPaletteName?: string | null,
): Promise<string | false> {
  const answer = await ask(z.object({ url: PaymentLinkSchema }), async () => {
    const { headers, body } = jsonBody({
      priceId,
      hostname: siteOrigin(),
      patternName,
      colorPaletteName,
    });
    return plainFetch("/stripe/create-checkout-session", {
      method: "POST",
      headers: { ...headers, Authorization: await getAuthHeader() },
      body,
    });
  });
  if (answer.ok) return answer.record.url;
  console.error("createCheckoutSession: request failed", answer);
  return false;
}

const CoinPackSchema = z.object({ id: z.string(), amountRial: z.number(), coins: z.number() });
export type CoinPack = z.infer<typeof CoinPackSchema>;

/** Leaves out invalid packs, so that the player can still buy the others. */
const CoinPacksSchema = z
  .array(CoinPackSchema.nullable().catch(null))
  .transform((packs) => packs.filter((pack) => pack !== null));

/**
 * An `ok` result with `enabled: false` means that the service answered and the shop is switched
 * off, which differs from a failed request.
 */
export type CpsaPacksResult =
  | { ok: true; enabled: boolean; packs: CoinPack[] }
  | { ok: false; reason: "http" | "parse" | "network" };

/**
 * `enabled` selects the branch. The second branch adds an empty list, so callers can read `packs`
 * in both cases. A reply without `enabled`, such as {}, matches neither and ends as "parse".
 */
const CpsaPacksReplySchema = z.discriminatedUnion("enabled", [
  z.object({ enabled: z.literal(true), packs: CoinPacksSchema }),
  z.object({ enabled: z.literal(false) }).transform(() => ({ enabled: false, packs: [] })),
]);

export async function fetchCpsaPacks(): Promise<CpsaPacksResult> {
  const answer = await ask(CpsaPacksReplySchema, () => apiFetch("/payments/cpsa/packs"));
  if (answer.ok) return { ok: true, ...answer.record };
  logFailure("fetchCpsaPacks", answer);
  if (answer.reason === "status") return { ok: false, reason: "http" };
  // "invalid" means that a reply came but didn't fit the schema. What is left after "status" and
  // "invalid" counts as a network failure.
  return { ok: false, reason: answer.reason === "invalid" ? "parse" : "network" };
}

export function fetchZarinpalPacks(): Promise<CoinPack[]> {
  return fetchCoinPacks("fetchZarinpalPacks", "/payments/zarinpal/packs");
}

export function fetchBazaarPacks(): Promise<CoinPack[]> {
  return fetchCoinPacks("fetchBazaarPacks", "/payments/bazaar/packs");
}

export function fetchMyketPacks(): Promise<CoinPack[]> {
  return fetchCoinPacks("fetchMyketPacks", "/payments/myket/packs");
}

/**
 * A failed request and a shop without packs look the same to the caller: both give an empty list.
 * `call` is the name passed on for the log.
 */
async function fetchCoinPacks(call: string, path: string): Promise<CoinPack[]> {
  const schema = z.object({ packs: CoinPacksSchema });
  const reply = await askOrFalse(call, schema, () => apiFetch(path));
  return reply ? reply.packs : [];
}

const PayUrlSchema = z.object({ payUrl: PaymentLinkSchema });
export type PaymentStart = z.infer<typeof PayUrlSchema>;

export function createZarinpalPayment(packId: string): Promise<PaymentStart | false> {
  return askOrFalse("createZarinpalPayment", PayUrlSchema, () =>
    startPayment("/payments/zarinpal/coin-pack/create", packId),
  );
}

export function createCpsaPayment(
  packId: string,
): Promise<PaymentStart | { alreadyPaid: true } | false> {
  // The first matching schema wins, and objects lose their unknown keys. A reply with both
  // `alreadyPaid: true` and a `payUrl` therefore becomes just { alreadyPaid: true }, and no second
  // payment is opened.
  const schema = z.union([z.object({ alreadyPaid: z.literal(true) }), PayUrlSchema]);
  return askOrFalse("createCpsaPayment", schema, () =>
    startPayment("/payments/cpsa/coin-pack/create", packId),
  );
}

function startPayment(path: string, packId: string): Promise<Response | null> {
  return plainAuthFetch(path, { method: "POST", ...jsonBody({ packId }) });
}
