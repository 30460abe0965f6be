import { toAsciiDigits } from "../../foundation/text/numberTexts";

/** Number fields refuse the digits of a Persian keyboard, so this types ASCII digits instead. */
export function typeAsciiDigits(event: InputEvent): void {
  const typed = event.data ?? "";
  const digits = toAsciiDigits(typed).replace("٫", ".");
  if (digits === typed) return;
  event.preventDefault();
  document.execCommand("insertText", false, digits);
}
