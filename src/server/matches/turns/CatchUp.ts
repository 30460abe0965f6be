import { turnsTextChecksum } from "../../../protocol/match/turnsChecksum";
import type { TurnLog } from "./TurnLog";

/** A slow phone line has it through before the page takes the line for dead. */
const shortLength = 32 * 1024;
const mostLength = 4 * shortLength;
/** Whoever has a piece by then can take longer ones. */
const quickMs = 500;

/**
 * Brings one client to the newest turn. What does not fit into the first list follows in
 * pieces, each of which waits until the client has the last one.
 */
export class CatchUp {
  /** The first piece has a single turn: it comes at once, and says that more are missing. */
  private length = 0;
  private pieces = 0;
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
  take(length = shortLength): string {
    const { turns, nextTurn } = this.log.list(this.nextTurn, length);
    this.nextTurn = nextTurn;
    return turns;
  }

  /** The message with the next piece. */
  takePiece(): string {
    const turns = this.take(this.length);
    const { isDone, nextTurn } = this;
    const checksum = turnsTextChecksum(turns);
    this.sentAt = performance.now();
    return `{"type":"rejoin_chunk","seq":${this.pieces++},"last":${isDone},"checksum":"${checksum}","turns":${turns},"nextTurn":${nextTurn}}`;
  }

  /** Whether the client has all that was sent, and waits for more. */
  acknowledge(seq: number): boolean {
    if (seq !== this.pieces - 1) return false;
    const isQuick = performance.now() - this.sentAt < quickMs;
    const longer = isQuick ? Math.min(2 * this.length, mostLength) : 0;
    this.length = Math.max(shortLength, longer);
    return true;
  }
}
