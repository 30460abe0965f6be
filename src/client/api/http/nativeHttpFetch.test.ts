/*
 * Checks the native path of `nativeHttpFetch` against a fake phone plugin: how replies become a
 * `Response`, and how a request fails or ends early. The tests share one mock, and those that use
 * it set its reply before they send a request.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { NativeHttpReply, NativeHttpRequest } from "../../foundation/page/phoneBridge";
import { openFakePage } from "../testing/fakePage";

const request = vi.fn<(request: NativeHttpRequest) => Promise<NativeHttpReply>>();

beforeEach(() => {
  openFakePage();
  vi.stubGlobal("phoneBridge", { platform: "ios", plugins: { Http: { request } } });
});

/**
 * Imports the module inside the test, after `beforeEach` has set up the page and the bridge.
 */
const load = async () => (await import("./nativeHttpFetch")).nativeHttpFetch;
/**
 * A view of bytes 1 and 2 in a 4-byte buffer. Converting the whole buffer by mistake would give
 * "xhix" instead of "hi".
 */
const bytes = new TextEncoder().encode("xhix").subarray(1, 3);

test.each([
  ["base64", { status: 200, data: btoa("hi") }, "hi"],
  ["plain text", { status: 200, data: "سلام" }, "سلام"],
  ["a part of a buffer", { status: 200, data: bytes }, "hi"],
  ["an object", { status: 404, data: { a: 1 } }, '{"a":1}'],
  ["an empty text", { status: 204, data: "" }, ""],
  ["no data", { status: 304 }, ""],
])("reads a reply of the phone's HTTP client with %s", async (_, reply, text) => {
  request.mockResolvedValue(reply);
  const response = await (await load())("https://game.test/x", { method: "delete", body: "b" });
  expect(response.status).toBe(reply.status);
  expect(await response.text()).toBe(text);
  expect(request).toHaveBeenLastCalledWith(
    expect.objectContaining({ url: "https://game.test/x", method: "DELETE", data: "b" }),
  );
});

test("a reply without a status is a failure", async () => {
  request.mockResolvedValue(JSON.parse('{"data":"aGk="}'));
  await expect((await load())("https://game.test/x")).rejects.toThrow("Failed to fetch");
});

test("a request ends after its time limit, or when its caller aborts it", async () => {
  vi.useFakeTimers();
  const nativeHttpFetch = await load();
  // This promise never settles, so only the signal can end the requests.
  request.mockReturnValue(new Promise(() => {}));
  const controller = new AbortController();
  // The outcomes are collected before the abort, so neither rejection is left without a handler.
  const outcomes = Promise.allSettled([
    nativeHttpFetch("https://game.test/x"),
    nativeHttpFetch("https://game.test/x", { signal: controller.signal }),
  ]);
  // The abort comes before the clock moves, so the second request ends with the caller's reason
  // and not with the time limit of 8000 ms.
  controller.abort();
  await vi.advanceTimersByTimeAsync(8000);
  expect(await outcomes).toMatchObject([
    { reason: { name: "TimeoutError" } },
    { reason: { name: "AbortError" } },
  ]);
  vi.useRealTimers();
});
