import type { GameView } from "../../session/view/GameView";

/** The seconds on the clock of a match: the time left, or without a time limit the time played. */
export function matchSeconds(game: GameView): number {
  const rules = game.config();
  const { maxTimerValue } = rules.gameConfig();
  const elapsed = Math.floor(Math.max(0, game.ticks() - rules.numSpawnPhaseTurns()) / 10);
  return maxTimerValue === undefined ? elapsed : Math.max(0, maxTimerValue * 60 - elapsed);
}

/** "04:09", or "01:04:09" from an hour on. */
export function secondsToHms(seconds: number): string {
  const parts = [Math.floor(seconds / 60) % 60, seconds % 60];
  if (seconds >= 3600) parts.unshift(Math.floor(seconds / 3600));
  return parts.map((part) => String(part).padStart(2, "0")).join(":");
}
