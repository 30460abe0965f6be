import type { Writable } from "node:stream";
import type { WebSocket } from "ws";
import type {
  ServerDesyncMessage,
  ServerMessage,
} from "../../../protocol/connection/serverMessages";
import { bigintReplacer } from "../../../protocol/match/gameRecord";
import type { CatchUp } from "../turns/CatchUp";

/** What a client may leave unread before it is dropped. It comes back and gets what it lacks. */
const maxUnreadBytes = 1024 * 1024;
/** The client itself takes the line for dead by then. */
const maxStandstillMs = 20_000;
/** Only a long answer can leave so much unread. */
const behindBytes = 32 * 1024;

/** The socket of one client. A slow one costs nobody else anything. */
export class Connection {
  wasSentDesync = false;
  /** Whose internet a player without an account uses. */
  guestIpAddress?: string;
  /** There is one while older turns are missing. Live ones come behind them. */
  catchUp?: CatchUp;
  private unreadBytes = 0;
  private lastTakenAt = 0;

  constructor(
    private readonly socket: WebSocket,
    /** What the socket writes to. */
    private readonly stream: Writable,
  ) {}

  send(message: ServerMessage): void {
    this.sendFrame(encodeMessage(message));
  }

  /** Sends what was encoded once for everybody: a whole frame, in one write. */
  sendFrame(frame: Buffer): void {
    this.dropIfStuck();
    if (!this.isOpen) return;
    this.stream.write(frame);
    this.unreadBytes = this.stream.writableLength;
  }

  sendTurn(frame: Buffer): void {
    if (this.catchUp) this.dropIfStuck();
    else this.sendFrame(frame);
  }

  private dropIfStuck(): void {
    const { writableLength } = this.stream;
    const now = performance.now();
    if (writableLength < this.unreadBytes || writableLength === 0) this.lastTakenAt = now;
    this.unreadBytes = writableLength;
    const isStandingStill = now - this.lastTakenAt > maxStandstillMs;
    if (isStandingStill || writableLength > maxUnreadBytes) this.socket.terminate();
  }

  /** Once: the client joins anew, over another connection. */
  sendDesync(message: ServerDesyncMessage): void {
    if (!this.wasSentDesync) this.send(message);
    this.wasSentDesync = true;
  }

  get isBehind(): boolean {
    return this.stream.writableLength > behindBytes;
  }

  get isOpen(): boolean {
    return this.socket.readyState === this.socket.OPEN;
  }

  /** The reason is a word that clients know. */
  close(code: number, reason: string): void {
    this.socket.close(code, reason);
  }
}

export function encodeMessage(message: ServerMessage): Buffer {
  return encodeFrame(JSON.stringify(message, bigintReplacer));
}

/** A text frame as it stands on the line. A server's frames have no mask. */
export function encodeFrame(text: string): Buffer {
  const length = Buffer.byteLength(text);
  const headLength = length < 126 ? 2 : length < 65_536 ? 4 : 10;
  const frame = Buffer.allocUnsafe(headLength + length);
  frame[0] = 0x81;
  if (headLength === 2) {
    frame[1] = length;
  } else if (headLength === 4) {
    frame[1] = 126;
    frame.writeUInt16BE(length, 2);
  } else {
    frame[1] = 127;
    frame.writeBigUInt64BE(BigInt(length), 2);
  }
  frame.write(text, headLength);
  return frame;
}
