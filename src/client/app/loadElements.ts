import { pageElements } from "./pageElements";

/** Registers the element of a page, if that has not happened yet. */
export async function loadElement(tag: string): Promise<void> {
  if (!customElements.get(tag)) await pageElements[tag]?.();
}

/** What a match needs: its panels, and the code that draws and plays it. */
export function loadMatchElements(): Promise<typeof import("./match/matchElements")> {
  return import("./match/matchElements");
}

/** Loads the rest while nobody waits for it, so that nobody will. */
export function loadRestWhenIdle(): void {
  const pages = Object.keys(pageElements).map((tag) => () => loadElement(tag));
  const loads = [...pages, loadMatchElements];
  const loadNext = async () => {
    try {
      await loads.shift()?.();
    } catch {
      // Whoever needs it tries again.
    }
    if (loads.length > 0) whenIdle(loadNext);
  };
  whenIdle(loadNext);
}

/** Safari has no word for it. */
function whenIdle(task: () => void): void {
  if ("requestIdleCallback" in window) requestIdleCallback(task, { timeout: 5000 });
  else setTimeout(task, 200);
}
