import { z } from "zod";
import type { Services } from "../../http/openServices";
import type { Backend } from "../Backend";

const querystring = z.object({ page: z.coerce.number().int().min(1).max(1_000_000).default(1) });

export function addLeaderboards(services: Services, { ratings }: Backend): void {
  const boards = [
    { path: "/leaderboard/public-lobby", board: "public", field: "publicLobby" },
    { path: "/leaderboard/ranked", board: "1v1", field: "1v1" },
  ] as const;
  for (const { path, board, field } of boards) {
    services.get(path, { schema: { querystring } }, async ({ query }) => {
      const rows = await ratings.page(board, query.page);
      // Pages go on until they read this.
      if (typeof rows === "number") return { message: `Page must be between 1 and ${rows}` };
      return { [field]: rows };
    });
  }
}
