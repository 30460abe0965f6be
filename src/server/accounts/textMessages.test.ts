import { afterEach, expect, test, vi } from "vitest";
import { Log } from "../Log";
import { readSettings } from "../settings";
import { openTextMessages } from "./textMessages";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test("text messages are limited per hour", async () => {
  vi.useFakeTimers({ toFake: ["performance"] });
  const post = vi.fn(async () => new Response());
  vi.stubGlobal("fetch", post);
  const settings = readSettings({ TEXT_MESSAGE_URL: "https://texts.example" });
  const send = openTextMessages(settings, new Log(() => {}));
  const attack = () =>
    Promise.allSettled(Array.from({ length: 5000 }, () => send?.("+989121234567", "")));
  await attack();
  expect(post).toHaveBeenCalledTimes(3000);
  vi.advanceTimersByTime(3_600_000);
  await attack();
  expect(post).toHaveBeenCalledTimes(6000);
});
