/** Throws if the text can't be copied to the clipboard. */
export async function copyText(text: string): Promise<void> {
  // Only secure pages have `navigator.clipboard`.
  if (navigator.clipboard as Clipboard | undefined) {
    await navigator.clipboard.writeText(text);
    return;
  }
  const area = document.createElement("textarea");
  area.value = text;
  // Keeps the on-screen keyboard of phones closed.
  area.readOnly = true;
  area.style.cssText = "position: fixed; left: -9999px";
  const focused = document.activeElement;
  document.body.append(area);
  try {
    area.select();
    if (document.execCommand("copy") === false) throw new Error("The browser refuses to copy");
  } finally {
    area.remove();
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  }
}
