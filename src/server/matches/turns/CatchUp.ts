import { turnsTextChecksum } from "../../../protocol/match/turnsChecksum";
import type { TurnLog } from "./TurnLog";

/** In characters. Even a slow phone receives this much before the page closes the socket. */
const shortLength = 32 * 1024;
const maxLength = 4 * shortLength;
/** A client that acknowledges a chunk within this time gets longer chunks. */
const quickMs = 500;

/**
 * Gives a client all turns that it lacks. Turns that do not fit into the start message follow in
 * chunks. Each chunk waits until the client has acknowledged the one before.
 */
export class CatchUp {
  /** With 0, the first chunk has a single turn. It arrives fast, and says whether more follow. */
  private chunkLength = 0;
  private chunks = 0;
  /** The number of the latest chunk, until the client acknowledges it. */
  private unacknowledged?: number;
  private sentAt = 0;

  constructor(
    private readonly turnLog: TurnLog,
    private nextTurn: number,
  ) {}

  /** Whether the client has been given all turns up to now. */
  get isDone(): boolean {
    return this.nextTurn >= this.turnLog.length;
  }

  /** Returns the next turns as a JSON list. */
  async take(length = shortLength): Promise<string> {
    const { turns, nextTurn } = await this.turnLog.list(this.nextTurn, length);
    this.nextTurn = nextTurn;
    return turns;
  }

  takeChunk(): Promise<string> {
    return this.take(this.chunkLength);
  }

  /** The message with the turns of `takeChunk`. */
  encodeChunk(turns: string): string {
    const { isDone, nextTurn } = this;
    const checksum = turnsTextChecksum(turns);
    this.sentAt = performance.now();
    this.unacknowledged = this.chunks++;
    return `{"type":"rejoin_chunk","seq":${this.unacknowledged},"last":${isDone},"checksum":"${checksum}","turns":${turns},"nextTurn":${nextTurn}}`;
  }

  /** Returns true when the client is ready for the next chunk. */
  acknowledge(seq: number): boolean {
    if (seq !== this.unacknowledged) return false;
    this.unacknowledged = undefined;
    const isQuick = performance.now() - this.sentAt < quickMs;
    const longer = isQuick ? Math.min(2 * this.chunkLength, maxLength) : 0;
    this.chunkLength = Math.max(shortLength, longer);
    return true;
  }
}
