/*
 * Checks the hourly limits of text messages by counting calls of a stubbed `fetch`, while a faked
 * `performance` clock lets an hour pass at once.
 */
import { afterEach, expect, test, vi } from "vitest";
import { Log } from "../Log";
import { readSettings } from "../settings";
import { openTextMessages } from "./textMessages";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("text messages are limited per hour, with a reserve for phones with an account", async () => {
  vi.useFakeTimers({ toFake: ["performance"] });
  const post = vi.fn(async () => new Response());
  vi.stubGlobal("fetch", post);
  const settings = readSettings({ TEXT_MESSAGE_URL: "https://texts.example" });
  const send = openTextMessages(settings, new Log(() => {}));
  // 5000 exceeds both limits together. Refused messages reject, hence `allSettled`.
  const ask = (hasAccount: boolean) =>
    Promise.allSettled(Array.from({ length: 5000 }, () => send?.("+989121234567", "", hasAccount)));
  await ask(false);
  expect(post).toHaveBeenCalledTimes(3000);
  // The general limit is used up, so these 1000 come from the reserve.
  await ask(true);
  expect(post).toHaveBeenCalledTimes(4000);
  vi.advanceTimersByTime(3_600_000);
  await ask(false);
  expect(post).toHaveBeenCalledTimes(7000);
});
