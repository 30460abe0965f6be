/**
 * Scrolls the focused typing field to the middle of a narrow screen, once when it gains focus and
 * again when the visible area changes size, as it does when a keyboard opens.
 */
const smallScreen = "(max-width: 1023px)";

/**
 * Leaves out the inputs that are clicked or dragged rather than typed into.
 */
const typingFields = [
  "textarea",
  "select",
  "input:not([type=button], [type=checkbox], [type=color], [type=file], [type=radio], [type=range], [type=reset], [type=submit])",
].join();

/** Keeps the focused field above the on-screen keyboard. Returns a function that stops this. */
export function installFocusScrollIntoView(container: HTMLElement): () => void {
  const keepInView = (element: EventTarget | null) => {
    if (!(element instanceof HTMLElement) || !element.matches(typingFields)) return;
    if (!matchMedia(smallScreen).matches) return;
    element.scrollIntoView({ block: "center", inline: "nearest" });
  };
  // `focusin` bubbles, unlike `focus`, so one listener on the container serves all its fields.
  const onFocus = (event: FocusEvent) => requestAnimationFrame(() => keepInView(event.target));
  const onResize = () => keepInView(document.activeElement);

  container.addEventListener("focusin", onFocus);
  window.visualViewport?.addEventListener("resize", onResize);
  return () => {
    container.removeEventListener("focusin", onFocus);
    window.visualViewport?.removeEventListener("resize", onResize);
  };
}
