import type {
  ServerErrorMessage,
  ServerUpdateRequiredMessage,
} from "../../../protocol/connection/serverMessages";
import { emitReconnectTelemetry } from "../../api/telemetry/reconnectTelemetry";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { translate, translateOrKeep } from "../../foundation/text/translate";
import type { Transport } from "../connection/Transport";
import { leaveLobby } from "../joining/leaveLobby";
import { notifyConnectionFatal } from "../overlay/connectionOverlay";
import type { ErrorContext, ErrorReport, MatchPage } from "./MatchPage";

declare global {
  interface WindowEventMap {
    /** The player can't take over the requested nation, but may request another one. */
    "nation-takeover-refused": Event;
  }
}

const takeoverErrorPrefix = "reincarnate.";
const kickReasonPrefix = "kick_reason.";

export function showServerError(
  { error, message = "" }: ServerErrorMessage,
  page: MatchPage,
  errorContext: ErrorContext,
): void {
  if (error.startsWith(takeoverErrorPrefix)) {
    const detail = translateOrKeep(message);
    const isForPlayers = detail !== "" && !detail.startsWith("http_");
    const text = translateOrKeep(error);
    showMessage(isForPlayers ? `${text}: ${detail}` : text, "red", 6000);
    dispatchWindowEvent("nation-takeover-refused");
    return;
  }
  // A kicked player leaves the lobby after reading the reason.
  const onClose = error.startsWith(kickReasonPrefix)
    ? () => leaveLobby(errorContext.gameID)
    : undefined;
  showConnectionError({ error, message, ...errorContext, onClose }, page);
}

/** Called if this build is too old for the server, so that reconnecting would be useless. */
export function requireUpdate(
  { reason, message }: ServerUpdateRequiredMessage,
  transport: Transport,
  page: MatchPage,
  errorContext: ErrorContext,
  onClose?: () => void,
): void {
  transport.stopReconnect();
  notifyConnectionFatal();
  emitReconnectTelemetry("update_required", { gameID: errorContext.gameID, reason });
  showConnectionError(
    {
      error: reason,
      message: message ?? translate("error_modal.update_required"),
      // A reload gets the new build in a browser, but the phone app has to be updated.
      offersReload: !isAppMode(),
      onClose,
      ...errorContext,
    },
    page,
  );
}

function showConnectionError(report: Omit<ErrorReport, "heading">, page: MatchPage): void {
  page.showErrorModal({ ...report, heading: "error_modal.connection_error", isClosable: true });
}
