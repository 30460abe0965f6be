import { Refusal } from "./Refusal";
import type { Handler } from "./Router";

/**
 * Keeps one line to the internet from asking all day long. Whole towns of phones share
 * one, so the limit is far above what a single player needs.
 */
export function limited(perMinute: number, handler: Handler): Handler {
  let counts = new Map<string, number>();
  let end = 0;
  return (request, params) => {
    const now = performance.now();
    if (now >= end) {
      counts = new Map();
      end = now + 60_000;
    }
    const count = (counts.get(request.line) ?? 0) + 1;
    counts.set(request.line, count);
    if (count > perMinute) {
      const headers = { "retry-after": String(Math.ceil((end - now) / 1000)) };
      throw new Refusal(429, "rate_limited", "Too many requests. Try again in a minute.", headers);
    }
    return handler(request, params);
  };
}
