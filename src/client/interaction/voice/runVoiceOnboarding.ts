/*
 * Asks the player of the phone app about voice chat and stores consent only if the player accepts
 * and the microphone is then granted. Before it opens the dialog, it waits until the texts have
 * loaded or the time is up.
 */
import { findElement } from "../../foundation/page/findElement";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { showMessage } from "../../foundation/page/showMessage";
import { localStore } from "../../foundation/storage";
import { findLangSelector, translate } from "../../foundation/text/translate";
import { requestMicrophonePermission } from "./microphonePermission";
import { storeConsent } from "./voiceConsent";
import "./AppVoiceOnboarding";

const promptedKey = "voice_ptt.permissions_prompted.v1";
const textsPollMs = 50;
const maxTextsWaitMs = 15_000;

/** In the phone app, asks the player once whether to use voice chat. */
export async function runVoiceOnboarding(): Promise<void> {
  if (!isAppMode() || localStore.get(promptedKey) === "true") return;
  await waitForTranslations();
  const dialog = findElement("app-voice-onboarding");
  if (!dialog) return;
  const isAccepted = await dialog.prompt();
  // Set after either answer, so a refusal is final too. If the page closes before the answer, or
  // the dialog is missing, the question comes again next time.
  localStore.set(promptedKey, "true");
  if (!isAccepted) return;
  if (await requestMicrophonePermission()) storeConsent();
  else showMessage(translate("voice_ptt.onboarding_denied_hint"), "red", 4500);
}

/** Waits for the texts of the dialog, but no longer than the timeout. */
function waitForTranslations(timeoutMs = maxTextsWaitMs): Promise<void> {
  if (hasLoadedTranslations()) return Promise.resolve();
  return new Promise((resolve) => {
    const check = () => {
      if (hasLoadedTranslations()) finish();
    };
    // Both the event and the polling lead here, as does the deadline. It resolves even without
    // texts, so missing translations delay the dialog but don't block it.
    const finish = () => {
      removeEventListener("lang-translations-ready", check);
      clearInterval(poll);
      clearTimeout(deadline);
      resolve();
    };
    addEventListener("lang-translations-ready", check);
    const poll = setInterval(check, textsPollMs);
    const deadline = setTimeout(finish, timeoutMs);
  });
}

function hasLoadedTranslations(): boolean {
  return (findLangSelector()?.translations?.size ?? 0) > 0;
}
