import { GameMapType } from "../../protocol/maps";
import { dispatchDocumentEvent } from "../foundation/page/pageEvents";
import { isTutorialReplay, setTutorialMode } from "../session/match/tutorialMode";
import { cachedMapLoader } from "../session/stores/cachedMapLoader";
import { prefetchMap } from "../session/stores/prefetchMap";
import { type TutorialStep, tutorialStepIndex } from "./tutorialMatch";
import { buildTutorialGameStartInfo } from "./tutorialStartInfo";

export interface TutorialMatchResult {
  outcome: "completed" | "skipped" | "failed";
  /** The index of the step that the learner has reached. */
  step: number;
}

let completeMatch: ((result: TutorialMatchResult) => void) | null = null;

/** False when a match could not have its map. */
export async function prefetchTutorialMap(): Promise<boolean> {
  try {
    await prefetchMap(GameMapType.Britannia);
  } catch (error) {
    console.warn("[tutorial] map prefetch failed", error);
    return false;
  }
  try {
    // A compact match finds its ways over water on this one, which the prefetch leaves out.
    await cachedMapLoader.getMapData(GameMapType.Britannia).map16xBin();
  } catch (error) {
    console.warn("[tutorial] coarse map not stored", error);
  }
  return true;
}

/** From the first turn until the learner is through, or has left. */
export async function runTutorialMatch({
  replay = false,
}: {
  replay?: boolean;
} = {}): Promise<TutorialMatchResult> {
  if (!(await prefetchTutorialMap())) return { outcome: "failed", step: 0 };
  const result = new Promise<TutorialMatchResult>((resolve) => {
    completeMatch = resolve;
  });
  startMatch(replay);
  const { outcome, step } = await result;
  setTutorialMode(false);
  stopMatch();
  return { outcome, step };
}

/** Has no effect when no match is waited for. */
export function finishTutorialMatch(
  outcome: TutorialMatchResult["outcome"],
  step: number | TutorialStep = 0,
): void {
  const complete = completeMatch;
  completeMatch = null;
  complete?.({ outcome, step: typeof step === "number" ? step : tutorialStepIndex(step) });
}

/** Whoever waits for the match waits for the new one. */
export function restartTutorialMatch(): void {
  const isReplay = isTutorialReplay();
  stopMatch();
  startMatch(isReplay);
}

function startMatch(isReplay: boolean): void {
  setTutorialMode(true, isReplay);
  const gameStartInfo = buildTutorialGameStartInfo();
  dispatchDocumentEvent("join-lobby", {
    gameID: gameStartInfo.gameID,
    gameStartInfo,
    source: "tutorial",
  });
}

function stopMatch(): void {
  window.dispatchEvent(new Event("tutorial-stop-game"));
}
