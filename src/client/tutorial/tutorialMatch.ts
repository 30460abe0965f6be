/** The constants of the tutorial match. */

/** The steps are in the order in which the learner completes them. */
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
/** The opponent, whom the computer plays. */
export const TUTORIAL_OPPONENT_CLIENT_ID = "tutOppn1";
/** A fixed time, so that every learner gets the same match. In milliseconds since the epoch. */
export const TUTORIAL_LOBBY_CREATED_AT = 1_700_000_000_000;
export const TUTORIAL_STARTING_GOLD = 500_000;

/** After this time without an action, the learner gets a hint. */
export const TUTORIAL_HINT_DELAY_MS = 12_000;

/** -1 for an unknown step. */
export function tutorialStepIndex(step: string): number {
  const steps: readonly string[] = TUTORIAL_STEPS;
  return steps.indexOf(step);
}
