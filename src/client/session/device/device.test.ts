import { beforeEach, expect, it, vi } from "vitest";
import { enterPhoneApp, openFakePage } from "../../api/testing/fakePage";
import type { NetworkStatus, PhoneNetwork } from "../../foundation/page/phoneBridge";

beforeEach(() => {
  openFakePage();
});

it("keeps the screen on as long as anybody needs it", async () => {
  let released = 0;
  const request = vi.fn(async () =>
    Object.assign(new EventTarget(), { release: async () => void released++ }),
  );
  vi.stubGlobal("navigator", { wakeLock: { request } });
  const lock = await import("./screenWakeLock");
  await lock.acquireScreenWakeLock();
  await lock.acquireScreenWakeLock();
  lock.releaseScreenWakeLock();
  expect([request.mock.calls.length, released]).toEqual([1, 0]);

  // The player was away, and the browser has let the screen go out.
  (await request.mock.results[0].value).dispatchEvent(new Event("release"));
  document.dispatchEvent(new Event("visibilitychange"));
  await vi.waitFor(() => expect(request).toHaveBeenCalledTimes(2));
  lock.releaseScreenWakeLock();
  lock.releaseScreenWakeLock();
  expect(released).toBe(1);

  const late = lock.acquireScreenWakeLock();
  lock.releaseScreenWakeLock();
  await late;
  expect(released).toBe(2);
});

it("asks for the screen again at a click where a browser refused it", async () => {
  const request = vi.fn(() => Promise.reject(new Error("NotAllowedError")));
  vi.stubGlobal("navigator", { wakeLock: { request } });
  const lock = await import("./screenWakeLock");
  await lock.acquireScreenWakeLock();
  document.dispatchEvent(new Event("click"));
  expect(request).toHaveBeenCalledTimes(2);
  lock.releaseScreenWakeLock();
  document.dispatchEvent(new Event("click"));
  expect(request).toHaveBeenCalledTimes(2);
});

it("lets nobody look for others without a network", async () => {
  const page = await import("./appNetworkState");
  expect(page.ensureOnlineForMultiplayer()).toBe(true);
  vi.stubGlobal("navigator", { onLine: false });
  expect(page.ensureOnlineForMultiplayer()).toBe(false);
});

it("believes the phone rather than its web view", async () => {
  enterPhoneApp();
  let tell: (status: NetworkStatus) => void = () => {};
  const Network: PhoneNetwork = {
    getStatus: async () => ({ connected: false }),
    addListener: (_event, listener) => {
      tell = listener;
    },
  };
  Object.assign(globalThis.phoneBridge!.plugins, { Network });
  vi.stubGlobal("navigator", { onLine: true });
  const app = await import("./appNetworkState");
  await app.initAppNetworkState();
  expect(app.ensureOnlineForMultiplayer()).toBe(false);
  tell({ connected: true });
  expect(app.ensureOnlineForMultiplayer()).toBe(true);

  const { useAppOfflineServerConfig } = await import("../../api/config/loadServerConfig");
  useAppOfflineServerConfig();
  app.markRuntimeConfigMissing();
  expect(app.ensureOnlineForMultiplayer()).toBe(false);
});
