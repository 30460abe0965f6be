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
  /** The server has told its configuration again. */
  configOk: boolean;
  /** There is a session to play with. */
  sessionOk: boolean;
  guestTokenRenewed: boolean;
}

export interface NetworkRecoveredDetail {
  configOk: true;
  sessionOk: true;
  /** False during a match, whose player has no eye for lobbies. */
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
 * Brings back what the page knows of the world outside, and tells every screen what came back.
 * Ask `requestRecovery` for it, so that one run serves all who ask.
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
    // Whoever is signed in stays so while the account cannot be asked.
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
