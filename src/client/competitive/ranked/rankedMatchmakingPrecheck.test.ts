import { beforeEach, expect, test, vi } from "vitest";
import { FakeServices, mintToken, networkError, refusal } from "../../api/testing/FakeServices";
import { openFakePage } from "../../api/testing/fakePage";

const userMe = { user: { email: "a@b.c" }, player: { publicId: "p" } };
const commitmentPath = "/duels/challenges/active-commitment";

beforeEach(() => {
  for (const method of ["log", "warn"] as const) vi.spyOn(console, method).mockReturnValue();
  // The recovery that some of these ask for would run without a page.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
  };
});

async function openPage(config: Parameters<typeof openFakePage>[0] = {}) {
  const { page } = openFakePage(config);
  // In a match nobody is led back to a duel.
  Object.assign(page, { body: { classList: { contains: () => true } } });
  const services = new FakeServices().on("/users/@me", userMe).on(commitmentPath, refusal(500));
  const { applyRuntimeAuthConfigAtBoot } = await import("../../api/config/loadServerConfig");
  applyRuntimeAuthConfigAtBoot();
  const { holdVerifiedToken } = await import("../../api/session/authState");
  holdVerifiedToken(await mintToken(7200));
  const { rankedMatchmakingPrecheck } = await import("./rankedMatchmakingPrecheck");
  return { services, rankedMatchmakingPrecheck };
}

test.each([
  ["no duel", { active: false }, "ok"],
  ["a duel that begins", { active: true, status: "starting" }, "active_commitment"],
  [
    "a duel that does not bind",
    { active: true, status: "in_game", blocksMatchmaking: false },
    "ok",
  ],
  [
    "a duel that binds all the same",
    { active: false, blocksMatchmaking: true },
    "active_commitment",
  ],
  ["an answer of another kind", { news: 1 }, "ok"],
  ["an error", refusal(503), "active_commitment_unavailable"],
  ["no network", networkError, "active_commitment_unavailable"],
])("a player with %s", async (_, commitment, expected) => {
  const { services, rankedMatchmakingPrecheck } = await openPage();
  services.on(commitmentPath, commitment);
  const check = await rankedMatchmakingPrecheck();
  expect(check.ok ? "ok" : check.reason).toBe(expected);
});

test("names the first thing that is in the way", async () => {
  const reasons: string[] = [];
  const { services, rankedMatchmakingPrecheck } = await openPage({ authMode: "self-host" });
  services.on("/users/@me", { ...userMe, user: {} });
  const { mergeParityCapabilities } = await import("../../foundation/page/runtimeConfig");
  const ask = async (validateUsername: () => boolean) => {
    const check = await rankedMatchmakingPrecheck({ validateUsername });
    reasons.push(check.ok ? "ok" : check.reason);
  };
  vi.stubGlobal("navigator", { onLine: false });
  await ask(() => false);
  vi.stubGlobal("navigator", { onLine: true });
  await ask(() => false);
  await ask(() => true);
  mergeParityCapabilities({ rankedMatchmaking: true });
  await ask(() => true);
  expect(reasons).toEqual(["offline", "username", "parity", "linked_account"]);
});
