/*
 * Accepts WebSockets on paths made of a w and digits, and ties each of them to at most one match.
 * Joins and rejoins wait for each other in a chain of promises: a token becomes a player id, the
 * id and the match give a seat. Every other valid message goes straight to the match, and is
 * dropped as long as there is no seat. When the socket closes, the match hears that the seat has
 * lost this connection.
 */
import type { IncomingMessage } from "node:http";
import type { WebSocket } from "ws";
import {
  type ClientJoinMessage,
  type ClientMessage,
  ClientMessageSchema,
  type ClientRejoinMessage,
} from "../../protocol/connection/clientMessages";
import { playerOf } from "../accounts/playerOf";
import type { Sockets } from "../http/Sockets";
import { originOf } from "../http/sender";
import type { Backend } from "../services/Backend";
import type { Match } from "./Match";
import { Connection } from "./seats/Connection";
import type { Seat } from "./seats/Seat";
import type { Entrant } from "./seats/Seats";

const joinWithinMs = 15_000;
const mostMessagesInSecond = 500;
const mostOrderLength = 8192;

export function addGameSocket(sockets: Sockets, backend: Backend): void {
  sockets.on(/^\/w\d+\/?$/, (socket, message) => new Visit(socket, message, backend));
}

/** What one socket has to do with a match: from the player's token to the last order. */
class Visit {
  private readonly connection: Connection;
  private readonly joinTimer: NodeJS.Timeout;
  private match?: Match;
  private seat?: Seat;
  /**
   * Two joins in quick succession must not take seats at the same time, so each waits for the one
   * before. As `enter` catches its errors, a failed join does not block the next.
   */
  private entering = Promise.resolve();
  private second = 0;
  private messagesInSecond = 0;

  constructor(
    socket: WebSocket,
    private readonly request: IncomingMessage,
    private readonly backend: Backend,
  ) {
    this.connection = new Connection(socket, request.socket);
    // Messages alone do not stop this timer: it runs until a valid token and a known match are
    // found.
    this.joinTimer = setTimeout(() => socket.close(1008, "no join"), joinWithinMs);
    socket.on("message", (data) => this.read(String(data)));
    socket.on("close", (code) => {
      clearTimeout(this.joinTimer);
      if (this.seat) this.match?.leave(this.seat, this.connection, code === 1000);
    });
  }

  private read(text: string): void {
    if (!this.connection.isOpen) return;
    // Counts before parsing, so that unreadable messages add to the number, too.
    if (this.isFlood()) {
      this.connection.close(1013, "reconnect_rate_limited");
      return;
    }
    const message = parseMessage(text);
    if (message?.type === "join" || message?.type === "rejoin") {
      this.entering = this.entering.then(() => this.enter(message));
    } else if (message && this.match && this.seat) {
      this.match.receive(this.seat, this.connection, message);
    }
  }

  private async enter(message: ClientJoinMessage | ClientRejoinMessage): Promise<void> {
    try {
      const { matches, settings } = this.backend;
      const origin = originOf(this.request, settings);
      const persistentId = await playerOf(message.token, origin, this.backend);
      if (!persistentId) {
        this.connection.close(1002, "invalid token");
        return;
      }
      const match = matches.find(message.gameID);
      if (!match) {
        this.connection.close(1002, await matches.whyMissing(message.gameID));
        return;
      }
      // One socket is for one match, and whoever has left meanwhile takes no seat.
      if (!this.connection.isOpen || (this.match && this.match !== match)) return;
      clearTimeout(this.joinTimer);
      // Set before the seat is there, so the socket stays bound to this match even if it gets no
      // seat.
      this.match = match;
      this.seat =
        message.type === "rejoin"
          ? await match.comeBack(persistentId, this.connection, message.lastTurn)
          : await match.enter(await this.entrant(persistentId, message), this.connection);
    } catch (error) {
      this.backend.log.error("join failed", { game: message.gameID }, error);
      this.connection.close(1011, "server_error");
    }
  }

  /** Whoever comes in wears what is the player's own. */
  private async entrant(
    persistentId: string,
    { username, cosmetics: refs }: ClientJoinMessage,
  ): Promise<Entrant> {
    const { accounts, wardrobe } = this.backend;
    // Without `refs` the account is not looked up, and `isGuest` is not used, since nothing is
    // dressed.
    const isGuest = !refs || !(await accounts.find(persistentId));
    const cosmetics = refs && (await wardrobe.dress(persistentId, isGuest, refs));
    return { persistentId, username, cosmetics };
  }

  private isFlood(): boolean {
    const second = Math.floor(performance.now() / 1000);
    // The count begins anew with each whole second of the process clock. The 501st message within
    // one second is too many.
    if (second !== this.second) this.messagesInSecond = 0;
    this.second = second;
    return ++this.messagesInSecond > mostMessagesInSecond;
  }
}

/**
 * A longer text passes only if it begins with exactly these characters, so the type must come
 * first, without spaces.
 */
function parseMessage(text: string): ClientMessage | undefined {
  // Only the report of a winner has much to say.
  if (text.length > mostOrderLength && !text.startsWith('{"type":"winner"')) return undefined;
  try {
    return ClientMessageSchema.safeParse(JSON.parse(text)).data;
  } catch {
    return undefined;
  }
}
