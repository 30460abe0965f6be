import type { Readable } from "node:stream";
import { HttpError } from "../../http/HttpError";

const megabyte = 1024 * 1024;
const maxBytes = { perUpload: 8 * megabyte, perAddress: 32 * megabyte, total: 128 * megabyte };

/**
 * Limits the memory for request bodies. Only received bytes count, so that a client cannot keep
 * others out by announcing a long body.
 */
export class Uploads {
  private readonly bytesOfAddress = new Map<string, number>();
  private totalBytes = 0;

  /** Bodies up to this length are never refused for lack of memory. */
  constructor(private readonly shortBytes: number) {}

  /** The body counts until the work on it is done. */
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
        if (bytes > maxBytes.perUpload)
          throw new HttpError(413, "body_too_large", "The body is too long.");
        if (bytes > this.shortBytes && this.isFull(ipAddress)) {
          throw new HttpError(503, "busy", "Too many uploads are waiting. Try again in a minute.");
        }
      }
      return await work(Buffer.concat(chunks));
    } catch (error) {
      throw stream.errored
        ? new HttpError(400, "broken_off", "The upload was interrupted.")
        : error;
    } finally {
      this.count(ipAddress, -bytes);
      // Browsers read no answer before they have sent the whole body.
      stream.resume();
    }
  }

  private isFull(ipAddress: string): boolean {
    const ofAddress = this.bytesOfAddress.get(ipAddress) ?? 0;
    return this.totalBytes > maxBytes.total || ofAddress > maxBytes.perAddress;
  }

  private count(ipAddress: string, bytes: number): void {
    this.totalBytes += bytes;
    const ofAddress = (this.bytesOfAddress.get(ipAddress) ?? 0) + bytes;
    if (ofAddress > 0) this.bytesOfAddress.set(ipAddress, ofAddress);
    else this.bytesOfAddress.delete(ipAddress);
  }
}
