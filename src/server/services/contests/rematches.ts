/*
 * Lets the two players of a finished match agree on another duel. The first request creates a duel
 * tied to the match, and the second finds that duel and makes its player ready too. Pages can ask
 * for the state or take the request back. The replies pass through statusOf, which reduces a duel
 * to idle, waiting or starting.
 */
import { z } from "zod";
import { IdSchema } from "../../../protocol/fieldSchemas";
import type { DuelRematchStatus } from "../../../protocol/services/duels";
import { type Duel, end, isLive } from "../../duels/Duel";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import { readMatchState } from "../../matches/turns/Journal";
import type { Backend } from "../Backend";
import { signedInAccount } from "../signedInAccount";
import { duelError } from "./duels";

const params = z.object({ matchId: IdSchema });

/** After a 1v1 match, its players can play again as soon as both have asked for it. */
export function addRematches(services: Services, backend: Backend): void {
  const { duelMatches, database, duels } = backend;

  // Also proves that the player took part. For a match of A and B, a stranger C would get A as
  // opponent, but is refused because C is not in the list.
  const opponentIn = async (matchId: string, playerId: string): Promise<string> => {
    const players = (await readMatchState(database, matchId))?.state?.config.allowedPersistentIds;
    const opponent = players?.find((id) => id !== playerId);
    if (opponent && players?.includes(playerId)) return opponent;
    throw new HttpError(404, "not_found", "You have played no such match.");
  };

  services.post(
    "/duels/rematch",
    { schema: { body: params } },
    async ({ raw, body: { matchId } }): Promise<DuelRematchStatus> => {
      const { id: challenger } = await signedInAccount(raw, backend);
      const challengee = await opponentIn(matchId, challenger);
      // When both players ask at the same moment, the second request finds the first one's duel.
      const duel =
        (await duels.create({ challenger, challengee }, matchId)) ??
        (await duels.rematchOf(matchId));
      // A repeated request for a duel that is already live only reports it, and does not make the
      // player ready again.
      if (!duel || isLive(duel)) return statusOf(duel, challenger);
      const answer = await duelMatches.beReady(duel.id, challenger, matchId);
      if (typeof answer !== "string") return statusOf(answer, challenger);
      // Only the player who opened the rematch takes it down after a failure. If the opponent
      // fails, for example for lack of coins, the challenger's request stays open.
      if (duel.players.challenger === challenger) {
        await duels.change(duel.id, end(["pending"], "aborted", answer));
      }
      throw duelError(answer);
    },
  );

  services.get("/duels/rematch/:matchId", { schema: { params } }, async ({ raw, params }) => {
    const { id: playerId } = await signedInAccount(raw, backend);
    // Called only for its 404, which keeps strangers from asking about the match.
    await opponentIn(params.matchId, playerId);
    return statusOf(await duels.rematchOf(params.matchId), playerId);
  });

  services.delete(
    "/duels/rematch/:matchId",
    { schema: { params } },
    async ({ raw, params }): Promise<DuelRematchStatus> => {
      const { id: playerId } = await signedInAccount(raw, backend);
      const duel = await duels.rematchOf(params.matchId);
      // With no rematch to withdraw, the answer is the same, so the request can be repeated.
      if (duel) await duels.withdrawRematch(duel, playerId);
      return { status: "idle" };
    },
  );
}

function statusOf(duel: Duel | undefined, playerId: string): DuelRematchStatus {
  if (duel && isLive(duel)) {
    return { status: "starting", challengeId: duel.id, gameId: duel.gameId };
  }
  // Only the player who asked is waiting. The opponent of a pending rematch sees idle, as if
  // nobody had asked.
  const isWaiting = duel?.status === "pending" && duel.players.challenger === playerId;
  return { status: isWaiting ? "waiting" : "idle" };
}
