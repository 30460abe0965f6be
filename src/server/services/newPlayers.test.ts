/*
 * Checks on two routes that a limit applies to guests whom the server does not know yet. Of 121
 * new guests, 120 succeed and the last gets 429, but the first may then ask again.
 */
import { randomUUID } from "node:crypto";
import { expect, onTestFinished, test, vi } from "vitest";
import { openTestServer } from "../testing/openTestServer";

test.each([
  { path: "/wallet/daily-claim", method: "POST", body: undefined },
  {
    path: "/client-state/me/tutorial/core_v1",
    method: "PATCH",
    body: { status: "started", currentStep: 1 },
  },
])("new guests are limited at $path, known guests are not", async (service) => {
  const { path, method, body } = service;
  // Otherwise, a new minute could begin meanwhile.
  vi.useFakeTimers({ toFake: ["performance"] });
  onTestFinished(() => void vi.useRealTimers());
  const { backend, origin } = await openTestServer();
  const openGuest = async () => {
    const token = await backend.tokens.mint(randomUUID(), "guest", origin);
    const headers = { authorization: `Bearer ${token}` };
    const init = { method, headers, body: JSON.stringify(body) };
    return async () => (await fetch(origin + path, init)).status;
  };
  const guests = await Promise.all(Array.from({ length: 121 }, openGuest));
  // Asking one after another makes certain which guest is the one beyond the limit.
  for (const ask of guests.slice(0, 120)) expect(await ask()).toBe(200);
  expect(await guests[120]()).toBe(429);
  // Otherwise, the first guest's second claim would fall on the same day as the first.
  await backend.database.updateTable("wallets").set({ lastClaimOn: "2000-01-01" }).execute();
  expect(await guests[0]()).toBe(200);
});
