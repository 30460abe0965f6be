import { afterEach, expect, test, vi } from "vitest";
import { FakeServices, mintToken, refusal } from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";
// Looks at the page when it loads, and the fake one would not do.
import "lit";

afterEach(() => void vi.unstubAllGlobals());

async function load() {
  const { page } = openFakePage();
  vi.stubGlobal("customElements", { define() {} });
  // A half-typed name stands in the editor.
  const getElementById = () => ({ getCurrentUsername: () => "x", applyStoredUsername() {} });
  Object.assign(page, { getElementById });
  const heard: unknown[] = [];
  page.addEventListener("userMeResponse", (event) => heard.push((event as CustomEvent).detail));
  return {
    heard,
    ...(await import("./playerSession")),
    ...(await import("./resolveJoinPlayerName")),
  };
}

test("an account that was out of reach is found again", async () => {
  const session = await load();
  const userMe = { user: { phone: "+98" }, player: { publicId: "p" } };
  new FakeServices()
    .on("/auth/refresh", refusal(503))
    .on("/auth/guest/token", { jwt: await mintToken(3600, { level: "guest" }) })
    .on("/users/@me", userMe);
  await session.meetPlayer();
  await session.lookForAccount();
  expect(session.heard).toEqual([false]);

  new FakeServices().on("/auth/refresh", { jwt: await mintToken(3600) }).on("/users/@me", userMe);
  await session.lookForAccount();
  expect(session.heard).toEqual([false, userMe]);
});

test("others see a name that was saved, not one that is being typed", async () => {
  const { resolveJoinPlayerName } = await load();
  new FakeServices().on("/auth/refresh", refusal(401, "no_refresh_token"));
  localStorage.setItem("username", "Red Fox");
  expect(await resolveJoinPlayerName()).toBe("Red Fox");
});
