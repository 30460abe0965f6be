/*
 * Feeds connection reports from the app and from the browser into one function, which either
 * schedules a recovery or marks the client offline.
 */
import { isDeviceOnline } from "../../session/device/appNetworkState";
import { markOffline, scheduleRecovery } from "../../session/recovery/connectivity";

/** Reconnects to the servers whenever the phone gets a network. */
export function installNetworkListeners(): void {
  window.addEventListener("app-network-status-change", ({ detail }) =>
    handleConnection(detail.connected),
  );
  window.addEventListener("online", () => handleConnection(true));
  window.addEventListener("offline", () => handleConnection(false));
  // The listeners report only later changes, so the present state is applied once here.
  handleConnection(isDeviceOnline());
}

function handleConnection(isConnected: boolean): void {
  if (isConnected) scheduleRecovery();
  else markOffline();
}
