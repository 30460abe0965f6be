/*
 * Controls the "game-starting-modal" element; if it isn't found, showing and hiding do nothing and
 * it counts as not shown.
 */
import { findElement } from "../../foundation/page/findElement";

export function showGameStartingModal(): void {
  findElement("game-starting-modal")?.show();
}

export function hideGameStartingModal(): void {
  findElement("game-starting-modal")?.hide();
}

export function isGameStartingModalShown(): boolean {
  return findElement("game-starting-modal")?.isVisible ?? false;
}
