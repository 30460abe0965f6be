import {
  applyRuntimeAuthConfigAtBoot,
  useOfflineServerConfig,
} from "../../api/config/loadServerConfig";
import { syncDeploymentSlotOnBoot } from "../../api/routing/slotReconciliation";
import { recoverSession, restoreStoredAppSession } from "../../api/session/recovery";
import {
  markAnnouncementBootstrapReady,
  startAnnouncementFeedPoller,
} from "../../competitive/announcements/announcementFeed";
import { startEventsNavAttentionPoller } from "../../competitive/events/eventsNavAttention";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { crazyGames } from "../../foundation/platform/crazyGames";
import {
  initAppNetworkState,
  markRuntimeConfigMissing,
} from "../../session/device/appNetworkState";
import { installTutorialGate } from "../../tutorial/gate/tutorialGate";
import { AppController } from "../controller/AppController";
import { loadRestWhenIdle } from "../loadElements";
import { installSidebarToggle } from "../navigation/drawer";
import { installPageRouter } from "../navigation/pageRouter";
import { installNetworkListeners } from "../phone/networkListeners";
import { installErrorHandlers, reportBootFailure } from "./bootErrors";
import { installDoubleClickGuard } from "./doubleClicks";
import { ensureCanonicalLangSelector } from "./ensureCanonicalLangSelector";
import { installCompetition } from "./installCompetition";
import { loadServerConfigWithRetry } from "./loadServerConfigWithRetry";
import { completeStartupShell, markBootOk } from "./startupShell";

/** A player who is signed in sees so at once, but nobody waits longer than this for it. */
const SESSION_PATIENCE_MS = 2000;

/** Takes the page from its markup to a home screen that answers. */
export async function bootstrap(): Promise<void> {
  markBootOk();
  installErrorHandlers();
  installDoubleClickGuard();
  try {
    // First of all, so that no text has to change when it is already seen.
    ensureCanonicalLangSelector();
    await meetServers();
    installSidebarToggle();
    installPageRouter();
    startAnnouncementFeedPoller();
    startEventsNavAttentionPoller();
    installCompetition();
    installTutorialGate();
    completeStartupShell();
    new AppController().initialize();
    if (!isAppMode()) void crazyGames.maybeInit();
    hideCrazyGamesElements();
    loadRestWhenIdle();
    if (isAppMode()) {
      await offerVoice();
      void loadMapPack();
    }
    markAnnouncementBootstrapReady();
  } catch (error) {
    console.error("Bootstrap failed:", error);
    reportBootFailure("bootstrap_failed", error);
  }
}

/** Nothing else may cover the question, nor slow the phone down while it is read. */
async function offerVoice(): Promise<void> {
  try {
    const { runVoiceOnboarding } = await import("../../interaction/voice/runVoiceOnboarding");
    await runVoiceOnboarding();
  } catch (error) {
    console.warn("[bootstrap] voice onboarding ignored", error);
  }
}

/** The phone app can be played offline. */
async function loadMapPack(): Promise<void> {
  try {
    const { AppMapAssetBootstrap } = await import("../offlineMaps/AppMapAssetBootstrap");
    await AppMapAssetBootstrap();
  } catch (error) {
    console.warn("[bootstrap] essential map pack ignored", error);
  }
}

async function meetServers(): Promise<void> {
  if (!applyRuntimeAuthConfigAtBoot()) {
    markRuntimeConfigMissing();
    useOfflineServerConfig();
  }
  await initAppNetworkState();
  await loadServerConfigWithRetry();
  if (isAppMode()) {
    document.documentElement.classList.add("app-mode");
    installNetworkListeners();
  }
  const session = isAppMode() ? restoreStoredAppSession() : recoverSession();
  const patience = new Promise((resolve) => setTimeout(resolve, SESSION_PATIENCE_MS));
  await Promise.race([Promise.all([session, syncDeploymentSlotOnBoot()]), patience]);
}

/** The portal has its own accounts and its own menu. Some of ours may still have to render. */
function hideCrazyGamesElements(): void {
  if (!crazyGames.isOnCrazyGames()) return;
  const hide = () => {
    for (const element of document.querySelectorAll<HTMLElement>(".no-crazygames")) {
      element.style.display = "none";
    }
  };
  hide();
  for (const delay of [100, 500]) setTimeout(hide, delay);
}
