import { reloadServerConfig } from "../../api/config/loadServerConfig";
import { resetCosmeticsCache } from "../../api/cosmetics/catalogCache";
import { getUserMeCached } from "../../api/services/userMe";
import { clearUserMeCache } from "../../api/session/accountCache";
import { ensurePlaySession } from "../../api/session/recovery";
import { isAuthenticated } from "../../api/session/session";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { showMessage } from "../../foundation/page/showMessage";
import { translate } from "../../foundation/text/translate";
import { clearRuntimeConfigMissing } from "../device/appNetworkState";
import { getActiveGameSession } from "../overlay/activeGameSession";

export interface RecoveryResult {
  /** Whether the server's configuration was loaded again. */
  configOk: boolean;
  /** Whether the player has a valid session. */
  sessionOk: boolean;
  guestTokenRenewed: boolean;
}

export interface NetworkRecoveredDetail {
  configOk: true;
  sessionOk: true;
  /** False during a multiplayer match, where no lobbies are shown. */
  restoreLobbies: boolean;
}

interface FailedRecovery {
  configOk: boolean;
  sessionOk: boolean;
}

declare global {
  interface DocumentEventMap {
    "config-recovered": Event;
    "session-recovered": Event;
    "network-recovered": CustomEvent<NetworkRecoveredDetail>;
    "home-multiplayer-ready": CustomEvent<NetworkRecoveredDetail>;
    "network-recovery-partial": CustomEvent<FailedRecovery>;
    "network-recovery-failed": CustomEvent<FailedRecovery & { reason: "config_and_session" }>;
  }
}

/**
 * Loads the configuration and the session again after a network failure, and notifies all screens.
 * Call `requestRecovery` instead, so that there is only one run at a time.
 */
export async function recoverConnectivity(): Promise<RecoveryResult> {
  const configOk = await reloadServerConfig();
  if (configOk) {
    clearRuntimeConfigMissing();
    dispatchDocumentEvent("config-recovered");
  }
  clearUserMeCache();
  resetCosmeticsCache();
  const session = await recoverPlayer();
  announce(configOk, session.sessionOk);
  return { configOk, ...session };
}

async function recoverPlayer(): Promise<Omit<RecoveryResult, "configOk">> {
  const result = { sessionOk: false, guestTokenRenewed: false };
  try {
    const { ok, guestTokenRenewed } = await ensurePlaySession();
    result.sessionOk = ok;
    result.guestTokenRenewed = guestTokenRenewed;
    const userMe = await getUserMeCached();
    // If the account can't be loaded at the moment, the player stays signed in.
    if (userMe || !(await isAuthenticated())) dispatchDocumentEvent("userMeResponse", userMe);
    dispatchDocumentEvent("wallet-refresh-requested");
    if (ok) dispatchDocumentEvent("session-recovered");
  } catch (error) {
    console.warn("[ConnectivityHub] session recovery failed:", error);
  }
  return result;
}

function announce(configOk: boolean, sessionOk: boolean): void {
  if (configOk && sessionOk) {
    showMessage(translate("connection_overlay.config_recovered"), "green", 3500);
    const restoreLobbies = getActiveGameSession()?.isMultiplayer() !== true;
    const detail: NetworkRecoveredDetail = { configOk, sessionOk, restoreLobbies };
    dispatchDocumentEvent("network-recovered", detail);
    dispatchDocumentEvent("home-multiplayer-ready", detail);
  } else if (configOk || sessionOk) {
    dispatchDocumentEvent("network-recovery-partial", { configOk, sessionOk });
  } else {
    const reason = "config_and_session";
    dispatchDocumentEvent("network-recovery-failed", { reason, configOk, sessionOk });
  }
}
