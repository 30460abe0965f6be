import type { Readable } from "node:stream";
import { Refusal } from "../../http/Refusal";

const megabyte = 1024 * 1024;
const maxBytes = { ofOne: 8 * megabyte, ofAddress: 32 * megabyte, together: 128 * megabyte };

/**
 * What players send lies in memory until somebody has read it. It counts as it comes: whoever
 * only says that there will be much keeps nobody out.
 */
export class Uploads {
  private readonly ofAddress = new Map<string, number>();
  private together = 0;

  /** Up to this length, a body always has room. */
  constructor(private readonly shortBytes: number) {}

  /** Keeps the body until the work on it is done. */
  async receive<Result>(
    stream: Readable,
    ipAddress: string,
    work: (body: Buffer) => Promise<Result>,
  ): Promise<Result> {
    const chunks: Buffer[] = [];
    let bytes = 0;
    try {
      for await (const chunk of stream.iterator({ destroyOnReturn: false })) {
        chunks.push(chunk);
        bytes += chunk.length;
        this.count(ipAddress, chunk.length);
        if (bytes > maxBytes.ofOne) throw new Refusal(413, "body_too_large", "This is too long.");
        if (bytes > this.shortBytes && this.isFull(ipAddress)) {
          throw new Refusal(503, "busy", "Too much is waiting. Try again in a minute.");
        }
      }
      return await work(Buffer.concat(chunks));
    } catch (error) {
      throw stream.errored ? new Refusal(400, "broken_off", "The end is missing.") : error;
    } finally {
      this.count(ipAddress, -bytes);
      // Browsers read no answer before they have sent everything.
      stream.resume();
    }
  }

  private isFull(ipAddress: string): boolean {
    const ofAddress = this.ofAddress.get(ipAddress) ?? 0;
    return this.together > maxBytes.together || ofAddress > maxBytes.ofAddress;
  }

  private count(ipAddress: string, bytes: number): void {
    this.together += bytes;
    const ofAddress = (this.ofAddress.get(ipAddress) ?? 0) + bytes;
    if (ofAddress > 0) this.ofAddress.set(ipAddress, ofAddress);
    else this.ofAddress.delete(ipAddress);
  }
}
