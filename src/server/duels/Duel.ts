import { z } from "zod";
import { type DuelChallengeStatus, DuelChallengeStatusSchema } from "../../protocol/services/duels";

/** In coins. Both players pay it. */
export const stake = 50;

const hourMs = 3_600_000;
const maxAnswerMs = 72 * hourMs;
const maxWaitToPlayMs = 7 * 24 * hourMs;
const maxRematchMs = 120_000;
/** A player who was ready long ago may be away by now, and would lose the stake. */
const maxPromptMs = 120_000;
/** How long the players are not prompted after a "not now", or after a prompt without an answer. */
const restMs = 300_000;

export const sides = ["challenger", "challengee"] as const;
export type Side = (typeof sides)[number];

const bySide = <Value extends z.ZodType>(value: Value) =>
  z.object({ challenger: value, challengee: value });

export const DuelSchema = z.object({
  id: z.string(),
  players: bySide(z.string()),
  status: DuelChallengeStatusSchema,
  isReady: bySide(z.boolean()),
  notNowCount: bySide(z.number()),
  /** When both were last asked whether they are ready. */
  promptedAt: z.number().optional(),
  restsUntil: z.number().optional(),
  /** The match that the players want to repeat. */
  rematchOf: z.string().optional(),
  gameId: z.string().optional(),
  createdAt: z.number(),
  expiresAt: z.number(),
  acceptedAt: z.number().optional(),
  startingAt: z.number().optional(),
  terminalReason: z.string().optional(),
});
export type Duel = z.infer<typeof DuelSchema>;

/** Returns the changed fields. Undefined when the duel's status does not allow the step. */
export type Step = (duel: Duel) => Partial<Duel> | undefined;

const neitherReady = { challenger: false, challengee: false };

export const liveStatuses: readonly DuelChallengeStatus[] = ["starting", "in_game"];
export const openStatuses: readonly DuelChallengeStatus[] = [
  "pending",
  "accepted",
  "negotiating",
  ...liveStatuses,
];

export const isLive = ({ status }: Duel) => liveStatuses.includes(status);
export const isOpen = ({ status }: Duel) => openStatuses.includes(status);

export function sideOf({ players }: Duel, playerId: string): Side {
  return players.challenger === playerId ? "challenger" : "challengee";
}

export function newDuel(id: string, players: Duel["players"], rematchOf?: string): Duel {
  const now = Date.now();
  return {
    id,
    players,
    status: "pending",
    isReady: neitherReady,
    notNowCount: { challenger: 0, challengee: 0 },
    rematchOf,
    createdAt: now,
    expiresAt: now + (rematchOf ? maxRematchMs : maxAnswerMs),
  };
}

export const accept: Step = ({ status }) => {
  const now = Date.now();
  return status === "pending"
    ? { status: "accepted", acceptedAt: now, expiresAt: now + maxWaitToPlayMs }
    : undefined;
};

export const end =
  (
    from: readonly DuelChallengeStatus[],
    status: DuelChallengeStatus,
    terminalReason: string,
  ): Step =>
  (duel) =>
    from.includes(duel.status) ? { status, terminalReason } : undefined;

/** For when both players are online: asks them whether they are ready. */
export const promptPlayers: Step = ({ status }) =>
  status === "accepted"
    ? { status: "negotiating", isReady: neitherReady, promptedAt: Date.now() }
    : undefined;

/** For when a player is offline or plays another duel. */
export const stopPrompt: Step = ({ status }) =>
  status === "negotiating" ? { status: "accepted", isReady: neitherReady } : undefined;

/** Stops a prompt that a player has not answered in time. */
export const endOldPrompt: Step = (duel) => {
  const now = Date.now();
  if (now - (duel.promptedAt ?? 0) < maxPromptMs) return undefined;
  const change = stopPrompt(duel);
  return change && { ...change, restsUntil: now + restMs };
};

export const notNow =
  (side: Side): Step =>
  (duel) => {
    if (duel.status !== "negotiating" && duel.status !== "accepted") return undefined;
    return {
      status: "accepted",
      isReady: neitherReady,
      notNowCount: { ...duel.notNowCount, [side]: duel.notNowCount[side] + 1 },
      restsUntil: Date.now() + restMs,
    };
  };

/** The second player who is ready starts the duel. */
export const beReady =
  (side: Side): Step =>
  (duel) => {
    const isFirst = duel.status === "negotiating" || (duel.rematchOf && duel.status === "pending");
    if (!isFirst) return undefined;
    const isReady = { ...duel.isReady, [side]: true };
    return isReady.challenger && isReady.challengee
      ? { status: "starting", isReady, startingAt: Date.now() }
      : { isReady };
  };

/** For when no match could be opened. The players may try again. */
export const undoStart: Step = ({ status, gameId, rematchOf }) => {
  if (status !== "starting" || gameId) return undefined;
  if (rematchOf) return { status: "aborted", terminalReason: "not_started" };
  return { status: "accepted", isReady: neitherReady, startingAt: undefined };
};
