import { findElement } from "../../foundation/page/findElement";
import { showPage } from "../../foundation/showPage";
import { loadElement } from "../loadElements";

/** The page with territory patterns and flags. */
const itemStore = () => findElement("territory-patterns-modal");

export function refreshItemStore(): void {
  itemStore()?.refresh();
}

/** A string is the code in a partner's link: the store then shows the partner's offers. */
export async function openItemStore(options?: { storeTab: "flags" } | string): Promise<void> {
  showPage("page-item-store");
  await loadElement("territory-patterns-modal");
  await itemStore()?.open(options);
}
