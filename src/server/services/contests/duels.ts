/*
 * Registers the HTTP routes on which signed-in players send, answer and follow duels. A route with
 * a duel id loads the duel through ownDuel before it does anything to it, which keeps out players
 * who are not part of it. The status then changes in duels.change, which applies a step function,
 * or in duelMatches.beReady; when no duel comes back, the player gets an error instead of a
 * record. Replies about a single duel are built by duelRecord from the point of view of the player
 * who asks. The rematch routes share duelError.
 */
import { randomUUID } from "node:crypto";
import { z } from "zod";
import type {
  DuelActiveCommitment,
  DuelChallenge,
  DuelChallengeSync,
  DuelInbox,
  DuelParticipant,
} from "../../../protocol/services/duels";
import { participants } from "../../boards/participants";
import {
  accept,
  type Duel,
  end,
  isLive,
  notNow,
  promptPlayers,
  type Side,
  type Step,
  sideOf,
  stake,
} from "../../duels/Duel";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import { activeSlot } from "../../site/Environment";
import type { Backend } from "../Backend";
import { signedInAccount } from "../signedInAccount";

const params = z.object({ id: z.guid() });
/**
 * Only pending challenges that the player has sent count towards this. With five of them open, the
 * sixth is refused, however many the player has received.
 */
const maxPendingChallenges = 5;

/** The actions that change a duel, except `ready`. */
const actions: Readonly<Record<string, { by?: Side; step: Step }>> = {
  accept: { by: "challengee", step: accept },
  decline: { by: "challengee", step: end(["pending"], "declined", "declined") },
  cancel: { by: "challenger", step: end(["pending"], "aborted", "cancelled") },
  withdraw: { step: end(["accepted", "negotiating"], "aborted", "withdrawn") },
  abandon: {
    // The first step yields nothing unless the duel is starting, and only then is the second one
    // tried. A duel in any other state gets nothing from both, which the route turns into a 409.
    step: (duel) =>
      end(["starting"], "aborted", "abandoned")(duel) ??
      // The match goes on, and the opponent wins it.
      end(["in_game"], "forfeited", "abandoned")(duel),
  },
};

