/*
 * Runs the sign-in window against fake services, a fake page and fake timers, and checks when it
 * tries, gives up and reloads. Each test sets the answers of the login endpoint, opens the window
 * with a token and then moves the clock in seconds.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { errorResponse, FakeServices, mintToken } from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";
// Lit reads the document when it loads, and needs more than the fake page offers.
import "lit";

const userMe = { user: { phone: "+98" }, player: { publicId: "p" } };
let services: FakeServices;
let reload: () => void;
const alert = vi.fn();

beforeEach(() => {
  // Leaves setImmediate real, because waitSeconds uses it to let pending answers arrive between
  // two steps of the fake clock.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval", "setTimeout", "clearTimeout"] });
  reload = openFakePage().location.replace;
  vi.stubGlobal("alert", alert.mockReset());
  // Every test loads the modules again, which would define the same elements twice.
  vi.stubGlobal("customElements", { define() {} });
  services = new FakeServices().on("/users/@me", userMe);
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

async function openWithToken() {
  // The import waits until the stubs are in place, since loading the module defines its element at
  // once.
  const { TokenLoginModal } = await import("./TokenLoginModal");
  const modal = new TokenLoginModal();
  modal.openWithToken("abc");
  return modal;
}

const attempts = () => services.requestsTo("/auth/token-login").length;

/** Advances the timers, and lets the fake services answer. */
async function waitSeconds(seconds: number) {
  for (let second = 0; second < seconds; second++) {
    await vi.advanceTimersByTimeAsync(1000);
    await new Promise((resolve) => setImmediate(resolve));
  }
}

test("signs in at the second attempt and then reloads the page", async () => {
  services.on("/auth/token-login", errorResponse(400), { jwt: await mintToken(3600) });
  await openWithToken();
  // Attempts fall at seconds 3 and 6. The second succeeds, and the reload follows one second
  // later, at 7.
  await waitSeconds(6);
  expect([attempts(), vi.mocked(reload).mock.calls.length]).toEqual([2, 0]);
  await waitSeconds(1);
  expect(reload).toHaveBeenCalledOnce();
});

test("gives up after four attempts", async () => {
  services.on("/auth/token-login", errorResponse(400));
  const modal = await openWithToken();
  // Checks the order: the window must be closed by the time the alert appears.
  alert.mockImplementation(() => expect(modal.isModalOpen).toBe(false));
  // Attempts fall at 3, 6, 9 and 12 seconds, so the window is still open at 14. The tick at 15
  // gives up.
  await waitSeconds(14);
  expect([attempts(), modal.isModalOpen]).toEqual([4, true]);
  await waitSeconds(10);
  expect([attempts(), alert.mock.calls.length]).toEqual([4, 1]);
});

test("does not reload the page if the player has closed the window before the answer", async () => {
  // Holds the request open until the test calls answer, so that the window can close in between.
  let answer = (_: object) => {};
  services.on("/auth/token-login", () => new Promise((resolve) => (answer = resolve)));
  const modal = await openWithToken();
  const onUserMe = vi.fn();
  document.addEventListener("userMeResponse", ({ detail }) => onUserMe(detail));
  await waitSeconds(3);
  modal.close();
  answer({ jwt: await mintToken(3600) });
  await vi.waitFor(() => expect(onUserMe).toHaveBeenCalledExactlyOnceWith(userMe));
  await waitSeconds(5);
  expect([attempts(), vi.mocked(reload).mock.calls.length]).toEqual([1, 0]);
});
