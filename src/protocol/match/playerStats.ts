import { z } from "zod";
import { CountSchema, isRecord, listOf } from "../fieldSchemas";
import { PlayerType } from "../vocabulary";
import { MAX_PLAYERS } from "./gameConfig";

/** JSON has no big integers, so counters are sent as decimal text. */
const CounterSchema = z.union([
  z.bigint(),
  z
    .string()
    .regex(/^-?\d{1,100}$/)
    .transform(BigInt),
]);

/** If a list is shorter than described below, the missing counters are 0. */
const counters = listOf(CounterSchema, 10).optional();

const recordedPlayerTypes = [PlayerType.Human, PlayerType.Nation, PlayerType.Bot] as const;

export const PlayerStatsRecordSchema = z.object({
  /** Troops of attacks: sent, received, cancelled. */
  attacks: counters,
  betrayals: CounterSchema.optional(),
  /** The tick of the player's death. */
  killedAt: CounterSchema.optional(),
  /** Set at the end of the match, only for living players. */
  finalTiles: CountSchema.optional(),
  /** Older records hold a number. */
  playerType: z
    .union([
      z.enum(PlayerType),
      z
        .int()
        .min(0)
        .max(2)
        .transform((index) => recordedPlayerTypes[index]),
    ])
    .optional(),
  /** Conquered players: humans, nations, bots. */
  conquests: counters,
  /** Sent, arrived, captured, destroyed. */
  boats: z.object({ trade: counters, trans: counters }).optional(),
  /** Launched, landed, intercepted. */
  bombs: z.object({ abomb: counters, hbomb: counters, mirv: counters, mirvw: counters }).optional(),
  /**
   * From work, conquests, trade ships, captured trade ships, trains, and trains at others'
   * stations.
   */
  gold: counters,
  /** Built, destroyed, captured, lost, upgraded. */
  units: z
    .object({
      city: counters,
      defp: counters,
      port: counters,
      wshp: counters,
      silo: counters,
      saml: counters,
      fact: counters,
    })
    .optional(),
});
export type PlayerStatsRecord = z.infer<typeof PlayerStatsRecordSchema>;

/** The statistics of each player, by client id. */
export type AllPlayersStats = Record<string, PlayerStatsRecord>;

/**
 * Checks statistics from a client. Stops at the first invalid record, since each one takes time.
 */
export function readAllPlayersStats(input: unknown): AllPlayersStats | undefined {
  if (!isRecord(input)) return undefined;
  const records = Object.entries(input);
  if (records.length > MAX_PLAYERS) return undefined;
  const stats: [clientID: string, PlayerStatsRecord][] = [];
  for (const [clientID, record] of records) {
    const { data } = PlayerStatsRecordSchema.safeParse(record);
    if (!data) return undefined;
    stats.push([clientID, data]);
  }
  return Object.fromEntries(stats);
}
