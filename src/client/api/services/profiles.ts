/*
 * Loads a player's public profile and the signed-in player's own achievements, both checked
 * against the protocol's schemas. Profiles are requested on each call, while achievements are kept
 * in the account cache.
 */
import {
  type MyAchievements,
  MyAchievementsSchema,
  type PublicPlayerProfile,
  PublicPlayerProfileSchema,
} from "../../../protocol/services/profile";
import { apiFetch } from "../http/apiFetch";
import { accountCache } from "../session/accountCache";
import { accountFetch } from "../session/accountFetch";
import { ask, askOrFalse, logFailure, profileWording } from "./ask";

export async function fetchPublicPlayerProfile(
  publicId: string,
): Promise<PublicPlayerProfile | "not_found" | false> {
  const answer = await ask(PublicPlayerProfileSchema, () =>
    apiFetch(`/player/${encodeURIComponent(publicId)}`),
  );
  if (answer.ok) return answer.record;
  // A missing player is an expected answer, so it returns before the failure is logged.
  if (answer.reason === "status" && answer.response.status === 404) return "not_found";
  logFailure("fetchPublicPlayerProfile", answer, profileWording);
  return false;
}

/** All screens share one response until the account changes. */
export function fetchMyAchievements(): Promise<MyAchievements | false> {
  // The promise is stored before the reply arrives, so screens that ask at the same time share one
  // request.
  accountCache.achievements ??= askOrFalse(
    "fetchMyAchievements",
    MyAchievementsSchema,
    () => accountFetch("/users/@me/achievements"),
    profileWording,
  );
  return accountCache.achievements;
}
