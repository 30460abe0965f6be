import { workerScriptUrl } from "../session/worker/workerScriptUrl";
import { type PageTag, pages } from "./pages";

async function importMatch() {
  const match = await import("./match/matchElements");
  // Puts the script into the browser's cache, in case the connection breaks before the match begins.
  void fetch(workerScriptUrl())
    .then((script) => script.arrayBuffer())
    .catch(() => {});
  return match;
}

/** Loads and registers the element of a page, unless it is registered already. */
export async function loadElement(tag: PageTag): Promise<void> {
  if (!customElements.get(tag)) await orReload(pages[tag].load());
}

/** Loads the panels of a match, and the code that draws and runs the match. */
export function loadMatchElements(): ReturnType<typeof importMatch> {
  return orReload(importMatch());
}

/**
 * Reloads the page if the code fails to load. Firefox never requests a failed file again, and
 * after an update of the site, only a new page knows the new file names.
 */
async function orReload<Code>(code: Promise<Code>): Promise<Code> {
  try {
    return await code;
  } catch (error) {
    if (wasReloaded() || !(await isSiteReachable())) throw error;
    location.reload();
    return new Promise(() => {});
  }
}

/** After a reload that did not help, another one would start an endless loop. */
function wasReloaded(): boolean {
  const navigations = performance.getEntriesByType("navigation");
  return navigations.some((entry) => "type" in entry && entry.type === "reload");
}

/** Without a network, a reload would leave the page empty. */
async function isSiteReachable(): Promise<boolean> {
  try {
    return (await fetch("/manifest.json", { cache: "no-store" })).ok;
  } catch {
    return false;
  }
}

/** Loads the code of all pages and matches in advance, so that players need not wait for it. */
export function loadRestWhenIdle(): void {
  const loads = [...Object.values(pages).map(({ load }) => load), importMatch];
  const loadNext = async () => {
    try {
      await loads.shift()?.();
    } catch {
      // `loadElement` tries again when the player opens the page.
    }
    if (loads.length > 0) whenIdle(loadNext);
  };
  whenIdle(loadNext);
}

/** Safari has no `requestIdleCallback`. */
function whenIdle(task: () => void): void {
  if ("requestIdleCallback" in window) requestIdleCallback(task, { timeout: 5000 });
  else setTimeout(task, 200);
}
