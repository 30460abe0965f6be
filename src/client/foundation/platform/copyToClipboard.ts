/** `onReset` follows a success after the delay, for a button that says "copied" for a while. */
export async function copyToClipboard(
  text: string,
  onSuccess?: () => void,
  onReset?: () => void,
  resetDelayMs = 2000,
): Promise<void> {
  try {
    await navigator.clipboard.writeText(text);
  } catch (error) {
    console.warn("Failed to copy to clipboard", error);
    return;
  }
  onSuccess?.();
  if (onReset) setTimeout(onReset, resetDelayMs);
}
