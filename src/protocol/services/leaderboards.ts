/*
 * Checks pages of two leaderboards whose rows have the same shape but arrive under different keys,
 * "1v1" and `publicLobby`. A change to the row schema therefore affects both.
 */
import { z } from "zod";
import { DiscordUserSchema } from "./account";

/**
 * `peakElo` must be present, though it may be null; `user` and `clanTag` may also be missing.
 */
export const RankedLeaderboardRowSchema = z.object({
  rank: z.number(),
  elo: z.number(),
  peakElo: z.number().nullable(),
  wins: z.number(),
  losses: z.number(),
  total: z.number(),
  public_id: z.string(),
  user: DiscordUserSchema.nullish(),
  username: z.string(),
  clanTag: z.string().nullish(),
});
export type RankedLeaderboardRow = z.infer<typeof RankedLeaderboardRowSchema>;

export const RankedLeaderboardPageSchema = z.object({
  "1v1": z.array(RankedLeaderboardRowSchema),
});
export type RankedLeaderboardPage = z.infer<typeof RankedLeaderboardPageSchema>;

export const PublicLobbyLeaderboardPageSchema = z.object({
  publicLobby: z.array(RankedLeaderboardRowSchema),
});
export type PublicLobbyLeaderboardPage = z.infer<typeof PublicLobbyLeaderboardPageSchema>;
