import { z } from "zod";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import type { Backend } from "../Backend";
import { findPlayerId } from "../requirePlayerId";

const params = z.object({ id: z.string().max(100) });
const querystring = z.object({
  /** Boards end at rank 5000, since the database reads all rows before the offset. */
  offset: z.coerce.number().int().min(0).max(4950).default(0),
  limit: z.coerce.number().int().min(1).max(50).default(50),
});

/** Also answers requests without a token. With a token, the player's own rank is included. */
export function addEvents(services: Services, backend: Backend): void {
  const { events } = backend;

  services.get("/events/active", async ({ raw }) =>
    events.active(await findPlayerId(raw, backend)),
  );

  services.get(
    "/events/:id/leaderboard",
    { schema: { params, querystring } },
    async ({ raw, params: { id }, query: { offset, limit } }) => {
      const playerId = await findPlayerId(raw, backend);
      const board = await events.leaderboard(id, offset, limit, playerId);
      if (!board) throw new HttpError(404, "not_found", "There is no such event.");
      return board;
    },
  );
}
