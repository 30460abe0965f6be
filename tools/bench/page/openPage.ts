import type { Browser, Page } from "playwright-core";

/** Shows in a trace of the page that the match has moved on. */
export const TICK_MARK = "tick of the match";

/** What takes long where no graphics card draws, and nobody waits for an answer of. */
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
 * A page for somebody who has never been here. It loads nothing yet. Its canvases stay empty
 * unless it `draws`, so that a machine without a graphics card tells the same as others.
 */
export async function openPage(browser: Browser, { draws = false } = {}): Promise<Page> {
  const context = await browser.newContext({ viewport: { width: 1366, height: 768 } });
  const page = await context.newPage();
  page.on("dialog", (dialog) => void dialog.accept());
  await page.addInitScript(preparePage, { mark: TICK_MARK, idle: draws ? [] : drawingCalls });
  return page;
}

/** Runs in the page before all else. */
function preparePage({ mark, idle }: { mark: string; idle: string[] }): void {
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

  for (const name of idle) {
    // A function that does nothing.
    Object.defineProperty(CanvasRenderingContext2D.prototype, name, { value: Function.prototype });
  }
}
