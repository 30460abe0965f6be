import type { PublicLobbyInfo } from "../../../protocol/connection/lobby";
import { clampHouseBonusCoins, publicLobbyTiers } from "../../../protocol/lobby/tiers";
import { getRuntimeAuthConfig } from "../../foundation/page/runtimeConfig";

/** The home screen's rail: three cards for other ways to play, then one for each tier. */
export const HOME_RAIL_CARD_COUNT = 3 + publicLobbyTiers.length;

/** How long players can still join a lobby after its planned start. */
const PUBLIC_LOBBY_START_GRACE_MS = 15_000;

/** The first lobby of a tier that players can still join. */
export function findTierLobby(
  lobbies: readonly PublicLobbyInfo[],
  serverTime: number,
): PublicLobbyInfo | undefined {
  return lobbies.find(
    ({ startsAt = 0 }) => startsAt <= 0 || serverTime - startsAt <= PUBLIC_LOBBY_START_GRACE_MS,
  );
}

/** How many coins the site will add to the prize pool of the next lobby in this tier. */
export function getPublic10HouseBonusCoins(): number {
  return clampHouseBonusCoins(getRuntimeAuthConfig()?.public10HouseBonusCoins);
}

export function getPublic100HouseBonusCoins(): number {
  return clampHouseBonusCoins(getRuntimeAuthConfig()?.public100HouseBonusCoins);
}
