import type { FastifyRequest } from "fastify";
import { HttpError } from "../http/HttpError";
import type { Services } from "../http/openServices";

/** New rows per minute and IP address. A whole school may begin to play at once. */
const max = 120;

/**
 * Call this before a service adds a row for a guest that is never deleted. Without a limit, one
 * player could fill the database as ever new guests.
 */
export function limitNewRows(services: Services): (request: FastifyRequest) => Promise<void> {
  const countRow = services.createRateLimit({ max });
  return async (request) => {
    const count = await countRow(request);
    if (count.isAllowed || !count.isExceeded) return;
    throw new HttpError(429, "rate_limited", "Too many new players. Try again in a minute.");
  };
}
