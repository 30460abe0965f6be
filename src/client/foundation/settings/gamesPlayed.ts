import { localStore } from "../storage";

const key = "gamesPlayed";

/** How often a match was started on this device. The tutorial does not count. */
export function getGamesPlayed(): number {
  return Number.parseInt(localStore.get(key) ?? "", 10) || 0;
}

export function incrementGamesPlayed(): void {
  localStore.set(key, String(getGamesPlayed() + 1));
}
