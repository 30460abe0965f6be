/*
 * Loads the server configuration while the page starts, and falls back to an offline one after the
 * last failed attempt. `tryToLoad` turns errors into `false`, so a failed request doesn't stop the
 * start.
 */
import {
  loadServerConfig,
  useAppOfflineServerConfig,
  useOfflineServerConfig,
} from "../../api/config/loadServerConfig";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { wait } from "../../foundation/wait";
import { isDeviceOnline, markRuntimeConfigMissing } from "../../session/device/appNetworkState";
import { setStartupStatusText } from "./startupShell";

const SERVER_CONFIG_ATTEMPTS = 3;
const SERVER_CONFIG_RETRY_DELAY_MS = 1500;

/** Without an answer from the server, sets an offline configuration to play alone with. */
export async function loadServerConfigWithRetry(): Promise<void> {
  // A phone app that knows it is offline skips the attempts and their waits. In a browser, the
  // request is tried in any case.
  if ((isAppMode() && !isDeviceOnline()) || !(await tryToLoad())) {
    markRuntimeConfigMissing();
    if (isAppMode()) useAppOfflineServerConfig();
    else useOfflineServerConfig();
  }
}

async function tryToLoad(): Promise<boolean> {
  for (let attempt = 1; attempt <= SERVER_CONFIG_ATTEMPTS; attempt++) {
    // Waits only between attempts: three failures cost two waits, 3 seconds in all, besides the
    // requests themselves.
    if (attempt > 1) {
      await wait(SERVER_CONFIG_RETRY_DELAY_MS);
      setStartupStatusText(`در حال اتصال… (${attempt}/${SERVER_CONFIG_ATTEMPTS})`);
    }
    try {
      await loadServerConfig();
      return true;
    } catch (error) {
      console.warn(`Config fetch failed (attempt ${attempt}/${SERVER_CONFIG_ATTEMPTS}):`, error);
    }
  }
  return false;
}
