import type { Readable } from "node:stream";
import { Refusal } from "../../http/Refusal";

const megabyte = 1024 * 1024;
const mostBytes = { ofOne: 8 * megabyte, ofLine: 32 * megabyte, together: 128 * megabyte };

/**
 * What players send lies in memory until somebody has read it. It counts as it comes: whoever
 * only says that there will be much keeps nobody out.
 */
export class Uploads {
  private readonly ofLine = new Map<string, number>();
  private together = 0;

  /** Up to this length, a body always has room. */
  constructor(private readonly shortBytes: number) {}

  /** Keeps the body until the work on it is done. */
  async receive<Result>(
    stream: Readable,
    line: string,
    work: (body: Buffer) => Promise<Result>,
  ): Promise<Result> {
    const chunks: Buffer[] = [];
    let bytes = 0;
    try {
      for await (const chunk of stream.iterator({ destroyOnReturn: false })) {
        chunks.push(chunk);
        bytes += chunk.length;
        this.count(line, chunk.length);
        if (bytes > mostBytes.ofOne) throw new Refusal(413, "body_too_large", "This is too long.");
        if (bytes > this.shortBytes && this.isFull(line)) {
          throw new Refusal(503, "busy", "Too much is waiting. Try again in a minute.");
        }
      }
      return await work(Buffer.concat(chunks));
    } catch (error) {
      throw stream.errored ? new Refusal(400, "broken_off", "The end is missing.") : error;
    } finally {
      this.count(line, -bytes);
      // Browsers read no answer before they have sent everything.
      stream.resume();
    }
  }

  private isFull(line: string): boolean {
    const ofLine = this.ofLine.get(line) ?? 0;
    return this.together > mostBytes.together || ofLine > mostBytes.ofLine;
  }

  private count(line: string, bytes: number): void {
    this.together += bytes;
    const ofLine = (this.ofLine.get(line) ?? 0) + bytes;
    if (ofLine > 0) this.ofLine.set(line, ofLine);
    else this.ofLine.delete(line);
  }
}
