import type { FastifyRequest } from "fastify";
import type { Services } from "../http/openServices";
import { Refusal } from "../http/Refusal";

/** In a minute, for an IP address. A whole school may begin to play at once. */
const max = 120;

/**
 * A player can be any number of guests, and some services keep a row of each guest for ever. To be
 * called before such a row is added.
 */
export function limitNewRows(services: Services): (request: FastifyRequest) => Promise<void> {
  const countRow = services.createRateLimit({ max });
  return async (request) => {
    const count = await countRow(request);
    if (count.isAllowed || !count.isExceeded) return;
    throw new Refusal(429, "rate_limited", "Too many new players. Try again in a minute.");
  };
}
