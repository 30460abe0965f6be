/*
 * Registers three routes for private lobbies: one tells whether a game id is in use, one opens a
 * lobby under an id that the client chose, and one starts the match. The latter two require a
 * player id and accept a player who created or hosts the lobby under any id that
 * `formerGuests.idsOf` returns.
 */
import { z } from "zod";
import { IdSchema } from "../../../protocol/fieldSchemas";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import { firstPrivateConfig } from "../../matches/lobby/privateConfig";
import type { Backend } from "../Backend";
import { ownerOf } from "../ownerOf";
import { requirePlayerId } from "../requirePlayerId";

const params = z.object({ gameID: IdSchema });

export function addPrivateLobbies(services: Services, backend: Backend): void {
  const { formerGuests, matches } = backend;

  services.get("/w:worker(^\\d+$)/api/game/:gameID/exists", { schema: { params } }, (request) => ({
    exists: matches.has(request.params.gameID),
  }));

  services.post(
    "/w:worker(^\\d+$)/api/create_game/:gameID",
    { schema: { params } },
    async (request) => {
      const creatorId = await requirePlayerId(request.raw, backend);
      const { gameID } = request.params;
      // Checked before `addLobby`, so that an id which belongs to another server opens no lobby
      // here.
      if (matches.isElsewhere(gameID, request.url)) {
        throw new HttpError(421, "wrong_worker", "Another server has this game.");
      }
      const lobby = {
        creatorId,
        archiveOwner: await ownerOf(creatorId, request.raw, backend),
        config: firstPrivateConfig,
      };
      const isNew = await matches.addLobby(gameID, lobby);
      // A host repeats the request when its answer was lost, and may have signed in since.
      const hostIds = isNew ? [] : await formerGuests.idsOf(creatorId);
      // A taken id is still a success if one of the player's ids created that game, so a repeated
      // request gets the same answer as the first. Anyone else gets 409.
      if (!isNew && !hostIds.some((id) => matches.isCreator(gameID, id))) {
        throw new HttpError(409, "game_exists", "There is already a game with this id.");
      }
      return { gameID };
    },
  );

  services.post(
    "/w:worker(^\\d+$)/api/start_game/:gameID",
    { schema: { params } },
    async (request) => {
      const playerId = await requirePlayerId(request.raw, backend);
      const match = matches.find(request.params.gameID);
      if (!match) throw new HttpError(404, "game_missing", "There is no such game.");
      // A host who signed in after opening the lobby has a new id, while the match may still know
      // the earlier one.
      const playerIds = await formerGuests.idsOf(playerId);
      if (!playerIds.some((id) => match.isHost(id))) {
        throw new HttpError(403, "not_creator", "Only the host of a lobby starts the match.");
      }
      match.prepareStart();
      return {};
    },
  );
}
