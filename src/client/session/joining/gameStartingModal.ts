import { findElement } from "../../foundation/page/findElement";

/** The card that the player sees from the join to the first picture of the map. */
export function showGameStartingModal(): void {
  findElement("game-starting-modal")?.show();
}

export function hideGameStartingModal(): void {
  findElement("game-starting-modal")?.hide();
}

export function isGameStartingModalShown(): boolean {
  return findElement("game-starting-modal")?.isVisible ?? false;
}
