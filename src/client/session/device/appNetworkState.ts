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

/** Whether the phone has a network. Null if unknown. */
let appNetworkConnected: boolean | null = null;
let isRuntimeConfigMissing = false;
let initialization: Promise<void> | null = null;

/** Uses the phone's own network status, because web views often report "online" by mistake. */
export async function initAppNetworkState(): Promise<void> {
  if (!isAppMode()) return;
  initialization ??= followNetwork();
  await initialization;
}

async function followNetwork(): Promise<void> {
  try {
    const network = phonePlugin("Network");
    if (!network) throw new Error("the app has none");
    setStatus(await network.getStatus());
    network.addListener("networkStatusChange", setStatus);
  } catch (error) {
    console.warn("[AppNetworkState] Network plugin not available:", error);
    appNetworkConnected = null;
  }
}

function setStatus({ connected }: NetworkStatus): void {
  appNetworkConnected = connected;
  dispatchWindowEvent("app-network-status-change", { connected });
}

/** Whether the phone app reports a network. Always false in a browser. */
export function isPhoneOnline(): boolean {
  return appNetworkConnected === true;
}

export function isDeviceOnline(): boolean {
  return appNetworkConnected ?? !isBrowserOffline();
}

/** Called if the page has started without the configuration of its servers. */
export function markRuntimeConfigMissing(): void {
  isRuntimeConfigMissing = true;
}

export function clearRuntimeConfigMissing(): void {
  isRuntimeConfigMissing = false;
}

/** Returns false if multiplayer is not possible, and shows the player a message. */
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
