/** What the guided match is made of. */

/** In the order in which the learner takes them. */
export const TUTORIAL_STEPS = [
  "spawn",
  "pan_zoom",
  "hud_ratio",
  "attack",
  "build_city",
  "port_boat",
  "readiness",
] as const;
export type TutorialStep = (typeof TUTORIAL_STEPS)[number];

export const TUTORIAL_GAME_ID = "tutCore1";
export const TUTORIAL_PLAYER_CLIENT_ID = "tutPlay1";
/** The computer plays the opponent. */
export const TUTORIAL_OPPONENT_CLIENT_ID = "tutOppn1";
/** Always the same, so that every learner meets the same match. In milliseconds since 1970. */
export const TUTORIAL_LOBBY_CREATED_AT = 1_700_000_000_000;
export const TUTORIAL_STARTING_GOLD = 500_000;

/** Whoever does nothing for this long is given a hint. */
export const TUTORIAL_HINT_DELAY_MS = 12_000;

/** -1 for what is no step. */
export function tutorialStepIndex(step: string): number {
  const steps: readonly string[] = TUTORIAL_STEPS;
  return steps.indexOf(step);
}
