/*
 * Chooses the language of announcement texts by the language stored for the page.
 */
import type { Announcement } from "../../../protocol/services/announcements";
import { localStore } from "../../foundation/storage";

export function isPersianUi(): boolean {
  // Matches "fa" and "fa-IR", but not "fat". Without a stored language, the page counts as
  // Persian.
  return /^fa(-|$)/.test(localStore.get("lang") ?? "fa");
}

/** Uses the other language if a text is missing in the player's language. */
export function localizedAnnouncementText(announcement: Announcement) {
  // `||` treats an empty text like a missing one; `??` would keep it and show nothing.
  const choose = (english?: string, persian?: string) =>
    isPersianUi() ? persian || english : english || persian;
  const { titleEn, titleFa, bodyEn, bodyFa, ctaLabelEn, ctaLabelFa } = announcement;
  return {
    title: choose(titleEn, titleFa) ?? "",
    body: choose(bodyEn, bodyFa) ?? "",
    ctaLabel: choose(ctaLabelEn, ctaLabelFa),
  };
}
