import { TUTORIAL_KEY } from "../../../protocol/services/tutorialState";
import { getRuntimeAuthConfig } from "../../foundation/page/runtimeConfig";
import { showPage } from "../../foundation/showPage";
import type { BaseModal } from "../../kit/modal/BaseModal";
import type { JoinLobbyDetail } from "../../session/JoinLobbyDetail";
import { joinHooks } from "../../session/joining/joinHooks";
import { finishTutorialMatch, runTutorialMatch } from "../runTutorialMatch";
import {
  hasAcknowledgedTutorial,
  persistTutorialOutcome,
  reconcileTutorialState,
} from "./tutorialState";

let isRunning = false;

/** Offers the tutorial to new players before their first match with other players. */
export function installTutorialGate(): void {
  const reconcile = async () => {
    if (isTutorialOnboardingEnabled()) await reconcileTutorialState();
  };
  joinHooks.tutorial = {
    shouldBypassTutorialGate,
    ensureTutorialBeforeMultiplayer,
    finishTutorialMatch,
    reconcileTutorialState: reconcile,
  };
  // The new session may belong to another player.
  document.addEventListener("auth-session-ready", () => void reconcile());
}

export function isTutorialOnboardingEnabled(): boolean {
  const config = getRuntimeAuthConfig();
  if (config?.tutorialOnboardingEnabled !== true) return false;
  return (config.tutorialOnboardingVersion || TUTORIAL_KEY) === TUTORIAL_KEY;
}

export function shouldBypassTutorialGate(detail: Partial<JoinLobbyDetail>): boolean {
  return (
    !isTutorialOnboardingEnabled() ||
    detail.tutorialGatePassed === true ||
    detail.isDesyncResync === true ||
    detail.isPinnedRecovery === true ||
    detail.gameRecord !== undefined ||
    detail.source === "tutorial" ||
    detail.source === "singleplayer" ||
    hasAcknowledgedTutorial()
  );
}

/** Returns false at once if an earlier call still waits for the player. */
export async function ensureTutorialBeforeMultiplayer(
  detail: Partial<JoinLobbyDetail> = {},
): Promise<boolean> {
  if (shouldBypassTutorialGate(detail)) return true;
  if (isRunning) return false;
  isRunning = true;
  try {
    await reconcileTutorialState();
    if (hasAcknowledgedTutorial()) return true;
    const prompt = await import("./TutorialGatePrompt").catch(() => null);
    // If the prompt cannot be loaded, the player may join without the tutorial.
    if (!prompt) return true;
    if ((await prompt.showTutorialPrompt()) === "skip") {
      await persistTutorialOutcome("skipped", 0);
      return true;
    }
    const { outcome, step } = await runTutorialMatch({ replay: false });
    if (outcome !== "failed") await persistTutorialOutcome(outcome, step);
    // The page that opens again may call this function itself.
    isRunning = false;
    reopenClosedPage(outcome !== "failed");
    return outcome !== "failed";
  } finally {
    isRunning = false;
  }
}

/** Opens the page again from which the player came, since the tutorial match has closed it. */
function reopenClosedPage(isPassed: boolean): void {
  const page = document.querySelector<Element & Partial<BaseModal>>(".page-content:not(.hidden)");
  if (page?.isModalOpen !== false) return;
  showPage((isPassed && window.currentPageId) || "page-play");
}
