import type { Page } from "playwright-core";

/** Transferred bytes by type of file. */
export type Traffic = Record<string, number>;

/** Counts what a page loads. Returns a function that returns the counts so far and resets them. */
export async function watchTraffic(page: Page): Promise<() => Traffic> {
  const session = await page.context().newCDPSession(page);
  const kinds = new Map<string, string>();
  let traffic: Traffic = {};
  session.on("Network.responseReceived", ({ requestId, type, response }) => {
    const isMap = new URL(response.url).pathname.startsWith("/maps/");
    kinds.set(requestId, isMap ? "Map" : type);
  });
  session.on("Network.loadingFinished", ({ requestId, encodedDataLength }) => {
    const kind = kinds.get(requestId) ?? "Other";
    traffic[kind] = (traffic[kind] ?? 0) + encodedDataLength;
  });
  await session.send("Network.enable");
  return () => {
    const counted = traffic;
    traffic = {};
    return counted;
  };
}
