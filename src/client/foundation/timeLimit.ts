/**
 * Returns a signal that aborts together with the given one, or after the timeout. The timer is
 * never stopped, because reading a response's body can also hang. A finished request ignores it.
 */
export function abortAfter(timeoutMs: number, signal?: AbortSignal | null): AbortSignal {
  const controller = new AbortController();
  if (signal?.aborted) controller.abort(signal.reason);
  signal?.addEventListener("abort", () => controller.abort(signal.reason), { once: true });
  setTimeout(
    () => controller.abort(new DOMException(`Timed out after ${timeoutMs} ms`, "TimeoutError")),
    timeoutMs,
  );
  return controller.signal;
}
