import { z } from "zod";
import { CountSchema, isRecord, listOf } from "../fieldSchemas";
import { PlayerType } from "../vocabulary";
import { MAX_PLAYERS } from "./gameConfig";

/** JSON has no big integers, so they travel as decimal text. */
const CounterSchema = z.union([
  z.bigint(),
  z
    .string()
    .regex(/^-?\d{1,100}$/)
    .transform(BigInt),
]);

/** A shorter list than its meaning allows stands for zeros at the end. */
const counters = listOf(CounterSchema, 10).optional();

const recordedPlayerTypes = [PlayerType.Human, PlayerType.Nation, PlayerType.Bot] as const;

/** What one human did in a match. */
export const PlayerStatsRecordSchema = z.object({
  /** Troops sent, received, brought back. */
  attacks: counters,
  betrayals: CounterSchema.optional(),
  /** The tick of the player's death. */
  killedAt: CounterSchema.optional(),
  /** Set at the end, for those still alive. */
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
  /** Humans, nations, bots. */
  conquests: counters,
  /** Sent, arrived, captured, destroyed. */
  boats: z.object({ trade: counters, trans: counters }).optional(),
  /** Launched, landed, intercepted. */
  bombs: z.object({ abomb: counters, hbomb: counters, mirv: counters, mirvw: counters }).optional(),
  /** Earned by work, war, trade ships, captured trade ships, own trains, others' trains. */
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

/** By client id. */
export type AllPlayersStats = Record<string, PlayerStatsRecord>;

/** What a page says they are. It is read up to the first wrong record, since each costs time. */
export function readAllPlayersStats(said: unknown): AllPlayersStats | undefined {
  if (!isRecord(said)) return undefined;
  const records = Object.entries(said);
  if (records.length > MAX_PLAYERS) return undefined;
  const stats: [clientID: string, PlayerStatsRecord][] = [];
  for (const [clientID, record] of records) {
    const { data } = PlayerStatsRecordSchema.safeParse(record);
    if (!data) return undefined;
    stats.push([clientID, data]);
  }
  return Object.fromEntries(stats);
}
