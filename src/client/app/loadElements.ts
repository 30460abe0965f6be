import { type PageTag, pages } from "./pages";

const importMatch = () => import("./match/matchElements");

/** Registers the element of a page, if that has not happened yet. */
export async function loadElement(tag: PageTag): Promise<void> {
  if (!customElements.get(tag)) await orStartAnew(pages[tag].load());
}

/** What a match needs: its panels, and the code that draws and plays it. */
export function loadMatchElements(): ReturnType<typeof importMatch> {
  return orStartAnew(importMatch());
}

/**
 * Firefox never asks again for code that it could not get once, and a new build has other files.
 * Only a page that starts anew gets them.
 */
async function orStartAnew<Code>(code: Promise<Code>): Promise<Code> {
  try {
    return await code;
  } catch (error) {
    if (wasReloaded() || !(await isSiteThere())) throw error;
    location.reload();
    return new Promise(() => {});
  }
}

/** Then starting anew has not helped, and a page that does so for ever helps nobody. */
function wasReloaded(): boolean {
  const visits = performance.getEntriesByType("navigation");
  return visits.some((visit) => "type" in visit && visit.type === "reload");
}

/** Without a network, a page that starts anew stays empty. */
async function isSiteThere(): Promise<boolean> {
  try {
    return (await fetch("/manifest.json", { cache: "no-store" })).ok;
  } catch {
    return false;
  }
}

/** Loads the rest while nobody waits for it, so that nobody will. */
export function loadRestWhenIdle(): void {
  const loads = [...Object.values(pages).map(({ load }) => load), importMatch];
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
