/**
 * Aborts with the given signal, or after the time. It is never called off: a body
 * that stops half-way has to fail as well, and a finished request does not mind.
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