/** Players challenge each other, and play once both are online and ready. */
export function addDuels(services: Services, backend: Backend): void {
  const { accounts, duelMatches, database, duels, ledger } = backend;

  const record = async (duel: Duel, playerId: string): Promise<DuelChallenge> => {
    const names = await participants(database, Object.values(duel.players));
    return duelRecord(duel, playerId, names);
  };

  /** Refuses other players' duels like unknown ids. */
  const ownDuel = async (id: string, playerId: string): Promise<Duel> => {
    // The status is not checked here, so a duel that is over is found as well. Whether an action
    // still fits is decided later by its step.
    const duel = await duels.find(id);
    if (duel && Object.values(duel.players).includes(playerId)) return duel;
    throw new HttpError(404, "not_found", "You have no such duel.");
  };

  // Guards the two ways into a new commitment, sending a challenge and accepting one. The other
  // actions skip it, so that a player with a live duel can still decline, cancel or withdraw from
  // the rest.
  const refuseWhenLive = async (playerId: string) => {
    if (!(await duels.liveOf(playerId))) return;
    throw new HttpError(409, "already_committed", "You have a duel to play.");
  };

  services.get("/duels/challenges/inbox", async ({ raw }): Promise<DuelInbox> => {
    const { id: playerId } = await signedInAccount(raw, backend);
    const open = await duels.openOf(playerId);
    // One lookup covers the players of all open duels, so that the lists below need no further
    // query for each record.
    const names = await participants(
      database,
      open.flatMap(({ players }) => Object.values(players)),
    );
    const records = (isIncluded: (duel: Duel) => boolean) =>
      open.filter(isIncluded).map((duel) => duelRecord(duel, playerId, names));
    // Rematches are left out of the incoming and outgoing lists, but not out of the other fields.
    // An accepted challenge shows up twice, in its list and in acceptedWaiting.
    const isOpenChallenge = ({ status, rematchOf }: Duel) =>
      !rematchOf && (status === "pending" || status === "accepted");
    const live = records(isLive);
    // The first live duel is the active one, and otherOpenCount holds the live ones besides it.
    // Three live duels give 2, and none gives max(0, -1) = 0 with active left undefined.
    return {
      incoming: records((duel) => isOpenChallenge(duel) && sideOf(duel, playerId) === "challengee"),
      outgoing: records((duel) => isOpenChallenge(duel) && sideOf(duel, playerId) === "challenger"),
      acceptedWaiting: records(({ status }) => status === "accepted"),
      active: live[0],
      activeGame: live.find(({ gameId }) => gameId),
      readyNow: records(({ status }) => status === "negotiating")[0],
      otherOpenCount: Math.max(0, live.length - 1),
    };
  });

  services.get(
    "/duels/challenges/active-commitment",
    async ({ raw }): Promise<DuelActiveCommitment> => {
      const { id: playerId } = await signedInAccount(raw, backend);
      const open = await duels.openOf(playerId);
      // A live duel takes precedence over one that is merely accepted or negotiating. A pending
      // challenge commits nobody, so it is answered like having no duel.
      const duel =
        open.find(isLive) ?? open.find(({ status }) => /^(accepted|negotiating)$/.test(status));
      if (!duel) return { active: false };
      // A duel from the second search is not live. Its id and status are still returned, but
      // active and blocksMatchmaking are false.
      return {
        active: isLive(duel),
        blocksMatchmaking: isLive(duel),
        challengeId: duel.id,
        status: duel.status,
        gameId: duel.gameId,
        deploymentSlot: duel.gameId ? activeSlot : undefined,
      };
    },
  );

  services.post(
    "/duels/challenges",
    { schema: { body: z.object({ targetPublicId: z.string().max(100) }) } },
    async (request): Promise<DuelChallenge> => {
      const { id: challenger } = await signedInAccount(request.raw, backend);
      const target = await accounts.findBy("publicId", request.body.targetPublicId);
      // Unknown, disabled and own accounts get the same answer, so the reply does not reveal that
      // an account is disabled.
      if (!target || target.isDisabled || target.id === challenger) {
        throw new HttpError(404, "not_found", "There is no such opponent.");
      }
      await refuseWhenLive(challenger);
      // A balance of exactly the stake is enough. Only the challenger's coins are checked here,
      // not those of the opponent.
      if ((await ledger.wallet(challenger)).balance < stake) {
        throw new HttpError(402, "insufficient_funds", "You have too few coins.");
      }
      const sent = (await duels.openOf(challenger)).filter(
        ({ status, players }) => status === "pending" && players.challenger === challenger,
      );
      if (sent.length >= maxPendingChallenges) {
        throw new HttpError(429, "too_many", "Too many of your challenges are open.");
      }
      const duel = await duels.create({ challenger, challengee: target.id });
      if (!duel) throw new HttpError(409, "duplicate", "There is already an open challenge.");
      return record(duel, challenger);
    },
  );

  // Each entry becomes its own route, such as /duels/challenges/:id/accept. An entry without a
  // side in "by" is open to both players.
  for (const [action, { by, step }] of Object.entries(actions)) {
    services.post(
      `/duels/challenges/:id/${action}`,
      { schema: { params } },
      async ({ raw, params: { id } }): Promise<DuelChallenge> => {
        const { id: playerId } = await signedInAccount(raw, backend);
        const own = await ownDuel(id, playerId);
        if (action === "accept") await refuseWhenLive(playerId);
        // The duel read above only tells which side the player is on. Its status may have changed
        // since, so the result of duels.change decides. A player on the wrong side gets the same
        // 409 as one who comes too late.
        const isAllowed = !by || sideOf(own, playerId) === by;
        const duel = isAllowed ? await duels.change(id, step) : undefined;
        if (!duel) throw invalidState();
        return record(duel, playerId);
      },
    );
  }

  services.post(
    "/duels/challenges/:id/sync",
    { schema: { params } },
    async ({ raw, params: { id } }): Promise<DuelChallengeSync> => {
      const { id: playerId } = await signedInAccount(raw, backend);
      let duel = await ownDuel(id, playerId);
      // A player who asks for the duel is prompted at once, even after a "not now".
      if (duel.status === "accepted" && (await duels.areBothPresent(duel))) {
        // Neither player may have a live duel elsewhere, or the prompt would call them away from
        // it. In that case the duel stays accepted, and a later sync can try again.
        const lives = await Promise.all(
          Object.values(duel.players).map((one) => duels.liveOf(one)),
        );
        // If the change no longer applies, the duel read before is returned, so that a sync does
        // not fail over it.
        if (!lives.some(Boolean)) duel = (await duels.change(id, promptPlayers)) ?? duel;
      }
      // This follows from the status alone, so it is also true when an earlier request has already
      // prompted the players.
      return { ...(await record(duel, playerId)), promptReady: duel.status === "negotiating" };
    },
  );

  services.post(
    "/duels/challenges/:id/ready",
    { schema: { params, body: z.object({ ready: z.boolean() }) } },
    async ({ raw, params: { id }, body: { ready } }): Promise<DuelChallenge> => {
      const { id: playerId } = await signedInAccount(raw, backend);
      const own = await ownDuel(id, playerId);
      // Both branches give either the changed duel or an error code as a string, and the typeof
      // check below tells them apart. A "not now" is counted for the side of the player who sent
      // it.
      const duel = ready
        ? await duelMatches.beReady(id, playerId)
        : ((await duels.change(id, notNow(sideOf(own, playerId)))) ?? "invalid_state");
      if (typeof duel !== "string") return record(duel, playerId);
      throw duelError(duel);
    },
  );
}

