import { showPage } from "../../foundation/showPage";
import { loadElement } from "../loadElements";

/** The page with territory patterns and flags. */
interface ItemStore extends Element {
  refresh?(): void;
  open?(options?: { storeTab: string } | string): void;
}

const itemStore = () => document.querySelector<ItemStore>("#page-item-store");

export function refreshItemStore(): void {
  itemStore()?.refresh?.();
}

/** With a text, it shows what the link of a partner offers. */
export async function openItemStore(options?: { storeTab: "flags" } | string): Promise<void> {
  showPage("page-item-store");
  await loadElement("territory-patterns-modal");
  itemStore()?.open?.(options);
}
