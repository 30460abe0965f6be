/*
 * Checks when a recovery runs, how often it is repeated and which events it sends. The first test
 * runs the real recovery against fake services, while the others replace it with a mock and only
 * examine the timing. Fake timers also drive `Date`, because the debounce compares timestamps.
 */
import { beforeEach, describe, expect, test, vi } from "vitest";
import { FakeServices, mintToken } from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "Date"] });
  return () => {
    vi.useRealTimers();
    vi.doUnmock("./recoverConnectivity");
    vi.unstubAllGlobals();
  };
});

// `userMeResponse` is observed but must not arrive: it is left out when no account could be loaded
// and the player is still authenticated.
test("sends the events of a recovery in the order in which screens need them", async () => {
  const { page } = openFakePage();
  const events: string[] = [];
  for (const name of [
    "config-recovered",
    "userMeResponse",
    "wallet-refresh-requested",
    "session-recovered",
    "network-recovered",
    "home-multiplayer-ready",
  ]) {
    page.addEventListener(name, () => events.push(name));
  }
  window.addEventListener("show-message", ({ detail }) => events.push(detail.color));
  new FakeServices()
    .on("/api/env", { game_env: "dev" })
    .on("/auth/guest/token", { jwt: await mintToken(3600, { level: "guest" }) });

  const { requestRecovery } = await import("./connectivity");
  const [first, second] = await Promise.all([requestRecovery(), requestRecovery()]);
  expect(first).toEqual({ configOk: true, sessionOk: true, guestTokenRenewed: true });
  expect(second).toBe(first);
  expect(events).toEqual([
    "config-recovered",
    "wallet-refresh-requested",
    "session-recovered",
    "green",
    "network-recovered",
    "home-multiplayer-ready",
  ]);
});

describe("a recovery", () => {
  const run = vi.fn();
  const load = async () => {
    openFakePage();
    // Unlike `vi.mock`, this call is not hoisted, so it has to come before the import.
    vi.doMock("./recoverConnectivity", () => ({ recoverConnectivity: run }));
    return import("./connectivity");
  };
  const answer = (isBack: boolean) => async () => ({ configOk: isBack, sessionOk: isBack });

  // Without `void`, the hook would return the mock, and Vitest would call a returned function as
  // cleanup.
  beforeEach(() => void run.mockReset().mockImplementation(answer(true)));

  // In the second case, the call at 1800 may wait only 200 ms more, since the limit is 2000. In
  // the last case, the second call replaces the urgent timer with a normal one of 500 ms.
  test.each([
    ["once, half a second after the last of several calls", false, [0, 300, 600], 1100],
    ["at the latest two seconds after the first call", false, [0, 450, 900, 1350, 1800], 2000],
    ["immediately if the phone was offline", true, [0], 0],
    ["slightly later if a second call follows", true, [0, 0], 500],
  ])("runs %s", async (_, wasOffline, calls, expected) => {
    const { scheduleRecovery, markOffline } = await load();
    const start = Date.now();
    const times: number[] = [];
    run.mockImplementation(async () => {
      times.push(Date.now() - start);
      return answer(true)();
    });
    if (wasOffline) markOffline();
    for (const time of calls) {
      // Advancing by 0 ms would already fire the urgent timer between the two calls of the last
      // case, and cause two runs.
      if (time > 0) await vi.advanceTimersByTimeAsync(start + time - Date.now());
      scheduleRecovery();
    }
    await vi.advanceTimersByTimeAsync(5000);
    expect(times).toEqual([expected]);
  });

  test("is repeated up to four times, but not while the page is hidden", async () => {
    run.mockImplementation(answer(false));
    const { requestRecovery } = await load();
    await requestRecovery();
    // Each delay starts when the previous run has failed, so after the first run and four retries
    // there are five runs.
    for (const [index, delay] of [2000, 5000, 10_000, 20_000].entries()) {
      await vi.advanceTimersByTimeAsync(delay - 1);
      expect(run).toHaveBeenCalledTimes(index + 1);
      await vi.advanceTimersByTimeAsync(1);
      expect(run).toHaveBeenCalledTimes(index + 2);
    }
    await vi.advanceTimersByTimeAsync(60_000);
    expect(run).toHaveBeenCalledTimes(5);

    run.mockImplementationOnce(answer(true));
    await requestRecovery();
    // Run 6 succeeded. Run 7 fails again, but a hidden page schedules no retry, so the count stays
    // at 7.
    Object.assign(document, { visibilityState: "hidden" });
    await requestRecovery();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(run).toHaveBeenCalledTimes(7);

    // The successful run has reset the number of retries.
    Object.assign(document, { visibilityState: "visible" });
    await requestRecovery();
    // Run 9 comes after the shortest delay. With the old retry index of 4, no delay would be left
    // and it would never start.
    await vi.advanceTimersByTimeAsync(2000);
    expect(run).toHaveBeenCalledTimes(9);
  });
});
