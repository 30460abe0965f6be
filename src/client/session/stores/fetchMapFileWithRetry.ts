import { nativeHttpFetch } from "../../api/http/nativeHttpFetch";

export async function fetchMapFileWithRetry(
  url: string,
  signal: AbortSignal,
  timeoutMs: number,
  retries: number,
): Promise<Uint8Array<ArrayBuffer>> {
  for (let attempt = 1; ; attempt++) {
    if (signal.aborted) throw new DOMException("Aborted", "AbortError");
    try {
      const reply = await nativeHttpFetch(url, { signal, timeoutMs });
      if (!reply.ok) throw new Error(`Failed to prefetch ${url}: ${reply.status}`);
      const bytes = new Uint8Array(await reply.arrayBuffer());
      if (bytes.length === 0) throw new Error(`Empty prefetch body: ${url}`);
      return bytes;
    } catch (error) {
      if (signal.aborted || attempt > retries) throw error;
      await new Promise((resolve) => setTimeout(resolve, 500 * attempt));
    }
  }
}
