/*
 * Checks for four replies what a single check tells the page: a running or announced event gives
 * true, a finished one or a network error gives false. Each case prepares the page, the reply and
 * the listener before it runs the check.
 */
import { afterEach, expect, test, vi } from "vitest";
import { FakeServices, networkError } from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";

// Takes back globals stubbed through vi, so they do not reach the next case.
afterEach(() => void vi.unstubAllGlobals());

const event = {
  id: "e1",
  slug: "e1",
  titleEn: "Event",
  titleFa: "",
  startsAt: "",
  endsAt: "",
  status: "live",
  tier: "public_10",
};

test.each([
  ["a running event", { event }, true],
  ["an announced event", { event: null, scheduled: event }, true],
  ["a finished event", { event: null, recent: event }, false],
  ["no answer", networkError, false],
])("tells the menus whether to highlight the events: %s", async (_, reply, isHighlighted) => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const { page } = openFakePage();
  new FakeServices().on("/events/active", reply);
  const listener = vi.fn();
  page.addEventListener("events-nav-attention", (event) => listener((event as CustomEvent).detail));
  // Imported only here, so that the module first loads with the fake page already in place.
  const { checkEventsNavAttention } = await import("./eventsNavAttention");
  await checkEventsNavAttention();
  expect(listener).toHaveBeenCalledExactlyOnceWith({ active: isHighlighted });
});
