/*
 * Checks a player's public profile and the list of the player's own achievements. Both replies
 * carry level and experience as required numbers and share one strict format for times, so a
 * malformed time rejects the whole reply.
 */
import { z } from "zod";
import { Difficulty } from "../vocabulary";

/**
 * With `offset: true`, times may end in "Z" or in an offset such as "+02:00". Without the option,
 * only the "Z" form would pass.
 */
const DateTimeSchema = z.iso.datetime({ offset: true });

/**
 * `featuredCosmetics` itself is required, but may be an empty object when neither a pattern nor a
 * flag is featured. A medal's `difficulty` must be one of the values of `Difficulty`.
 */
export const PublicPlayerProfileSchema = z.object({
  publicId: z.string(),
  displayName: z.string(),
  createdAt: DateTimeSchema,
  level: z.number(),
  xp: z.number(),
  xpToNextLevel: z.number(),
  leaderboard: z.object({
    publicLobby: z.object({
      rating: z.number(),
      wins: z.number(),
      losses: z.number(),
      games: z.number(),
    }),
    oneVone: z.object({ elo: z.number(), wins: z.number(), losses: z.number() }),
  }),
  tierBadges: z.array(
    z.object({ tierId: z.string(), wins: z.number(), highestMilestone: z.number() }),
  ),
  soloMedals: z.array(
    z.object({ map: z.string(), difficulty: z.enum(Difficulty), winCount: z.number() }),
  ),
  featuredCosmetics: z.object({
    pattern: z.object({ name: z.string(), previewUrl: z.string().optional() }).optional(),
    flag: z.object({ code: z.string(), name: z.string() }).optional(),
  }),
  cosmeticCounts: z.object({ patterns: z.number(), flags: z.number() }),
});
export type PublicPlayerProfile = z.infer<typeof PublicPlayerProfileSchema>;

/**
 * `unlocked` and `unlockedAt` are not tied together, so an unlocked achievement may lack its time.
 * `progressRatio` has no range check, so clamp it where a value from 0 to 1 is needed.
 */
export const AchievementInfoSchema = z.object({
  id: z.string(),
  category: z.string(),
  titleKey: z.string(),
  descKey: z.string(),
  icon: z.string(),
  unlocked: z.boolean(),
  unlockedAt: DateTimeSchema.optional(),
  currentValue: z.number(),
  nextThreshold: z.number().optional(),
  progressRatio: z.number(),
  isPublic: z.boolean(),
  tierParams: z.record(z.string(), z.unknown()).optional(),
});
export type AchievementInfo = z.infer<typeof AchievementInfoSchema>;

export const MyAchievementsSchema = z.object({
  level: z.number(),
  xp: z.number(),
  xpToNextLevel: z.number(),
  achievements: z.array(AchievementInfoSchema),
  summary: z.object({ unlocked: z.number(), total: z.number() }),
});
export type MyAchievements = z.infer<typeof MyAchievementsSchema>;
