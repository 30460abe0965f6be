import { sql } from "kysely";
import type { Services } from "../../http/openServices";
import type { Backend } from "../Backend";

/** For the proxy in front, which sends nobody to a server that cannot answer. */
export function addHealth(services: Services, { database, matches }: Backend): void {
  services.get("/health", async () => {
    await sql`select 1`.execute(database);
    return { status: "ok", matches: matches.size };
  });
}
