import { showMessage } from "../foundation/page/showMessage";
import { copyText } from "../foundation/platform/copyText";
import { translate } from "../foundation/text/translate";

/** After a success and the delay, `onReset` can remove the word "copied" from a button. */
export async function copyToClipboard(
  text: string,
  onSuccess?: () => void,
  onReset?: () => void,
  resetDelayMs = 2000,
): Promise<void> {
  try {
    await copyText(text);
  } catch (error) {
    console.warn("Failed to copy to clipboard", error);
    showMessage(translate("error_modal.failed_copy"), "red", 3000);
    return;
  }
  onSuccess?.();
  if (onReset) setTimeout(onReset, resetDelayMs);
}
