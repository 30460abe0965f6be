import { beforeEach, expect, test, vi } from "vitest";
import { FakeServices, mintToken, refusal } from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";
// Looks at the page when it loads, and the fake one would not do.
import "lit";

const userMe = { user: { phone: "+98" }, player: { publicId: "p" } };
let services: FakeServices;
let reload: () => void;
const alert = vi.fn();

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval", "setTimeout", "clearTimeout"] });
  reload = openFakePage().location.replace;
  vi.stubGlobal("alert", alert.mockReset());
  // Every test loads the elements anew.
  vi.stubGlobal("customElements", { define() {} });
  services = new FakeServices().on("/users/@me", userMe);
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

async function openWithToken() {
  const { TokenLoginModal } = await import("./TokenLoginModal");
  const modal = new TokenLoginModal();
  modal.openWithToken("abc");
  return modal;
}

const attempts = () => services.requestsTo("/auth/token-login").length;

/** Ticks, and lets the answers arrive. */
async function waitSeconds(seconds: number) {
  for (let second = 0; second < seconds; second++) {
    await vi.advanceTimersByTimeAsync(1000);
    await new Promise((resolve) => setImmediate(resolve));
  }
}

test("signs in at the second try and then reloads the page", async () => {
  services.on("/auth/token-login", refusal(400), { jwt: await mintToken(3600) });
  await openWithToken();
  await waitSeconds(6);
  expect([attempts(), vi.mocked(reload).mock.calls.length]).toEqual([2, 0]);
  await waitSeconds(1);
  expect(reload).toHaveBeenCalledOnce();
});

test("gives up after four tries", async () => {
  services.on("/auth/token-login", refusal(400));
  const modal = await openWithToken();
  alert.mockImplementation(() => expect(modal.isModalOpen).toBe(false));
  await waitSeconds(14);
  expect([attempts(), modal.isModalOpen]).toEqual([4, true]);
  await waitSeconds(10);
  expect([attempts(), alert.mock.calls.length]).toEqual([4, 1]);
});

test("a sign-in that succeeds after it was closed leaves the page in peace", async () => {
  let answer = (_: object) => {};
  services.on("/auth/token-login", () => new Promise((resolve) => (answer = resolve)));
  const modal = await openWithToken();
  const heard = vi.fn();
  document.addEventListener("userMeResponse", ({ detail }) => heard(detail));
  await waitSeconds(3);
  modal.close();
  answer({ jwt: await mintToken(3600) });
  await vi.waitFor(() => expect(heard).toHaveBeenCalledExactlyOnceWith(userMe));
  await waitSeconds(5);
  expect([attempts(), vi.mocked(reload).mock.calls.length]).toEqual([1, 0]);
});
