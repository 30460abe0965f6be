import { findElement } from "../../foundation/page/findElement";

/** Opens the news. Their code is loaded only at the first call. */
export async function openNews(): Promise<void> {
  await import("./NewsButton");
  const button = findElement("news-button");
  await button?.updateComplete;
  button?.open();
}
