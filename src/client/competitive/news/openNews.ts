import { findElement } from "../../foundation/page/findElement";

/** For whoever leads to the news. Their code comes with the first look at them. */
export async function openNews(): Promise<void> {
  await import("./NewsButton");
  const button = findElement("news-button");
  await button?.updateComplete;
  button?.open();
}
