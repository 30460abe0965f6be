import type { Readable } from "node:stream";
import { HttpError } from "../../http/HttpError";
import { type IncomingData, SharedMemory } from "../../sharing/SharedMemory";

const megabyte = 1024 * 1024;
const maxBytes = { perUpload: 8 * megabyte, total: 128 * megabyte };

/** A request body that is being received, or that waits until it can be read. */
interface Upload extends IncomingData {
  chunks: Buffer[];
  refusal?: HttpError;
}

/** Limits the memory for long request bodies. */
export class Uploads {
  private readonly memory: SharedMemory;

  /** Bodies up to this length are never refused. */
  constructor(private readonly shortBytes: number) {
    this.memory = new SharedMemory(maxBytes.total, shortBytes);
  }

  /**
   * Calls `work` when the body is complete. The body counts until `takeBody` is called, which throws if
   * the upload was refused.
   */
  async receive<Result>(
    stream: Readable,
    network: string,
    work: (takeBody: () => Buffer, isShort: boolean) => Promise<Result>,
  ): Promise<Result> {
    const reason = "Too many uploads are waiting. Try again in a minute.";
    const drop = () => this.refuse(upload, new HttpError(503, "busy", reason));
    const upload: Upload = { network, chunks: [], bytes: 0, drop };
    const takeBody = () => {
      if (upload.refusal) throw upload.refusal;
      this.memory.free(upload);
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
      this.memory.free(upload);
    }
  }

  private add(upload: Upload, chunk: Buffer): void {
    upload.chunks.push(chunk);
    this.memory.grow(upload, chunk.length);
    if (upload.bytes > maxBytes.perUpload) {
      this.refuse(upload, new HttpError(413, "body_too_large", "The body is too long."));
    }
  }

  private refuse(upload: Upload, refusal: HttpError): void {
    upload.refusal = refusal;
    upload.chunks = [];
    this.memory.free(upload);
  }
}
