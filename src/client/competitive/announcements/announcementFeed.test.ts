/*
 * Runs the announcement feed against a fake page and fake services. `openFeed` sets these up,
 * records a short form of each "announcement-feed-update" event and only then imports the feed
 * module. The tests compare the recorded updates, and so also check how often the feed publishes.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { AnnouncementFeed } from "../../../protocol/services/announcements";
import { FakeServices } from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";

afterEach(() => void vi.unstubAllGlobals());

const announce = (id: string, severity: string) => ({ id, severity, kind: "update" });
/**
 * One entry for each event, in order. `openFeed` starts a new list, so no test sees the updates of
 * another.
 */
let updates: { banner?: string; queue: string[]; isAttentionDue: boolean }[];

async function openFeed(feed: AnnouncementFeed, authMode?: "self-host") {
  const { page } = openFakePage({ authMode });
  const services = new FakeServices().on("/announcements/feed", feed);
  updates = [];
  page.addEventListener("announcement-feed-update", (event) => {
    const { banner, modalQueue, unseenCount } = (
      event as DocumentEventMap["announcement-feed-update"]
    ).detail;
    // Ids are enough to tell which announcement went where, and keep the expected lists short.
    const queue = modalQueue.map(({ id }) => id);
    updates.push({ banner: banner?.id, queue, isAttentionDue: unseenCount > 0 });
  });
  return { services, ...(await import("./announcementFeed")) };
}

beforeEach(() => void vi.spyOn(console, "error").mockImplementation(() => {}));

test("shows one urgent announcement at a time as a banner, and all others in the queue", async () => {
  const announcements = [
    announce("a", "info"),
    announce("b", "warning"),
    announce("c", "critical"),
  ];
  const { refreshAnnouncementFeed, markAnnouncementSeen } = await openFeed({ announcements });
  await refreshAnnouncementFeed();
  // Each call publishes again without a request, so one refresh and three calls give four updates.
  // "b" is the first banner although "c" is critical, because the order in the feed decides. Once
  // "b" is seen, "c" moves from the queue to the banner.
  for (const id of ["b", "c", "a"]) markAnnouncementSeen(id);
  expect(updates).toEqual([
    { banner: "b", queue: ["a", "c"], isAttentionDue: true },
    { banner: "c", queue: ["a"], isAttentionDue: true },
    { banner: undefined, queue: ["a"], isAttentionDue: true },
    { banner: undefined, queue: [], isAttentionDue: false },
  ]);
});

test("sends no request on a site without announcements", async () => {
  const { services, refreshAnnouncementFeed } = await openFeed({ announcements: [] }, "self-host");
  await refreshAnnouncementFeed();
  expect(services.requests).toEqual([]);
  // Listeners still get one update, an empty one, so they learn that there is nothing to show.
  expect(updates).toEqual([{ banner: undefined, queue: [], isAttentionDue: false }]);
});
