/*
 * Sells patterns and flags for coins. After the sign-in check, the guests' wallets are collected,
 * the shop makes the purchase, and the reply adds the balance that is left. Failures leave through
 * the route's own error handler, which answers with a text key in plain text and not with JSON.
 */
import type { FastifyReply, FastifyRequest } from "fastify";
import { z } from "zod";
import { TooFewCoins } from "../../coins/Ledger";
import { HttpError, toHttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import type { Backend } from "../Backend";
import { signedInAccount } from "../signedInAccount";

const idempotencyKey = z.string().min(1).max(100);
const body = z.discriminatedUnion("kind", [
  z.object({
    kind: z.literal("pattern"),
    patternName: z.string().max(100),
    colorPaletteName: z.string().max(100).nullable(),
    idempotencyKey,
  }),
  z.object({ kind: z.literal("flag"), flagCode: z.string().max(128), idempotencyKey }),
]);

/** Sells cosmetics for coins. */
export function addShop(services: Services, backend: Backend): void {
  const { formerGuests, ledger, log, shop } = backend;
  // Logs only errors that had to be converted and ended as a server error. An HttpError thrown on
  // purpose is an expected answer and stays out of the log.
  const errorHandler = (error: unknown, _request: FastifyRequest, reply: FastifyReply) => {
    const httpError = toHttpError(error);
    if (httpError !== error && httpError.status >= 500) log.error("purchase failed", {}, error);
    const text = textKeyFor(httpError);
    return reply.code(httpError.status).type("text/plain; charset=utf-8").send(text);
  };

  services.post(
    "/wallet/purchase-cosmetic",
    { schema: { body }, errorHandler },
    async ({ body, raw }) => {
      const { id } = await signedInAccount(raw, backend);
      // Must come before the purchase. walletInfo makes the same call before it reads a balance,
      // so the purchase starts from the same wallet that the player was shown.
      await formerGuests.collect(id);
      try {
        const purchase = await shop.buy(id, body, body.idempotencyKey);
        if (!purchase) throw new HttpError(404, "not_on_sale", "This is not on sale.");
        // Read after the purchase, so that the price is already taken off.
        return { ...purchase, balance: (await ledger.wallet(id)).balance };
      } catch (error) {
        // Only a lack of coins is translated to a 402. The 404 thrown a few lines above also lands
        // in this catch and is passed on as it is.
        if (!(error instanceof TooFewCoins)) throw error;
        throw new HttpError(402, "insufficient_funds", "You have too few coins.");
      }
    },
  );
}

/** Pages show the text with this key to the player. */
function textKeyFor({ status }: HttpError): string {
  // Several statuses share a text, and the order of the tests does not matter. A status without a
  // text of its own, such as 500, falls through to the last line.
  if (status === 401 || status === 403) return "territory_patterns.sign_in_first";
  if (status === 402) return "territory_patterns.not_enough_coins";
  if (status === 400 || status === 404) return "territory_patterns.purchase_unavailable";
  return "territory_patterns.checkout_failed";
}
