/*
 * Loads the English texts, marks the player as not in a running match, and only then exposes the
 * functions that show errors as `errors`, for a test to call in the page.
 */
import "../../src/client/kit/styles/main.css";
import "../../src/client/i18n/LangSelector";
import { showErrorModal, showGameStartError } from "../../src/client/app/errorModal";
import { setPlayerStatus } from "../../src/client/foundation/page/playerStatus";

const texts = document.createElement("lang-selector");
texts.id = "canonical-lang-selector";
document.body.append(texts);
await texts.changeLanguage("en");

declare global {
  var errors: {
    showErrorModal: typeof showErrorModal;
    showGameStartError: typeof showGameStartError;
  };
}

setPlayerStatus("notRunning");
globalThis.errors = { showErrorModal, showGameStartError };
