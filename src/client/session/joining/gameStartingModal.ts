import { findElement } from "../../foundation/page/findElement";

/** The player sees this window from the join until the map is drawn. */
export function showGameStartingModal(): void {
  findElement("game-starting-modal")?.show();
}

export function hideGameStartingModal(): void {
  findElement("game-starting-modal")?.hide();
}

export function isGameStartingModalShown(): boolean {
  return findElement("game-starting-modal")?.isVisible ?? false;
}
