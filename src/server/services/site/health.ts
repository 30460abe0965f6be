import { sql } from "kysely";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import type { Backend } from "../Backend";

/**
 * Tells the proxy in front whether this server can answer, and the operator when an update disturbs
 * few players.
 */
export function addHealth(services: Services, { database, matches }: Backend): void {
  services.get("/health", async () => {
    const answer = await sql`select 1`.execute(database).catch(() => undefined);
    if (!answer || matches.areStuck) {
      throw new HttpError(503, "stuck", "The database does not answer, or its disk is full.");
    }
    const running = [...matches].filter(({ play }) => play);
    return {
      status: "ok",
      matches: running.length,
      players: running.reduce((sum, { seats }) => sum + seats.countConnected(), 0),
      maxTurnDelayMs: Math.round(matches.maxTurnDelayMs),
    };
  });
}
