/*
 * Checks which reason the ranked precheck gives in different situations, and in which order it
 * looks for them. `openPage` prepares a fake page, fake services and a signed-in player before it
 * imports the precheck. One test varies the answer about the player's active duel, the other
 * removes one obstacle after another.
 */
import { beforeEach, expect, test, vi } from "vitest";
import {
  errorResponse,
  FakeServices,
  mintToken,
  networkError,
} from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";

/**
 * The email is what links this account: the test that replaces `user` with an empty object gets
 * `linked_account`.
 */
const userMe = { user: { email: "a@b.c" }, player: { publicId: "p" } };
const commitmentPath = "/duels/challenges/active-commitment";

beforeEach(() => {
  for (const method of ["log", "warn"] as const) vi.spyOn(console, method).mockReturnValue();
  // Keeps the scheduled recovery from running after the test, when the fake page is gone.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
  };
});

async function openPage(config: Parameters<typeof openFakePage>[0] = {}) {
  const { page } = openFakePage(config);
  // Pretends that a match is running, so that no duel leads the player away.
  Object.assign(page, { body: { classList: { contains: () => true } } });
  // The error for the commitment is only a default. The first test replaces it, and the second is
  // refused before the precheck asks for it.
  const services = new FakeServices()
    .on("/users/@me", userMe)
    .on(commitmentPath, errorResponse(500));
  const { applyRuntimeAuthConfigAtBoot } = await import("../../api/config/loadServerConfig");
  applyRuntimeAuthConfigAtBoot();
  const { holdVerifiedToken } = await import("../../api/session/authState");
  holdVerifiedToken(await mintToken(7200));
  const { rankedMatchmakingPrecheck } = await import("./rankedMatchmakingPrecheck");
  return { services, rankedMatchmakingPrecheck };
}

// An explicit `blocksMatchmaking` outweighs `active` in both directions. An answer of unknown form
// lets the player search, while a failed request refuses, because a blocking duel can't be ruled
// out then.
test.each([
  ["no duel", { active: false }, "ok"],
  ["a duel that is starting", { active: true, status: "starting" }, "active_commitment"],
  [
    "a running duel that doesn't block the search",
    { active: true, status: "in_game", blocksMatchmaking: false },
    "ok",
  ],
  [
    "an inactive duel that still blocks the search",
    { active: false, blocksMatchmaking: true },
    "active_commitment",
  ],
  ["an unknown answer", { news: 1 }, "ok"],
  ["an error", errorResponse(503), "active_commitment_unavailable"],
  ["no network", networkError, "active_commitment_unavailable"],
])("a player with %s", async (_, commitment, expected) => {
  const { services, rankedMatchmakingPrecheck } = await openPage();
  services.on(commitmentPath, commitment);
  const check = await rankedMatchmakingPrecheck();
  expect(check.ok ? "ok" : check.reason).toBe(expected);
});

test("returns the first reason that prevents a search", async () => {
  const reasons: string[] = [];
  // In this mode ranked matchmaking counts as off until the capability is merged below, which
  // gives the reason `parity`.
  const { services, rankedMatchmakingPrecheck } = await openPage({ authMode: "self-host" });
  services.on("/users/@me", { ...userMe, user: {} });
  const { mergeParityCapabilities } = await import("../../foundation/page/runtimeConfig");
  const ask = async (validateUsername: () => boolean) => {
    const check = await rankedMatchmakingPrecheck({ validateUsername });
    reasons.push(check.ok ? "ok" : check.reason);
  };
  // The name is invalid as well, so the answer `offline` proves that the network is checked first.
  vi.stubGlobal("navigator", { onLine: false });
  await ask(() => false);
  vi.stubGlobal("navigator", { onLine: true });
  await ask(() => false);
  await ask(() => true);
  // Removes the third obstacle, so that only the missing linked account is left.
  mergeParityCapabilities({ rankedMatchmaking: true });
  await ask(() => true);
  expect(reasons).toEqual(["offline", "username", "parity", "linked_account"]);
});
