import type { Writable } from "node:stream";
import type { WebSocket } from "ws";
import type {
  ServerDesyncMessage,
  ServerMessage,
} from "../../../protocol/connection/serverMessages";
import { bigintReplacer } from "../../../protocol/match/gameRecord";
import type { Client } from "../../http/Client";
import type { CatchUp } from "../turns/CatchUp";

/** A client that leaves more unread is disconnected. It can rejoin. */
const maxUnreadBytes = 1024 * 1024;
/** Clients, too, give up a silent socket after this time. */
const maxStandstillMs = 20_000;
/** Only lists of old turns can leave more than this unread. */
const behindBytes = 32 * 1024;

/** The socket of a client, which closes before unread messages fill the memory. */
export class Connection {
  wasSentDesync = false;
  /** Defined while the client lacks older turns. It gets the new turns after them. */
  catchUp?: CatchUp;
  private unreadBytes = 0;
  private lastReadAt = 0;

  constructor(
    private readonly socket: WebSocket,
    /** The TCP socket below the WebSocket. */
    private readonly stream: Writable,
    readonly client: Pick<Client, "ask">,
  ) {}

  send(message: ServerMessage): void {
    this.sendFrame(encodeMessage(message));
  }

  /** Takes a frame of `encodeFrame`, which many clients can share. */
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
    if (writableLength < this.unreadBytes || writableLength === 0) this.lastReadAt = now;
    this.unreadBytes = writableLength;
    const isStandingStill = now - this.lastReadAt > maxStandstillMs;
    if (isStandingStill || writableLength > maxUnreadBytes) this.socket.terminate();
  }

  /** Sends only the first desync. The client then rejoins over another connection. */
  sendDesync(message: ServerDesyncMessage): void {
    if (!this.wasSentDesync) this.send(message);
    this.wasSentDesync = true;
  }

  /** For a page that has run turns which the server does not know. The page joins again, from turn 0. */
  beginAgain(turn: number): void {
    const hashes = {
      correctHash: 0,
      clientsWithCorrectHash: 0,
      totalActiveClients: 0,
      yourHash: 0,
    };
    this.sendDesync({ type: "desync", turn, ...hashes, recoverable: true });
  }

  get isBehind(): boolean {
    return this.stream.writableLength > behindBytes;
  }

  get isOpen(): boolean {
    return this.socket.readyState === this.socket.OPEN;
  }

  /** Clients react to the reason, so they have to know it. */
  close(code: number, reason: string): void {
    this.socket.close(code, reason);
  }
}

export function encodeMessage(message: ServerMessage): Buffer {
  return encodeFrame(JSON.stringify(message, bigintReplacer));
}

/** A complete text frame of the WebSocket protocol. Frames of a server have no mask. */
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
