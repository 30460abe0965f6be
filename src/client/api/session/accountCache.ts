import type { UserMeResponse } from "../../../protocol/services/account";
import type { MyAchievements } from "../../../protocol/services/profile";

/** The answers about the signed-in player that all screens share. */
export const accountCache = {
  userMe: null as Promise<UserMeResponse | false> | null,
  achievements: null as Promise<MyAchievements | false> | null,
};

export function setUserMeCache(record: UserMeResponse): void {
  accountCache.userMe = Promise.resolve(record);
}

/** Another player may be signed in, or this one has changed. */
export function clearUserMeCache(): void {
  accountCache.userMe = null;
  clearAchievementsCache();
}

export function clearAchievementsCache(): void {
  accountCache.achievements = null;
}
