import { isDeviceOnline } from "../../session/device/appNetworkState";
import { markOffline, scheduleRecovery } from "../../session/recovery/connectivity";

/** Catches up with the servers whenever the phone has found a network. */
export function installNetworkListeners(): void {
  window.addEventListener("app-network-status-change", ({ detail }) => follow(detail.connected));
  window.addEventListener("online", () => follow(true));
  window.addEventListener("offline", () => follow(false));
  follow(isDeviceOnline());
}

function follow(isConnected: boolean): void {
  if (isConnected) scheduleRecovery();
  else markOffline();
}
