import { z } from "zod";
import { IdSchema } from "../../../protocol/fieldSchemas";
import type { Services } from "../../http/openServices";
import { Refusal } from "../../http/Refusal";
import { firstPrivateConfig } from "../../matches/lobby/privateConfig";
import { askingPlayer } from "../askingPlayer";
import type { Backend } from "../Backend";
import { archiveOwner } from "./archiveOwner";

const params = z.object({ gameID: IdSchema });
const rateLimited = { config: { rateLimit: { max: 120 } } };

export function addPrivateLobbies(services: Services, backend: Backend): void {
  const { matches } = backend;

  services.get("/w:worker(^\\d+$)/api/game/:gameID/exists", { schema: { params } }, (request) => ({
    exists: matches.find(request.params.gameID) !== undefined,
  }));

  services.post(
    "/w:worker(^\\d+$)/api/create_game/:gameID",
    { schema: { params }, ...rateLimited },
    async (request) => {
      const creatorId = await askingPlayer(request.raw, backend);
      const { gameID } = request.params;
      if (matches.isElsewhere(gameID, request.url)) {
        throw new Refusal(421, "wrong_worker", "Another server has this game.");
      }
      // A host repeats the request when its answer was lost.
      if (matches.find(gameID)?.isCreator(creatorId)) return { gameID };
      const lobby = {
        creatorId,
        archiveOwner: await archiveOwner(creatorId, request.raw, backend),
        config: firstPrivateConfig,
      };
      if (!(await matches.create(gameID, lobby))) {
        throw new Refusal(409, "game_exists", "There is already a game with this id.");
      }
      return { gameID };
    },
  );

  services.post(
    "/w:worker(^\\d+$)/api/start_game/:gameID",
    { schema: { params }, ...rateLimited },
    async (request) => {
      const playerId = await askingPlayer(request.raw, backend);
      const match = matches.find(request.params.gameID);
      if (!match) throw new Refusal(404, "game_missing", "There is no such game.");
      if (!match.isHost(playerId)) {
        throw new Refusal(403, "not_creator", "Only the host of a lobby starts the match.");
      }
      match.prepareStart();
      return {};
    },
  );
}
