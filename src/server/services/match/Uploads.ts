import type { Readable } from "node:stream";
import { maxByValue } from "../../../simulation/basics/maxByValue";
import { HttpError } from "../../http/HttpError";

const megabyte = 1024 * 1024;
const maxBytes = { perUpload: 8 * megabyte, total: 128 * megabyte };
/** Each received chunk takes about this much memory, even if it is shorter. */
const minChunkBytes = 500;

/** A request body that is being received, or that waits until it can be read. */
interface Upload {
  ipAddress: string;
  chunks: Buffer[];
  bytes: number;
  refusal?: HttpError;
}

/**
 * Limits the memory for long request bodies. Only received bytes count, so that a client cannot keep
 * others out by announcing a long body.
 */
export class Uploads {
  /** The uploads that are longer than `shortBytes`, the oldest first. */
  private readonly long = new Set<Upload>();
  private longBytes = 0;

  /** Bodies up to this length are never refused. */
  constructor(private readonly shortBytes: number) {}

  /**
   * Calls `work` when the body is complete. The body counts until `takeBody` is called, which throws if
   * the upload was refused.
   */
  async receive<Result>(
    stream: Readable,
    ipAddress: string,
    work: (takeBody: () => Buffer, isShort: boolean) => Promise<Result>,
  ): Promise<Result> {
    const upload: Upload = { ipAddress, chunks: [], bytes: 0 };
    const takeBody = () => {
      if (upload.refusal) throw upload.refusal;
      this.remove(upload);
      return Buffer.concat(upload.chunks.splice(0));
    };
    try {
      // Browsers read no answer before they have sent the whole body, even if it is refused.
      for await (const chunk of stream) {
        if (!upload.refusal) this.add(upload, chunk);
      }
      return await work(takeBody, upload.bytes <= this.shortBytes);
    } catch (error) {
      throw stream.errored
        ? new HttpError(400, "broken_off", "The upload was interrupted.")
        : error;
    } finally {
      this.remove(upload);
    }
  }

  private add(upload: Upload, chunk: Buffer): void {
    upload.chunks.push(chunk);
    const bytes = Math.max(chunk.length, minChunkBytes);
    upload.bytes += bytes;
    if (upload.bytes <= this.shortBytes) return;
    this.longBytes += this.long.has(upload) ? bytes : upload.bytes;
    this.long.add(upload);
    if (upload.bytes > maxBytes.perUpload) {
      this.refuse(upload, new HttpError(413, "body_too_large", "The body is too long."));
    }
    if (this.longBytes > maxBytes.total) this.makeRoom();
  }

  /**
   * Refuses an upload of the IP address that uses the most memory: the oldest, since a few that never
   * end would otherwise keep out all later ones. But none that is much shorter than the others, since
   * that is how uploads over slow lines look beside those of a fast neighbour.
   */
  private makeRoom(): void {
    const used = new Map<string, number>();
    for (const { ipAddress, bytes } of this.long) {
      used.set(ipAddress, (used.get(ipAddress) ?? 0) + bytes);
    }
    const busiest = maxByValue(used);
    const uploads = [...this.long].filter(({ ipAddress }) => ipAddress === busiest);
    const averageBytes = uploads.reduce((sum, { bytes }) => sum + bytes, 0) / uploads.length;
    const oldest = uploads.find(({ bytes }) => bytes >= averageBytes / 2);
    const reason = "Too many uploads are waiting. Try again in a minute.";
    if (oldest) this.refuse(oldest, new HttpError(503, "busy", reason));
  }

  private refuse(upload: Upload, refusal: HttpError): void {
    upload.refusal = refusal;
    upload.chunks = [];
    this.remove(upload);
  }

  private remove(upload: Upload): void {
    if (this.long.delete(upload)) this.longBytes -= upload.bytes;
  }
}
