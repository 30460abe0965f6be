import { turnsTextChecksum } from "../../../protocol/match/turnsChecksum";
import type { TurnLog } from "./TurnLog";

/** Slow phone lines carry such a list before the page takes the line for dead. */
const shortLength = 32 * 1024;
const maxLength = 4 * shortLength;
/** A client that has a piece by then can take longer pieces. */
const quickMs = 500;

/**
 * Brings a client to the newest turn. Turns that do not fit into the first list follow in pieces.
 * Each piece waits until the client has the last one.
 */
export class CatchUp {
  /** The first piece has a single turn. So it comes at once and says whether more turns follow. */
  private length = 0;
  private pieces = 0;
  /** The piece that the client does not have yet. */
  private awaited?: number;
  private sentAt = 0;

  constructor(
    private readonly log: TurnLog,
    private nextTurn: number,
  ) {}

  /** Nothing is missing, until there is another turn. */
  get isDone(): boolean {
    return this.nextTurn >= this.log.length;
  }

  /** The next turns, as a list. */
  async take(length = shortLength): Promise<string> {
    const { turns, nextTurn } = await this.log.list(this.nextTurn, length);
    this.nextTurn = nextTurn;
    return turns;
  }

  takePiece(): Promise<string> {
    return this.take(this.length);
  }

  /** Gives the message that brings these turns. */
  encodePiece(turns: string): string {
    const { isDone, nextTurn } = this;
    const checksum = turnsTextChecksum(turns);
    this.sentAt = performance.now();
    this.awaited = this.pieces++;
    return `{"type":"rejoin_chunk","seq":${this.awaited},"last":${isDone},"checksum":"${checksum}","turns":${turns},"nextTurn":${nextTurn}}`;
  }

  /** Whether the client has all that was sent, and waits for more. */
  acknowledge(seq: number): boolean {
    if (seq !== this.awaited) return false;
    this.awaited = undefined;
    const isQuick = performance.now() - this.sentAt < quickMs;
    const longer = isQuick ? Math.min(2 * this.length, maxLength) : 0;
    this.length = Math.max(shortLength, longer);
    return true;
  }
}
