import { ensureOnlineForMultiplayer, isPhoneOnline } from "../device/appNetworkState";
import { requestRecovery } from "./connectivity";

/** The phone may have found its network again without the game having noticed. */
export async function ensureOnlineAfterRecovery(): Promise<boolean> {
  if (ensureOnlineForMultiplayer()) return true;
  if (!isPhoneOnline()) return false;
  await requestRecovery();
  return ensureOnlineForMultiplayer();
}
