/*
 * Runs the phone app's platform code against a fake bridge and checks its reactions to events of
 * the phone. Before each test, `initAppPlatform` registers its listeners with the fake `App`
 * plugin, and `send` then calls them by name. Sound, recovery and history are mocks, so that the
 * tests can count calls.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { openFakePage } from "../../api/testing/fakePage";
import type { PhoneAppEvents } from "../../foundation/page/phoneBridge";

const sounds = { suspendForBackground: vi.fn(), resumeFromBackground: vi.fn() };
const recoverOnForeground = vi.fn();
const pushState = vi.fn();
const exitApp = vi.fn();
let send: <Name extends keyof PhoneAppEvents>(name: Name, event: PhoneAppEvents[Name]) => void;

beforeEach(async () => {
  vi.clearAllMocks();
  openFakePage({ webBase: "https://game.test" });
  const listeners = new Map<string, (event: object) => void>();
  // Throws if the app has registered no listener for the event, which fails the test.
  send = (name, event) => listeners.get(name)!(event);
  const addListener = (name: string, listener: (event: object) => void) =>
    listeners.set(name, listener);
  vi.stubGlobal("phoneBridge", {
    platform: "android",
    plugins: { App: { addListener, exitApp } },
  });
  vi.stubGlobal("history", { pushState, back: vi.fn() });
  // `doMock` affects only later imports, so both mocks must be in place before `appPlatform` is
  // imported below.
  vi.doMock("../../hud/audio/SoundManager", () => ({ soundManager: sounds }));
  vi.doMock("../../session/recovery/connectivity", () => ({ recoverOnForeground }));
  (await import("./appPlatform")).initAppPlatform();
});

afterEach(() => {
  vi.doUnmock("../../hud/audio/SoundManager");
  vi.doUnmock("../../session/recovery/connectivity");
  vi.unstubAllGlobals();
});

test("in the foreground, the app resumes its sound and runs one recovery at a time", async () => {
  // An error from the sound code must not keep the app from handling the events that follow.
  sounds.suspendForBackground.mockImplementationOnce(() => {
    throw new Error("no audio");
  });
  send("appStateChange", { isActive: false });

  let fail = (_reason: Error) => {};
  // This promise stays pending until `fail` is called. The second event therefore arrives during a
  // recovery: the sound resumes twice, but only one recovery starts.
  recoverOnForeground.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  send("appStateChange", { isActive: true });
  send("appStateChange", { isActive: true });
  expect(sounds.resumeFromBackground).toHaveBeenCalledTimes(2);
  expect(recoverOnForeground).toHaveBeenCalledTimes(1);

  fail(new Error("still no network"));
  recoverOnForeground.mockResolvedValue(undefined);
  // The app learns of the failure only after pending promise callbacks have run, so the event is
  // sent again until a second recovery starts.
  await vi.waitFor(() => {
    send("appStateChange", { isActive: true });
    expect(recoverOnForeground).toHaveBeenCalledTimes(2);
  });
});

test("the back button goes back in the history, and closes the app at its start", async () => {
  const { setBackButtonHandler } = await import("./lifecycle");
  // A handler that returns true has dealt with the button: the app neither goes back nor closes,
  // although `canGoBack` is false.
  setBackButtonHandler(() => true);
  send("backButton", { canGoBack: false });
  setBackButtonHandler(() => false);
  send("backButton", { canGoBack: true });
  expect(history.back).toHaveBeenCalledTimes(1);
  expect(exitApp).not.toHaveBeenCalled();
  send("backButton", { canGoBack: false });
  expect(exitApp).toHaveBeenCalledTimes(1);
});

test("a link that was opened on the phone becomes the address of the page", () => {
  const opened: string[] = [];
  window.addEventListener("app-url-opened", ({ detail }) => opened.push(detail.url));
  send("appUrlOpen", { url: "https://game.test/game/AbCd1234?live" });
  send("appUrlOpen", { url: "https://elsewhere.test/game/AbCd1234" });
  // Only the link to the site's own host is passed on, reduced to its path and query.
  expect(opened).toEqual(["/game/AbCd1234?live"]);
  expect(pushState).toHaveBeenCalledExactlyOnceWith(null, "", "/game/AbCd1234?live");
});
