/** Throws if the text does not reach the clipboard. */
export async function copyText(text: string): Promise<void> {
  // Only secure pages have one.
  if (navigator.clipboard as Clipboard | undefined) {
    await navigator.clipboard.writeText(text);
    return;
  }
  const area = document.createElement("textarea");
  area.value = text;
  // No phone brings up its keyboard for it.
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
