/*
 * Tests the screen lock and the network state against a faked page and navigator. The modules
 * under test keep their state in module variables, so they are imported inside each test, after
 * the page is set up, and the order of calls within a test matters.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { enterPhoneApp, openFakePage } from "../../api/testing/fakePage";
import type { NetworkStatus, PhoneNetwork } from "../../foundation/page/phoneBridge";

beforeEach(() => {
  openFakePage();
});

it("keeps the screen on until the lock is released as often as it was acquired", async () => {
  let released = 0;
  // Each request yields a new EventTarget, so a test can fire "release" on it as a browser does,
  // while `released` counts only the releases made by the code.
  const request = vi.fn(async () =>
    Object.assign(new EventTarget(), { release: async () => void released++ }),
  );
  vi.stubGlobal("navigator", { wakeLock: { request } });
  const lock = await import("./screenWakeLock");
  await lock.acquireScreenWakeLock();
  await lock.acquireScreenWakeLock();
  lock.releaseScreenWakeLock();
  expect([request.mock.calls.length, released]).toEqual([1, 0]);

  // The browser has released the lock while the page was hidden.
  (await request.mock.results[0].value).dispatchEvent(new Event("release"));
  // One holder is left, so the listener is still attached and asks for a second lock.
  document.dispatchEvent(new Event("visibilitychange"));
  await vi.waitFor(() => expect(request).toHaveBeenCalledTimes(2));
  lock.releaseScreenWakeLock();
  // One release too many: the holders stay at 0, and the lock is not released twice.
  lock.releaseScreenWakeLock();
  expect(released).toBe(1);

  // The holder is gone before the request resolves. The lock that arrives late must be given back,
  // or the screen would stay on with no holder.
  const late = lock.acquireScreenWakeLock();
  lock.releaseScreenWakeLock();
  await late;
  expect(released).toBe(2);
});

it("requests the lock again at a click if the browser has refused it", async () => {
  const request = vi.fn(() => Promise.reject(new Error("NotAllowedError")));
  vi.stubGlobal("navigator", { wakeLock: { request } });
  const lock = await import("./screenWakeLock");
  await lock.acquireScreenWakeLock();
  document.dispatchEvent(new Event("click"));
  expect(request).toHaveBeenCalledTimes(2);
  lock.releaseScreenWakeLock();
  // The last release has removed the click listener, so the count stays at 2.
  document.dispatchEvent(new Event("click"));
  expect(request).toHaveBeenCalledTimes(2);
});

it("blocks multiplayer without a network", async () => {
  const page = await import("./appNetworkState");
  expect(page.ensureOnlineForMultiplayer()).toBe(true);
  vi.stubGlobal("navigator", { onLine: false });
  expect(page.ensureOnlineForMultiplayer()).toBe(false);
});

it("uses the network status of the phone, not of its web view", async () => {
  enterPhoneApp();
  let changeStatus: (status: NetworkStatus) => void = () => {};
  const Network: PhoneNetwork = {
    getStatus: async () => ({ connected: false }),
    addListener: (_event, listener) => {
      changeStatus = listener;
    },
  };
  // The plugin has to be there before initAppNetworkState, which keeps its first attempt and
  // doesn't look again.
  Object.assign(globalThis.phoneBridge!.plugins, { Network });
  vi.stubGlobal("navigator", { onLine: true });
  const app = await import("./appNetworkState");
  await app.initAppNetworkState();
  expect(app.ensureOnlineForMultiplayer()).toBe(false);
  changeStatus({ connected: true });
  expect(app.ensureOnlineForMultiplayer()).toBe(true);

  const { useAppOfflineServerConfig } = await import("../../api/config/loadServerConfig");
  useAppOfflineServerConfig();
  // The phone is still connected, but without any server configuration there is nothing to connect
  // to.
  app.markRuntimeConfigMissing();
  expect(app.ensureOnlineForMultiplayer()).toBe(false);
});
