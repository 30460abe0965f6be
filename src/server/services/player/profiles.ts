/*
 * Serves the achievements of the signed-in player, saves which looks they want to show, and builds
 * the public profile of any enabled account. The first two routes take the account from the
 * request, while the profile takes it from the public id in the path and needs no sign-in. The
 * profile joins the career, two ratings and the wardrobe, and the list of owned flares is read
 * once for both the featured looks and the counts.
 */
import { z } from "zod";
import type { PublicPlayerProfile } from "../../../protocol/services/profile";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import { achievementsOf, highestMilestone } from "../../profiles/achievements";
import type { Backend } from "../Backend";
import { signedInAccount } from "../signedInAccount";

const params = z.object({ publicId: z.string().max(100) });
/**
 * Both fields are optional, but each must carry its own prefix, so a flag cannot be saved in the
 * place of a pattern.
 */
const body = z.object({
  featuredPatternFlare: z
    .string()
    .max(100)
    .regex(/^pattern:/)
    .optional(),
  featuredFlagFlare: z
    .string()
    .max(200)
    .regex(/^flag:/)
    .optional(),
});

export function addProfiles(services: Services, backend: Backend): void {
  const { accounts, careers, events, featuredLooks, ratings, wardrobe } = backend;

  services.get("/users/@me/achievements", async ({ raw }) => {
    const { id } = await signedInAccount(raw, backend);
    return achievementsOf(await careers.of(id), await events.badgesOf(id));
  });

  services.put("/users/@me/profile-prefs", { schema: { body } }, async ({ body, raw }) => {
    const { id } = await signedInAccount(raw, backend);
    const { featuredPatternFlare: pattern, featuredFlagFlare: flag } = body;
    // Passes on only the looks that were sent. A request with just a flag hands over an object
    // without a pattern key, and an empty request stores nothing but still succeeds.
    if (pattern || flag) {
      await featuredLooks.choose(id, { ...(pattern && { pattern }), ...(flag && { flag }) });
    }
    return {};
  });

  services.get(
    "/player/:publicId",
    { schema: { params } },
    async (request): Promise<PublicPlayerProfile> => {
      const account = await accounts.findBy("publicId", request.params.publicId);
      // A disabled account looks the same from outside as one that does not exist.
      if (!account || account.isDisabled) {
        throw new HttpError(404, "not_found", "There is no such player.");
      }
      const { id, publicId, displayName, createdAt } = account;
      const { games, progress, soloMedals, wins, winsByTier } = await careers.of(id);
      const standing = await ratings.of("public", id);
      const duels = await ratings.of("1v1", id);
      const flares = await wardrobe.flaresOf(id);
      // Counts by prefix: for "pattern:a", "flag:b" and "flag:c" the profile reports 1 pattern and
      // 2 flags.
      const countOf = (kind: string) => flares.filter((flare) => flare.startsWith(kind)).length;
      // Losses in public lobbies are derived from the career: 10 games with 4 wins give 6 losses.
      // Duels carry their own counts. A player without a rating gets zeros instead of missing
      // fields.
      return {
        publicId,
        displayName: displayName ?? publicId,
        createdAt: new Date(createdAt).toISOString(),
        ...progress,
        leaderboard: {
          publicLobby: { rating: standing?.rating ?? 0, games, wins, losses: games - wins },
          oneVone: { elo: duels?.rating ?? 0, wins: duels?.wins ?? 0, losses: duels?.losses ?? 0 },
        },
        tierBadges: [...winsByTier].map(([tierId, wins]) => ({
          tierId,
          wins,
          highestMilestone: highestMilestone(wins),
        })),
        soloMedals: soloMedals.map(({ map, difficulty, winCount }) => ({
          map,
          difficulty,
          winCount,
        })),
        featuredCosmetics: await featuredLooks.of(id, flares),
        cosmeticCounts: { patterns: countOf("pattern:"), flags: countOf("flag:") },
      };
    },
  );
}
