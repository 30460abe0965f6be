import { z } from "zod";
import { type DuelChallengeStatus, DuelChallengeStatusSchema } from "../../protocol/services/duels";

/** In coins, from each of the two. */
export const stake = 50;

const hourMs = 3_600_000;
const answerWithinMs = 72 * hourMs;
const playWithinMs = 7 * 24 * hourMs;
const rematchWithinMs = 120_000;
/** Whoever says "not now" is left alone for as long as the page would not ask anyway. */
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
  /** The match after which they want another one. */
  rematchOf: z.string().optional(),
  gameId: z.string().optional(),
  createdAt: z.number(),
  expiresAt: z.number(),
  acceptedAt: z.number().optional(),
  startingAt: z.number().optional(),
  terminalReason: z.string().optional(),
});
export type Duel = z.infer<typeof DuelSchema>;

/** What a step changes. Undefined where it cannot be taken. */
export type Step = (duel: Duel) => Partial<Duel> | undefined;

const nobody = { challenger: false, challengee: false };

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
    isReady: nobody,
    notNowCount: { challenger: 0, challengee: 0 },
    rematchOf,
    createdAt: now,
    expiresAt: now + (rematchOf ? rematchWithinMs : answerWithinMs),
  };
}

export const accept: Step = ({ status }) => {
  const now = Date.now();
  return status === "pending"
    ? { status: "accepted", acceptedAt: now, expiresAt: now + playWithinMs }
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

/** Both are here: they are asked whether it can begin. */
export const ask: Step = ({ status }) =>
  status === "accepted"
    ? { status: "negotiating", isReady: nobody, promptedAt: Date.now() }
    : undefined;

/** One of them is not here any more, or plays something else. */
export const stopAsking: Step = ({ status }) =>
  status === "negotiating" ? { status: "accepted", isReady: nobody } : undefined;

export const notNow =
  (side: Side): Step =>
  (duel) => {
    if (duel.status !== "negotiating" && duel.status !== "accepted") return undefined;
    return {
      status: "accepted",
      isReady: nobody,
      notNowCount: { ...duel.notNowCount, [side]: duel.notNowCount[side] + 1 },
      restsUntil: Date.now() + restMs,
    };
  };

/** The second who is ready starts the duel. */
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

/** There could be no match: they may try again. */
export const takeBack: Step = ({ status, gameId, rematchOf }) => {
  if (status !== "starting" || gameId) return undefined;
  if (rematchOf) return { status: "aborted", terminalReason: "not_started" };
  return { status: "accepted", isReady: nobody, startingAt: undefined };
};
