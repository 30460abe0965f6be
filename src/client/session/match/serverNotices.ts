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
import type { Addressee, ErrorReport, MatchPage } from "./MatchPage";

declare global {
  interface WindowEventMap {
    /** The player has not got the nation, and may ask for another one. */
    "nation-takeover-refused": Event;
  }
}

const refusedTakeover = "reincarnate.";
const dismissal = "kick_reason.";

export function showServerError(
  { error, message = "" }: ServerErrorMessage,
  page: MatchPage,
  addressee: Addressee,
): void {
  if (error.startsWith(refusedTakeover)) {
    const detail = translateOrKeep(message);
    const isForPlayers = detail !== "" && !detail.startsWith("http_");
    const text = translateOrKeep(error);
    showMessage(isForPlayers ? `${text}: ${detail}` : text, "red", 6000);
    dispatchWindowEvent("nation-takeover-refused");
    return;
  }
  // Whoever was sent away has nothing more to see here.
  const onClose = error.startsWith(dismissal) ? () => leaveLobby(addressee.gameID) : undefined;
  showConnectionError({ error, message, ...addressee, onClose }, page);
}

/** This build is too old for the server: there is no use in connecting again. */
export function requireUpdate(
  { reason, message }: ServerUpdateRequiredMessage,
  transport: Transport,
  page: MatchPage,
  addressee: Addressee,
  onClose?: () => void,
): void {
  transport.stopReconnect();
  notifyConnectionFatal();
  emitReconnectTelemetry("update_required", { gameID: addressee.gameID, reason });
  showConnectionError(
    {
      error: reason,
      message: message ?? translate("error_modal.update_required"),
      // A page comes back as the new build, which the phone has to be given.
      offersReload: !isAppMode(),
      onClose,
      ...addressee,
    },
    page,
  );
}

function showConnectionError(report: Omit<ErrorReport, "heading">, page: MatchPage): void {
  page.showErrorModal({ ...report, heading: "error_modal.connection_error", isClosable: true });
}
