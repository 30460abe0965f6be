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
import { wait } from "../../foundation/wait";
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

/** The start waits this long at most for the session, so that players see their account at once. */
const SESSION_PATIENCE_MS = 2000;

/** Starts the page and shows a home screen that is ready to use. */
export async function bootstrap(): Promise<void> {
  markBootOk();
  installErrorHandlers();
  installDoubleClickGuard();
  try {
    // Load the texts first, so that no text changes after the player has seen it.
    ensureCanonicalLangSelector();
    await connectToServers();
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

/** The caller waits for the answer, since the download of the maps would cover the question. */
async function offerVoice(): Promise<void> {
  try {
    const { runVoiceOnboarding } = await import("../../interaction/voice/runVoiceOnboarding");
    await runVoiceOnboarding();
  } catch (error) {
    console.warn("[bootstrap] voice onboarding ignored", error);
  }
}

/** Stores all maps, so that the phone app can be played offline. */
async function loadMapPack(): Promise<void> {
  try {
    const { AppMapAssetBootstrap } = await import("../offlineMaps/AppMapAssetBootstrap");
    await AppMapAssetBootstrap();
  } catch (error) {
    console.warn("[bootstrap] essential map pack ignored", error);
  }
}

async function connectToServers(): Promise<void> {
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
  const timeout = wait(SESSION_PATIENCE_MS);
  await Promise.race([Promise.all([session, syncDeploymentSlotOnBoot()]), timeout]);
}

/** Hides accounts and menus, which the portal provides itself. Some elements render late. */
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
