import { toAsciiDigits } from "../../foundation/text/numberTexts";

/** A number field refuses the digits of a Persian keyboard, so it is given others. */
export function typeAsciiDigits(event: InputEvent): void {
  const typed = event.data ?? "";
  const digits = toAsciiDigits(typed).replace("٫", ".");
  if (digits === typed) return;
  event.preventDefault();
  document.execCommand("insertText", false, digits);
}