/**
 * Turns the error codes of duelMatches.beReady into HTTP errors: 402 for missing coins, otherwise
 * 409.
 */
export function duelError(code: "insufficient_funds" | "invalid_state" | "player_busy"): HttpError {
  if (code === "insufficient_funds") return new HttpError(402, code, "You have too few coins.");
  if (code === "player_busy") return new HttpError(409, code, "You have another duel to play.");
  return invalidState();
}

function invalidState(): HttpError {
  return new HttpError(409, "invalid_state", "The duel is no longer in a state that allows this.");
}

function duelRecord(
  duel: Duel,
  playerId: string,
  names: ReadonlyMap<string, DuelParticipant>,
): DuelChallenge {
  const { players, notNowCount, acceptedAt, startingAt, gameId } = duel;
  // A player without an entry in the names gets a blank profile, so that one missing name does not
  // make the whole reply fail.
  const participant = (side: Side) =>
    names.get(players[side]) ?? { publicId: "", displayName: "", elo: null };
  const time = (at: number) => new Date(at).toISOString();
  // Players must not learn their opponent's id, so the record contains a random one.
  const id = (side: Side) => (players[side] === playerId ? playerId : randomUUID());
  // The opponent's random id differs in every record, so clients cannot recognise anyone by it and
  // should use role and the public ids. updatedAt is the furthest step with a time: for a duel
  // that is accepted but not starting, it equals acceptedAt.
  return {
    id: duel.id,
    challengerPersistentId: id("challenger"),
    challengeePersistentId: id("challengee"),
    status: duel.status,
    stakeCoins: stake,
    challengerNotNowCount: notNowCount.challenger,
    challengeeNotNowCount: notNowCount.challengee,
    gameId,
    deploymentSlot: gameId ? activeSlot : undefined,
    expiresAt: time(duel.expiresAt),
    acceptedAt: acceptedAt ? time(acceptedAt) : undefined,
    startingAt: startingAt ? time(startingAt) : undefined,
    terminalReason: duel.terminalReason,
    createdAt: time(duel.createdAt),
    updatedAt: time(startingAt ?? acceptedAt ?? duel.createdAt),
    challenger: participant("challenger"),
    challengee: participant("challengee"),
    role: sideOf(duel, playerId),
  };
}
