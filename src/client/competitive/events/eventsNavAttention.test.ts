import { afterEach, expect, test, vi } from "vitest";
import { FakeServices, networkError } from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";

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
  ["an event that is on", { event }, true],
  ["one that is announced", { event: null, scheduled: event }, true],
  ["one that is over", { event: null, recent: event }, false],
  ["no answer", networkError, false],
])("calls the player to the events for %s", async (_, reply, isCalling) => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const { page } = openFakePage();
  new FakeServices().on("/events/active", reply);
  const heard = vi.fn();
  page.addEventListener("events-nav-attention", (event) => heard((event as CustomEvent).detail));
  const { checkEventsNavAttention } = await import("./eventsNavAttention");
  await checkEventsNavAttention();
  expect(heard).toHaveBeenCalledExactlyOnceWith({ active: isCalling });
});
