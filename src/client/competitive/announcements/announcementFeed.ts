/*
 * Fetches the announcements regularly and tells the page which of them are unread. A refresh
 * stores the answer in `lastFeed` and publishes it as events; marking an announcement as seen
 * publishes the same feed again without a request. What has been seen is kept in `localStore` and
 * read at each selection, so banner, queue and count follow from the feed and the storage alone.
 * Windows have to wait until `markAnnouncementBootstrapReady` has been called.
 */
import type { Announcement, AnnouncementFeed } from "../../../protocol/services/announcements";
import { fetchAnnouncementFeed } from "../../api/services/announcements";
import { dispatchDocumentEvent } from "../../foundation/page/pageEvents";
import { isInGame } from "../../foundation/page/playerStatus";
import { isSelfHostFeatureOff } from "../../foundation/page/runtimeConfig";
import { localStore } from "../../foundation/storage";
import { isBusyWithMatch } from "../news/isBusyWithMatch";

export interface AnnouncementFeedUpdate {
  feed: AnnouncementFeed | null;
  /** The first unread urgent announcement, for the home screen. */
  banner: Announcement | null;
  /** All other unread announcements, to be shown one after the other. */
  modalQueue: Announcement[];
  /**
   * Includes the banner: with "b" as the banner and "a" and "c" in the queue, this is 3.
   */
  unseenCount: number;
}

declare global {
  interface DocumentEventMap {
    "announcement-feed-update": CustomEvent<AnnouncementFeedUpdate>;
    "announcement-nav-attention": CustomEvent<{ active: boolean }>;
    "announcement-bootstrap-ready": Event;
  }
}

const pollMs = 60_000;

/**
 * Never reset, so the timer and the listeners are installed once at most.
 */
let isPolling = false;
let isBootstrapReady = false;
/**
 * Null until the first answer, and also where announcements are turned off.
 */
let lastFeed: AnnouncementFeed | null = null;

const seenKey = (id: string) => `announcementSeen:${id}`;

export function isAnnouncementSeen(id: string): boolean {
  return localStore.get(seenKey(id)) === "true";
}

export function markAnnouncementSeen(id: string): void {
  localStore.set(seenKey(id), "true");
  // Sends the new selection at once, so that the next urgent announcement can take the place of
  // the banner.
  publishAnnouncementFeed(lastFeed);
}

export function unseenAnnouncements(feed: AnnouncementFeed | null): Announcement[] {
  return feed?.announcements.filter(({ id }) => !isAnnouncementSeen(id)) ?? [];
}

/**
 * Takes the first urgent announcement in the order of the feed; a critical one doesn't overtake an
 * earlier warning.
 */
export function selectAnnouncementBanner(feed: AnnouncementFeed | null): Announcement | null {
  const isUrgent = ({ severity }: Announcement) =>
    severity === "warning" || severity === "critical";
  return unseenAnnouncements(feed).find(isUrgent) ?? null;
}

export function selectAnnouncementModalQueue(
  feed: AnnouncementFeed | null,
  banner: Announcement | null,
): Announcement[] {
  // Without a banner, the id to compare with is `undefined`, so all unread announcements stay in
  // the queue.
  return unseenAnnouncements(feed).filter(({ id }) => id !== banner?.id);
}

/** For elements that were created after the last "announcement-feed-update" event. */
export function currentModalQueue(): Announcement[] {
  return selectAnnouncementModalQueue(lastFeed, selectAnnouncementBanner(lastFeed));
}

export function publishAnnouncementFeed(feed: AnnouncementFeed | null): void {
  const banner = selectAnnouncementBanner(feed);
  const modalQueue = selectAnnouncementModalQueue(feed, banner);
  const unseenCount = unseenAnnouncements(feed).length;
  const update: AnnouncementFeedUpdate = { feed, banner, modalQueue, unseenCount };
  dispatchDocumentEvent("announcement-feed-update", update);
  // Sent with `false` too, so that the sign in the navigation goes away after the last unread
  // announcement.
  dispatchDocumentEvent("announcement-nav-attention", { active: unseenCount > 0 });
}

export async function refreshAnnouncementFeed(): Promise<void> {
  // There are three results: null if the feature is off, `false` if the request failed, and
  // otherwise a feed. Null has to be published as an empty state, so the check below compares with
  // `false` and doesn't test for any falsy value.
  const feed = isSelfHostFeatureOff("announcements") ? null : await fetchAnnouncementFeed();
  // If the service can't be reached, the page keeps the old announcements.
  if (feed === false) return;
  lastFeed = feed;
  publishAnnouncementFeed(feed);
}

export function startAnnouncementFeedPoller(): void {
  if (isPolling || typeof document === "undefined") return;
  isPolling = true;
  const refresh = () => void refreshAnnouncementFeed();
  // The timer first fires after a minute, so the first request is sent here.
  refresh();
  setInterval(refresh, pollMs);
  // Browsers slow down timers in hidden tabs, so the feed may be old when the player comes back.
  document.addEventListener("visibilitychange", () => {
    if (document.visibilityState === "visible") refresh();
  });
  // Opening this page only turns off the sign in the navigation. Nothing is marked as seen, so the
  // next update turns it on again while something is unread.
  window.addEventListener("showPage", ({ detail }) => {
    if (detail === "page-help")
      dispatchDocumentEvent("announcement-nav-attention", { active: false });
  });
}

/** Called when the page has started: from now on, announcements may open a window. */
export function markAnnouncementBootstrapReady(): void {
  // Must be set before the events, since their listeners ask `canShowAnnouncementModal` right
  // away.
  isBootstrapReady = true;
  dispatchDocumentEvent("announcement-bootstrap-ready");
  if (lastFeed) publishAnnouncementFeed(lastFeed);
}

export function canShowAnnouncementModal(): boolean {
  // Asked before opening and again while a window is open, so the answer must reflect the present
  // state and not be stored.
  return isBootstrapReady && !isInGame() && !isBusyWithMatch();
}
