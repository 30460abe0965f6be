import type { Browser, Page } from "playwright-core";

/** Marks the updates of a match in a trace of the page. */
export const TICK_MARK = "tick of the match";

/** Canvas methods that are slow without a graphics card, and whose results are not needed. */
const drawingCalls = [
  "clearRect",
  "drawImage",
  "fill",
  "fillRect",
  "fillText",
  "putImageData",
  "stroke",
  "strokeRect",
];

/**
 * Opens an empty page for a new player. Its canvases stay empty unless it `draws`, so that machines
 * with and without a graphics card give the same results.
 */
export async function openPage(browser: Browser, { draws = false } = {}): Promise<Page> {
  const context = await browser.newContext({ viewport: { width: 1366, height: 768 } });
  const page = await context.newPage();
  page.on("dialog", (dialog) => void dialog.accept());
  await page.addInitScript(preparePage, {
    mark: TICK_MARK,
    disabledCalls: draws ? [] : drawingCalls,
  });
  return page;
}

/** Runs in the page before its own scripts. */
function preparePage({ mark, disabledCalls }: { mark: string; disabledCalls: string[] }): void {
  localStorage.setItem("lang", "en");
  localStorage.setItem("username", "Red Fox");

  const { postMessage } = Worker.prototype;
  Object.defineProperty(Worker.prototype, "postMessage", {
    value(this: Worker, message: { type: string }, ...more: unknown[]) {
      if (message.type === "init") {
        this.addEventListener("message", ({ data }) => {
          if (data.type === "game_update_batch") console.timeStamp(mark);
        });
      }
      Reflect.apply(postMessage, this, [message, ...more]);
    },
  });

  for (const name of disabledCalls) {
    // A function that does nothing.
    Object.defineProperty(CanvasRenderingContext2D.prototype, name, { value: Function.prototype });
  }
}
