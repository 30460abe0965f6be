import { GameMapType } from "../../protocol/maps";
import { dispatchDocumentEvent } from "../foundation/page/pageEvents";
import { isAtHome } from "../foundation/page/playerStatus";
import { showMessage } from "../foundation/page/showMessage";
import { translate } from "../foundation/text/translate";
import {
  hideGameStartingModal,
  isGameStartingModalShown,
  showGameStartingModal,
} from "../session/joining/gameStartingModal";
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

/** Returns false if the map could not be loaded. */
export async function prefetchTutorialMap(): Promise<boolean> {
  try {
    await prefetchMap(GameMapType.Britannia);
  } catch (error) {
    console.warn("[tutorial] map prefetch failed", error);
    return false;
  }
  try {
    // Compact matches use this file for paths over water. `prefetchMap` does not load it.
    await cachedMapLoader.getMapData(GameMapType.Britannia).map16xBin();
  } catch (error) {
    console.warn("[tutorial] coarse map not stored", error);
  }
  return true;
}

/** Starts a tutorial match, and resolves when the learner has finished or left it. */
export async function runTutorialMatch({
  replay = false,
}: {
  replay?: boolean;
} = {}): Promise<TutorialMatchResult> {
  const failure = { outcome: "failed", step: 0 } as const;
  if (!isAtHome()) {
    // The player waits for the opponent of a duel, and would lose the stake.
    showMessage(translate("duel_challenge.joining_game"), "green");
    return failure;
  }
  showGameStartingModal();
  const isMapLoaded = await prefetchTutorialMap();
  // Meanwhile, the player may have gone back, or a duel may have begun.
  if (!isGameStartingModalShown() || !isAtHome()) return failure;
  if (!isMapLoaded) {
    hideGameStartingModal();
    showMessage(translate("error_modal.connection_error"), "yellow", 5000);
    return failure;
  }
  const result = new Promise<TutorialMatchResult>((resolve) => {
    completeMatch = resolve;
  });
  startMatch(replay);
  const { outcome, step } = await result;
  setTutorialMode(false);
  stopMatch();
  return { outcome, step };
}

/** Does nothing if no tutorial match runs. */
export function finishTutorialMatch(
  outcome: TutorialMatchResult["outcome"],
  step: number | TutorialStep = 0,
): void {
  const complete = completeMatch;
  completeMatch = null;
  complete?.({ outcome, step: typeof step === "number" ? step : tutorialStepIndex(step) });
}

/** Callers that wait for the old match then wait for the new one. */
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
