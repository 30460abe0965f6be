/*
 * Lets signed-in players of a public team match into a voice room for their team. One route tells
 * the page which tiers have voice; the other reads the stored state of the match, checks it step
 * by step and signs a token for one room. The first check that fails decides the reason in the
 * answer. Without voice settings, both routes answer 501 before they look at the account.
 */
import type { FastifyReply } from "fastify";
import { SignJWT } from "jose";
import { z } from "zod";
import { IdSchema } from "../../../protocol/fieldSchemas";
import type { PublicGameType } from "../../../protocol/lobby/tiers";
import { GameMode } from "../../../protocol/vocabulary";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import { readMatchState } from "../../matches/turns/Journal";
import type { VoiceSettings } from "../../settings";
import type { Backend } from "../Backend";
import { signedInAccount } from "../signedInAccount";

const body = z.object({ gameId: IdSchema });
const tiers: readonly PublicGameType[] = ["public_100", "public_500", "public_1000", "public_3000"];
const secondsToLive = 3600;

/** Gives the members of a team access to their own room on the voice server. */
export function addVoice(services: Services, backend: Backend): void {
  const { database, settings } = backend;
  const { voice } = settings;

  services.get("/voice/config", async ({ raw }) => {
    if (!voice) throw notEnabled();
    await signedInAccount(raw, backend);
    return { enabled: true, tiers };
  });

  services.post("/voice/token", { schema: { body } }, async (request, reply) => {
    if (!voice) throw notEnabled();
    // Only the error for guests is translated, to a 403; others keep their own status.
    const { id } = await signedInAccount(request.raw, backend).catch((error: unknown) => {
      const isGuest = error instanceof HttpError && error.code === "account_required";
      throw isGuest ? new HttpError(403, "verified_required", "verified account required") : error;
    });
    const { gameId } = request.body;
    const match = await readMatchState(database, gameId);
    if (!match) throw new HttpError(404, "session_not_found", "There is no such match.");

    const { state } = match;
    // A match that is found but has no state left is over, which differs from the 404 for an
    // unknown id.
    if (!state) return deny(reply, "game_ended");
    if (!state.startInfo) return deny(reply, "game_not_started");
    const seat = state.seats.find(({ persistentId }) => persistentId === id);
    // A kicked player can still be listed among the seats, so finding the seat is not enough.
    if (!seat || seat.isKicked) return deny(reply, "not_in_game");
    if (state.config.gameMode !== GameMode.Team) return deny(reply, "not_team_mode");
    if (!state.publicGameType || !tiers.includes(state.publicGameType)) {
      return deny(reply, "tier_not_enabled");
    }
    // Teams are listed by client id, not by account id. A missing list and a missing entry both
    // give `undefined`.
    const team = state.teams?.[seat.clientID];
    if (team === undefined) return deny(reply, "no_team_assignment");
    // For the game `abc`, the teams `Red` and `Blue` get the rooms `abc:Red` and `abc:Blue`, so
    // equal team names in two matches stay apart.
    return grant(voice, seat.clientID, `${gameId}:${team}`);
  });
}

async function grant({ url, key, secret }: VoiceSettings, identity: string, room: string) {
  // JWT times are in seconds, but `Date.now()` gives milliseconds: 1,700,000,000,900 becomes
  // 1,700,000,000, and the token expires at 1,700,003,600.
  const now = Math.floor(Date.now() / 1000);
  const expiresAt = now + secondsToLive;
  const token = await new SignJWT({ video: { roomJoin: true, room, canPublishData: false } })
    .setProtectedHeader({ alg: "HS256" })
    .setIssuer(key)
    .setSubject(identity)
    .setNotBefore(now)
    .setExpirationTime(expiresAt)
    .sign(new TextEncoder().encode(secret));
  return { url, token, expiresAt };
}

/** Pages expect the reason alone, as plain text. */
function deny(reply: FastifyReply, reason: string): FastifyReply {
  return reply.code(403).type("text/plain").send(reason);
}

function notEnabled(): HttpError {
  return new HttpError(501, "not_enabled", "There is no voice server here.");
}
