import { localStore } from "../storage";

const key = "gamesPlayed";

/** The number of matches that were started on this device, not counting tutorials. */
export function getGamesPlayed(): number {
  return Number.parseInt(localStore.get(key) ?? "", 10) || 0;
}

export function incrementGamesPlayed(): void {
  localStore.set(key, String(getGamesPlayed() + 1));
}
