import { z } from "zod";
import type { Services } from "../../http/openServices";
import type { Backend } from "../Backend";

/** The database reads all rows before a page, so that late pages would be slow. */
const lastPage = 100;
const querystring = z.object({ page: z.coerce.number().int().min(1).default(1) });

export function addLeaderboards(services: Services, { ratings }: Backend): void {
  const boards = [
    { path: "/leaderboard/public-lobby", board: "public", field: "publicLobby" },
    { path: "/leaderboard/ranked", board: "1v1", field: "1v1" },
  ] as const;
  for (const { path, board, field } of boards) {
    services.get(path, { schema: { querystring } }, async ({ query }) => {
      // The client requests pages until it receives this message.
      if (query.page > lastPage) return { message: `Page must be between 1 and ${lastPage}` };
      return { [field]: await ratings.page(board, query.page) };
    });
  }
}
