/*
 * Keeps the page's tutorial flags in module state, which lasts until `setTutorialMode` is called
 * again.
 */
import type { LobbyConfig } from "../LobbyConfig";

let tutorialMode = false;
let tutorialReplay = false;

/** `replay` is true if the player has already finished the tutorial before. */
export function setTutorialMode(on: boolean, replay = false): void {
  tutorialMode = on;
  // Switching the mode off also clears the replay flag, whatever `replay` says.
  tutorialReplay = on && replay;
}

export function isTutorialMode(): boolean {
  return tutorialMode;
}

export function isTutorialReplay(): boolean {
  return tutorialReplay;
}

export function isTutorialSession({
  sessionKind,
  gameStartInfo,
}: Pick<LobbyConfig, "sessionKind" | "gameStartInfo">): boolean {
  // Any one of the three signs is enough.
  return sessionKind === "tutorial" || gameStartInfo?.tutorial !== undefined || tutorialMode;
}
