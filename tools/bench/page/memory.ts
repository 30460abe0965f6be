import { execFileSync } from "node:child_process";
import type { Page } from "playwright-core";

export interface Memory {
  /** Bytes that the page still uses for objects, elements and buffers. */
  needed: number;
  /** Bytes that its process uses, including the pixels of all canvases. */
  process: number;
}

export async function measureMemory(page: Page): Promise<Memory> {
  const session = await page.context().newCDPSession(page);
  await session.send("HeapProfiler.collectGarbage");
  const usage = await session.send("Runtime.getHeapUsage");
  await session.detach();
  const { usedSize, embedderHeapUsedSize = 0, backingStorageSize = 0 } = usage;
  return {
    needed: usedSize + embedderHeapUsedSize + backingStorageSize,
    process: await sizeOfProcess(page),
  };
}

/** Measures the largest renderer process, since the browser keeps an empty one ready. */
async function sizeOfProcess(page: Page): Promise<number> {
  const session = await page.context().browser()?.newBrowserCDPSession();
  if (!session) throw new Error("the page has no browser");
  const { processInfo } = await session.send("SystemInfo.getProcessInfo");
  await session.detach();
  const ids = processInfo.filter(({ type }) => type === "renderer").map(({ id }) => id);
  const kilobytes = execFileSync("ps", ["-o", "rss=", "-p", ids.join()], { encoding: "utf8" });
  return Math.max(...kilobytes.trim().split(/\s+/).map(Number)) * 1024;
}
