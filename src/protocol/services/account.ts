/*
 * Checks account replies with zod: the signed-in user with their player data, and the payment
 * state of a match. The exported types are inferred from the schemas, so changing a schema changes
 * the type that callers compile against. The Discord and wallet schemas are nested in the user
 * reply, so a bad value inside either one makes the whole reply fail to parse.
 */
import { z } from "zod";

/**
 * `avatar` and `global_name` may be missing or null, and both cases read as null, so callers need
 * no check for undefined. `{ id: "1", username: "a", discriminator: "0" }` parses with both set to
 * null.
 */
export const DiscordUserSchema = z.object({
  id: z.string(),
  avatar: z.string().nullable().default(null),
  username: z.string(),
  global_name: z.string().nullable().default(null),
  discriminator: z.string(),
});
export type DiscordUser = z.infer<typeof DiscordUserSchema>;

/**
 * Optional fields here may be missing but not null: `lastDailyClaimOn: null` fails the parse. That
 * field is any string, with no check of a date format, and `balance` may be negative or a fraction
 * as far as this schema is concerned.
 */
export const WalletInfoSchema = z.object({
  balance: z.number(),
  kind: z.string(),
  dailyClaimAvailable: z.boolean(),
  lastDailyClaimOn: z.string().optional(),
  starterAlreadyApplied: z.boolean(),
  /** Whether a guest has paid for a match that may still return coins. */
  hasStake: z.boolean().optional(),
});
export type WalletInfo = z.infer<typeof WalletInfoSchema>;

/** The signed-in user. */
export const UserMeResponseSchema = z.object({
  user: z.object({
    discord: DiscordUserSchema.optional(),
    phone: z.string().optional(),
    email: z.string().optional(),
  }),
  player: z.object({
    publicId: z.string(),
    displayName: z.string().optional(),
    roles: z.array(z.string()).optional(),
    /** The cosmetics that the player owns. */
    flares: z.array(z.string()).optional(),
    achievements: z.array(z.record(z.string(), z.unknown())).optional(),
    leaderboard: z
      .object({
        oneVone: z.object({ elo: z.number().optional() }).optional(),
        publicLobby: z
          .object({
            rating: z.number(),
            games: z.number(),
            wins: z.number(),
            losses: z.number(),
          })
          .optional(),
      })
      .optional(),
    wallet: WalletInfoSchema.optional(),
    progress: z.object({ xp: z.number(), level: z.number(), xpToNextLevel: z.number() }).optional(),
  }),
});
export type UserMeResponse = z.infer<typeof UserMeResponseSchema>;

/** The state of the payments for a match: its entry fees and prizes. */
export const MatchCompletionStatusSchema = z.object({
  matchId: z.string(),
  status: z.enum(["pending", "processing", "completed", "failed", "refunded"]),
  outcome: z.enum(["settled", "refunded_void"]).optional(),
  closeReason: z.string().optional(),
  lastError: z.string().optional(),
  spawnRefundsAppliedAt: z.string().optional(),
});
export type MatchCompletionStatus = z.infer<typeof MatchCompletionStatusSchema>;
