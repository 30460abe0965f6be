import { isAtHome } from "../../foundation/page/playerStatus";

const waitingPages: readonly (string | undefined)[] = [
  "page-host-lobby",
  "page-join-lobby",
  "page-matchmaking",
  "page-duel-challenge-start",
];

/**
 * Whether the player has joined a match, or waits for other players. News must not open then: the
 * second of two presses on Back would give up the player's place.
 */
export function isBusyWithMatch(): boolean {
  return !isAtHome() || waitingPages.includes(window.currentPageId);
}
