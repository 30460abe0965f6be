import { sql } from "kysely";
import type { Services } from "../../http/openServices";
import { Refusal } from "../../http/Refusal";
import type { Backend } from "../Backend";

/**
 * For the proxy in front, which sends nobody to a server that cannot answer, and for the operator,
 * who looks for an hour in which an update disturbs few players.
 */
export function addHealth(services: Services, { database, matches }: Backend): void {
  services.get("/health", async () => {
    const answer = await sql`select 1`.execute(database).catch(() => undefined);
    if (!answer || matches.areStuck) {
      throw new Refusal(503, "stuck", "The database is out of reach, or its disk is full.");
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
