import { configState } from "../../api/config/configState";
import { isOfflineServerConfig } from "../../api/config/loadServerConfig";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { type NetworkStatus, phonePlugin } from "../../foundation/page/phoneBridge";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { isBrowserOffline } from "../../foundation/platform/isBrowserOffline";
import { translate } from "../../foundation/text/translate";

declare global {
  interface WindowEventMap {
    "app-network-status-change": CustomEvent<NetworkStatus>;
  }
}

/** Whether the phone has a network. Null as long as nobody knows. */
let appNetworkConnected: boolean | null = null;
let isRuntimeConfigMissing = false;
let initialization: Promise<void> | null = null;

/** Follows the network of the phone: a web view often takes itself to be online. */
export async function initAppNetworkState(): Promise<void> {
  if (!isAppMode()) return;
  initialization ??= followNetwork();
  await initialization;
}

async function followNetwork(): Promise<void> {
  try {
    const network = phonePlugin("Network");
    if (!network) throw new Error("the app has none");
    takeStatus(await network.getStatus());
    network.addListener("networkStatusChange", takeStatus);
  } catch (error) {
    console.warn("[AppNetworkState] Network plugin not available:", error);
    appNetworkConnected = null;
  }
}

function takeStatus({ connected }: NetworkStatus): void {
  appNetworkConnected = connected;
  dispatchWindowEvent("app-network-status-change", { connected });
}

/** Whether the phone itself says that it has a network. A browser never does. */
export function isPhoneOnline(): boolean {
  return appNetworkConnected === true;
}

export function isDeviceOnline(): boolean {
  return appNetworkConnected ?? !isBrowserOffline();
}

/** The page started without knowing its servers. */
export function markRuntimeConfigMissing(): void {
  isRuntimeConfigMissing = true;
}

export function clearRuntimeConfigMissing(): void {
  isRuntimeConfigMissing = false;
}

/** Tells a player without a network why nobody can be met now. */
export function ensureOnlineForMultiplayer(): boolean {
  if (!isMultiplayerBlocked()) return true;
  showMessage(translate("connection_overlay.offline_multiplayer_blocked"), "red", 5000);
  return false;
}

function isMultiplayerBlocked(): boolean {
  if (!isAppMode()) return isBrowserOffline();
  if (appNetworkConnected === false) return true;
  const hasNoServers =
    isOfflineServerConfig() && !configState.serverEnvApplied && isRuntimeConfigMissing;
  return hasNoServers || (appNetworkConnected === null && isBrowserOffline());
}
