/*
 * Sends a request through the phone's HTTP plugin if there is one, and through `fetch` otherwise.
 * One signal joins the time limit with the caller's own signal on both paths. Plugin replies
 * become a standard `Response` and plugin failures a `TypeError`, as with `fetch`, so callers can
 * handle both paths alike.
 */
import { isNativePlatform, type NativeHttp, phonePlugin } from "../../foundation/page/phoneBridge";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { abortAfter } from "../../foundation/timeLimit";

export interface TimedRequest extends RequestInit {
  timeoutMs?: number;
}

/**
 * A request with a time limit. The phone app uses its native HTTP client, because its web view
 * would block responses from another origin.
 */
export async function nativeHttpFetch(
  url: string,
  { timeoutMs = 8000, ...request }: TimedRequest = {},
): Promise<Response> {
  const signal = abortAfter(timeoutMs, request.signal);
  const http = isAppMode() && isNativePlatform() ? phonePlugin("Http") : undefined;
  if (!http) return fetch(url, { ...request, signal });
  // A signal that has already aborted sends no further event, so without this check the request
  // would go out and the race would miss the abort.
  signal.throwIfAborted();
  // The plugin doesn't get the signal. An abort ends the wait, but doesn't cancel the native
  // request.
  return Promise.race([sendNatively(http, url, request), rejectionOf(signal)]);
}

async function sendNatively(http: NativeHttp, url: string, request: RequestInit) {
  // `Headers` accepts each form that a request may use and gives lower-case names, from which a
  // plain object is made for the plugin.
  const headers = Object.fromEntries(new Headers(request.headers));
  const reply = await http
    .request({
      url,
      method: (request.method ?? "GET").toUpperCase(),
      ...(Object.keys(headers).length > 0 && { headers }),
      data: request.body ?? undefined,
      responseType: "arraybuffer",
    })
    .catch((cause: unknown) => {
      throw new TypeError("Failed to fetch", { cause });
    });
  // `new Response` would replace a missing status by 200.
  if (!reply.status) throw new TypeError("Failed to fetch");
  const hasBody = !statusesWithoutBody.has(reply.status);
  return new Response(hasBody ? nativeBodyToArrayBuffer(reply.data) : null, {
    status: reply.status,
    statusText: String(reply.status),
    headers: reply.headers,
  });
}

/** With these statuses, `new Response` throws even if the body is empty. */
const statusesWithoutBody = new Set([204, 205, 304]);

function rejectionOf(signal: AbortSignal): Promise<never> {
  return new Promise((_, reject) => {
    signal.addEventListener("abort", () => reject(signal.reason), { once: true });
  });
}

export function nativeBodyToArrayBuffer(body: unknown): ArrayBuffer {
  if (body instanceof ArrayBuffer) return body;
  if (ArrayBuffer.isView(body)) {
    // `slice` copies just the viewed range. Without it, `buffer` would be the whole underlying
    // buffer, including bytes outside the view.
    return new Uint8Array(body.buffer, body.byteOffset, body.byteLength).slice().buffer;
  }
  // Text counts as base64 if `atob` accepts it, and is encoded as UTF-8 only if `atob` throws.
  if (typeof body === "string") return (base64Bytes(body) ?? utf8Bytes(body)).buffer;
  if (typeof body === "object" && body !== null) return utf8Bytes(JSON.stringify(body)).buffer;
  return new ArrayBuffer(0);
}

function base64Bytes(text: string): Uint8Array<ArrayBuffer> | null {
  try {
    // `atob` returns one character per byte, with codes from 0 to 255, so each code fits into one
    // array element.
    return Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
  } catch {
    return null;
  }
}

function utf8Bytes(text: string): Uint8Array<ArrayBuffer> {
  return new Uint8Array(new TextEncoder().encode(text));
}
