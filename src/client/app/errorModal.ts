import { html, render } from "lit";
import { when } from "lit/directives/when.js";
import { hideUnplayedMatch } from "../foundation/page/playerStatus";
import { copyText } from "../foundation/platform/copyText";
import type { TextKey } from "../foundation/text/textKeys";
import { translate, translateOrKeep } from "../foundation/text/translate";
import { hideGameStartingModal } from "../session/joining/gameStartingModal";
import type { ErrorReport, GameStartFailure } from "../session/match/MatchPage";

/**
 * Covers the page with an error report that the player can copy and send. The first error stays
 * on screen, since it causes most later ones. Returns whether this report is shown.
 */
export function showErrorModal(report: ErrorReport): boolean {
  hideGameStartingModal();
  if (document.getElementById("error-modal")) return false;

  const modal = document.createElement("div");
  modal.id = "error-modal";
  const text = reportText(report);
  const close = () => {
    modal.remove();
    report.onClose?.();
  };
  const show = (copyLabel: TextKey) => {
    const copy = async () => show(await copyReport(text));
    render(
      html`
        <pre>${text}</pre>
        <button type="button" class="copy-btn" @click=${copy}>${translate(copyLabel)}</button>
        ${when(report.offersReload, renderReloadButton)}
        ${when(report.offersReturnToLobby, renderReturnButton)}
        ${when(report.isClosable, () => renderCloseButton(close))}
      `,
      modal,
    );
  };
  show("error_modal.copy_clipboard");
  document.body.append(modal);
  return true;
}

function renderReloadButton() {
  return html`
    <button type="button" class="reload-btn" @click=${() => location.reload()}>
      ${translate("app_startup.retry")}
    </button>
  `;
}

function renderReturnButton() {
  return html`
    <button
      type="button"
      class="reload-btn"
      data-action="return-to-lobby"
      @click=${() => location.assign("/")}
    >
      ${translate("error_modal.return_to_lobby")}
    </button>
  `;
}

function renderCloseButton(close: () => void) {
  return html`
    <button type="button" class="close-btn" aria-label=${translate("common.close")} @click=${close}>
      X
    </button>
  `;
}

function reportText(report: ErrorReport): string {
  const { heading, gameID, clientID, error, message, showsReportHint } = report;
  return [
    showsReportHint && translate("error_modal.paste_discord"),
    translate(heading),
    translate("error_modal.game_id", { id: gameID }),
    translate("error_modal.client_id", { id: clientID ?? translate("error_modal.no_client") }),
    translate("error_modal.error", { error: translateOrKeep(error) }),
    message && translate("error_modal.message", { message }),
  ]
    .filter(Boolean)
    .join("\n");
}

/** Returns the new label of the copy button. */
async function copyReport(text: string): Promise<TextKey> {
  try {
    await copyText(text);
    return "error_modal.copied";
  } catch {
    return "error_modal.failed_copy";
  }
}

/** For a match that could not start. After a reload, the page tries to join it again. */
export function showGameStartError(failure: GameStartFailure): void {
  const { code, message, stack, gameID, clientID, onClose } = failure;
  hideUnplayedMatch();
  const isShown = showErrorModal({
    error: `[${code}] ${message}`,
    // Usually the connection is missing, and the stack would only confuse the player.
    message: code === "map_load_failed" ? translate("map_prefetch.failed") : stack,
    gameID,
    clientID,
    heading: "error_modal.connection_error",
    isClosable: true,
    offersReload: true,
    onClose,
  });
  // An older error is on screen, so the player can never close this one.
  if (!isShown) onClose();
}
