/*
 * Finds out who the player is and keeps the screens in step with the answer. `loadPlayer` takes
 * the signed-in account or gets a guest session, then announces the result as an event.
 * `onPlayerChange` applies such a result to the duel connection and the account button, and notes
 * whether a guest is shown. `retryAccount` uses this note to decide whether to load the account
 * again.
 */
import type { UserMeResponse } from "../../../protocol/services/account";
import { applyDisplayNameFromUserMe } from "../../account/name/guestName";
import { clearOfflineServerConfig } from "../../api/config/loadServerConfig";
import { getUserMeCached, hasLinkedAccount, reloadUserMe } from "../../api/services/userMe";
import { hasVerifiedJwt, isAccountUnreachable } from "../../api/session/authState";
import { getGameJoinToken } from "../../api/session/gameTokens";
import { refreshAuth } from "../../api/session/refresh";
import { isAuthenticated, isLoggedIn } from "../../api/session/session";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { phonePlugin } from "../../foundation/page/phoneBridge";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { clearRuntimeConfigMissing } from "../../session/device/appNetworkState";
import { joinHooks } from "../../session/joining/joinHooks";
import { scheduleRecovery } from "../../session/recovery/connectivity";
import { updateNavAccountButton } from "./navAccountButton";
import { requestWalletRefresh } from "./pageParts";

/** Loads the account of the player, or a guest session, and announces it to all screens. */
export async function loadPlayer(): Promise<void> {
  if (await isLoggedIn()) {
    announcePlayer(await getUserMeCached());
    return;
  }
  // A failure here does not reach the caller: a recovery is scheduled, and the announcement below
  // still happens.
  try {
    await getGameJoinToken();
    await clearOfflineFlagsWhenOnline();
    requestWalletRefresh();
  } catch (error) {
    console.warn("No guest session yet:", error);
    scheduleRecovery();
  }
  // The player may have signed in while the page waited for the guest session.
  announcePlayer(hasVerifiedJwt() && (await getUserMeCached()));
}

async function clearOfflineFlagsWhenOnline(): Promise<void> {
  if (!isAppMode()) return;
  const status = await phonePlugin("Network")
    ?.getStatus()
    .catch(() => null);
  // A missing plugin and a failed query both count as not connected, so the offline flags stay.
  if (!status?.connected) return;
  clearOfflineServerConfig();
  clearRuntimeConfigMissing();
}

function announcePlayer(userMe: UserMeResponse | false): void {
  dispatchDocumentEvent("userMeResponse", userMe);
  if (!userMe) return;
  applyDisplayNameFromUserMe(userMe);
  const { publicId } = userMe.player;
  if (!publicId) return;
  console.log(
    `Your player ID is ${publicId}\nSharing this ID will allow others to view your game history and stats.`,
  );
}

/**
 * True from the start, so a retry before the first `onPlayerChange` may still load the account.
 */
let isShownAsGuest = true;

/** Runs at the start, and after each sign-in or sign-out. */
export async function onPlayerChange(userMe: UserMeResponse | false): Promise<void> {
  // Set before the wait below, so that a retry in the meantime sees the new state.
  isShownAsGuest = !userMe;
  if (hasLinkedAccount(userMe)) joinHooks.duels.connectDuelEvents();
  else joinHooks.duels.disconnectDuelEvents();
  updateNavAccountButton(userMe, !userMe && (await isAuthenticated()));
}

/** Asks for the account again if its service could not be reached before. */
export async function retryAccount(): Promise<void> {
  // Read before `refreshAuth`, which may change the answer. Read afterwards, a successful refresh
  // could hide the reason to reload the account.
  const wasOutOfReach = isAccountUnreachable();
  if (wasOutOfReach) await refreshAuth();
  if (hasVerifiedJwt() && (wasOutOfReach || isShownAsGuest)) await reloadUserMe();
}
