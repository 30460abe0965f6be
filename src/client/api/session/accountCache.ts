import type { UserMeResponse } from "../../../protocol/services/account";
import type { MyAchievements } from "../../../protocol/services/profile";

/** Responses about the signed-in player, which all screens share. */
export const accountCache = {
  userMe: null as Promise<UserMeResponse | false> | null,
  achievements: null as Promise<MyAchievements | false> | null,
};

export function setUserMeCache(record: UserMeResponse): void {
  accountCache.userMe = Promise.resolve(record);
}

/** Called when the player has signed in or out, or the account has changed. */
export function clearUserMeCache(): void {
  accountCache.userMe = null;
  clearAchievementsCache();
}

export function clearAchievementsCache(): void {
  accountCache.achievements = null;
}
