/*
 * Runs the player's session against fake services and records each `userMeResponse` event, since
 * these events are what the screens learn the account from. The cases cover an account service
 * that is down at first, a sign-in that overtakes the guest session, and the name used for a join.
 */
import { afterEach, expect, test, vi } from "vitest";
import { errorResponse, FakeServices, mintToken } from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";
// Lit reads the document when it loads, and would fail with the fake page.
import "lit";

afterEach(() => void vi.unstubAllGlobals());

async function load() {
  const { page } = openFakePage();
  // Lets the modules loaded below define their elements without a real registry.
  vi.stubGlobal("customElements", { define() {} });
  // The name field holds a name that is not typed to its end.
  const getElementById = () => ({ getCurrentUsername: () => "x", applyStoredUsername() {} });
  Object.assign(page, { getElementById });
  const announced: unknown[] = [];
  page.addEventListener("userMeResponse", (event) => announced.push((event as CustomEvent).detail));
  return {
    announced,
    ...(await import("./playerSession")),
    ...(await import("./resolveJoinPlayerName")),
  };
}

test("finds the account once its service can be reached again", async () => {
  const session = await load();
  const userMe = { user: { phone: "+98" }, player: { publicId: "p" } };
  // Only the refresh fails, so the player gets a guest session although an account may exist.
  new FakeServices()
    .on("/auth/refresh", errorResponse(503))
    .on("/auth/guest/token", { jwt: await mintToken(3600, { level: "guest" }) })
    .on("/users/@me", userMe);
  await session.loadPlayer();
  await session.retryAccount();
  // The retry announces nothing while the service is still down.
  expect(session.announced).toEqual([false]);

  new FakeServices().on("/auth/refresh", { jwt: await mintToken(3600) }).on("/users/@me", userMe);
  await session.retryAccount();
  expect(session.announced).toEqual([false, userMe]);
});

test("shows the account of a player who signs in before the guest session has arrived", async () => {
  const session = await load();
  const { holdVerifiedToken } = await import("../../api/session/authState");
  const userMe = { user: { phone: "+98" }, player: { publicId: "p" } };
  const jwt = await mintToken(3600);
  // Signs the player in while the guest token is still on its way, so the account is there before
  // the request for the guest session ends.
  const answerLate = async () => {
    holdVerifiedToken(jwt);
    return { jwt: await mintToken(3600, { level: "guest" }) };
  };
  new FakeServices()
    .on("/auth/refresh", errorResponse(401, "no_refresh_token"))
    .on("/auth/guest/token", answerLate)
    .on("/users/@me", userMe);
  await session.loadPlayer();
  expect(session.announced).toEqual([userMe]);
});

test("joins with the saved name, not with one that is being typed", async () => {
  const { resolveJoinPlayerName } = await load();
  new FakeServices().on("/auth/refresh", errorResponse(401, "no_refresh_token"));
  // Differs from the "x" in the name field, so the result shows which of the two was used.
  localStorage.setItem("username", "Red Fox");
  expect(await resolveJoinPlayerName()).toBe("Red Fox");
});
