/*
 * Downloads a map file as a blob, and treats error statuses and empty bodies as failures to
 * repeat.
 */
import { nativeHttpFetch } from "../../api/http/nativeHttpFetch";
import { wait } from "../../foundation/wait";

export async function fetchMapFileWithRetry(
  url: string,
  signal: AbortSignal,
  timeoutMs: number,
  retries: number,
): Promise<Blob> {
  for (let attempt = 1; ; attempt++) {
    if (signal.aborted) throw new DOMException("Aborted", "AbortError");
    try {
      const reply = await nativeHttpFetch(url, { signal, timeoutMs });
      if (!reply.ok) throw new Error(`Failed to prefetch ${url}: ${reply.status}`);
      const body = await reply.blob();
      if (body.size === 0) throw new Error(`Empty prefetch body: ${url}`);
      return body;
    } catch (error) {
      // With 2 retries there are three attempts, with waits of 500 and 1000 ms between them. An
      // abort ends the loop without another attempt.
      if (signal.aborted || attempt > retries) throw error;
      await wait(500 * attempt);
    }
  }
}
