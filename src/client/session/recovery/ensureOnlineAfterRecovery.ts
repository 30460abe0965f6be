import { ensureOnlineForMultiplayer, isPhoneOnline } from "../device/appNetworkState";
import { requestRecovery } from "./connectivity";

/** If the phone has a network again, recovers the connection before it blocks multiplayer. */
export async function ensureOnlineAfterRecovery(): Promise<boolean> {
  if (ensureOnlineForMultiplayer()) return true;
  if (!isPhoneOnline()) return false;
  await requestRecovery();
  return ensureOnlineForMultiplayer();
}
