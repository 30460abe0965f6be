import type { IncomingMessage } from "node:http";
import type { WebSocket } from "ws";
import {
  type ClientJoinMessage,
  type ClientMessage,
  ClientMessageSchema,
  type ClientRejoinMessage,
} from "../../../protocol/connection/clientMessages";
import { nameKey } from "../../accounts/Accounts";
import { playerOf } from "../../accounts/playerOf";
import { Allowance } from "../../http/Allowance";
import type { Caller } from "../../http/Line";
import type { Sockets } from "../../http/Sockets";
import { lineOf, originOf } from "../../http/sender";
import type { Match } from "../../matches/Match";
import { Connection } from "../../matches/seats/Connection";
import type { Seat } from "../../matches/seats/Seat";
import type { Entrant } from "../../matches/seats/Seats";
import type { Backend } from "../Backend";

const joinWithinMs = 15_000;
const mostOrderLength = 8192;
/** Each takes a check of the token, and brings the turns that the player lacks. */
const mostJoinsInSecond = 3;
/**
 * Clients tell the hash of every tenth turn, also when they run a long match in a moment. They
 * acknowledge its pieces besides, and may have orders.
 */
const turnsPerMessage = 8;

export function addGameSocket(sockets: Sockets, backend: Backend): void {
  sockets.on(
    /^\/w\d+\/?$/,
    (socket, message, caller) => new Visit(socket, message, caller, backend),
  );
}

/** What one socket has to do with a match: from the player's token to the last order. */
class Visit {
  private readonly connection: Connection;
  private readonly joinTimer: NodeJS.Timeout;
  private match?: Match;
  private seat?: Seat;
  private entering = Promise.resolve();
  private playerId?: string;
  private readonly joins = new Allowance(mostJoinsInSecond);

  constructor(
    socket: WebSocket,
    private readonly request: IncomingMessage,
    private readonly caller: Caller,
    private readonly backend: Backend,
  ) {
    this.connection = new Connection(socket, request.socket);
    this.joinTimer = setTimeout(() => socket.close(1008, "no join"), joinWithinMs);
    socket.on("message", (data) => this.read(String(data)));
    socket.on("close", (code) => {
      clearTimeout(this.joinTimer);
      if (this.seat) this.match?.leave(this.seat, this.connection, code === 1000);
    });
  }

  private read(text: string): void {
    if (!this.connection.isOpen) return;
    // Only the report of a winner has much to say.
    const isReport = this.seat && text.startsWith('{"type":"winner"');
    if (text.length > mostOrderLength && !isReport) return;
    const message = parseMessage(text);
    if (message?.type === "join" || message?.type === "rejoin") {
      if (this.joins.spend()) this.entering = this.entering.then(() => this.enter(message));
      else this.caller.end();
    } else if (message?.type === "ping") {
      // In a lobby there may be nothing else to hear for minutes.
      this.connection.tell({ type: "ping" });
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
      if (this.isOutdated(message)) return;
      const seatedId = await this.seatedId(match, persistentId);
      // One socket is for one player in one match.
      if ((this.match ?? match) !== match || (this.playerId ?? seatedId) !== seatedId) {
        this.connection.close(1002, "unauthorized");
        return;
      }
      this.match = match;
      this.playerId = seatedId;
      const seat =
        message.type === "rejoin"
          ? await match.comeBack(seatedId, this.connection, message.lastTurn)
          : await match.enter(
              { ...(await this.entrant(persistentId, message)), persistentId: seatedId },
              this.connection,
            );
      // Who asks again in vain still leaves the seat of before.
      if (!seat) return;
      this.seat = seat;
      this.caller.takeSeat(() => (match.play?.turns.length ?? 0) / turnsPerMessage);
      clearTimeout(this.joinTimer);
    } catch (error) {
      this.backend.log.error("join failed", { game: message.gameID }, error);
      this.connection.close(1011, "server_error");
    }
  }

  /** A page that has been open since before an update can come to other states than the rest. */
  private isOutdated(page: ClientJoinMessage | ClientRejoinMessage): boolean {
    const { gitCommit } = this.backend.settings;
    const { clientVersion, platform } = page;
    // An app cannot be loaded anew.
    if (platform !== "web" || gitCommit === "DEV") return false;
    if ([gitCommit, "DEV", "unknown"].includes(clientVersion)) return false;
    const message = "The game has been updated. Reload the page.";
    this.connection.tell({ type: "update_required", reason: "update_required", message });
    this.connection.close(1000, "update_required");
    return true;
  }

  /** A guest who has signed in since goes on in the same seat. */
  private async seatedId(match: Match, persistentId: string): Promise<string> {
    if (match.seats.of(persistentId)) return persistentId;
    const ids = await this.backend.formerGuests.idsOf(persistentId);
    return ids.find((id) => match.seats.of(id)) ?? persistentId;
  }

  /** Whoever comes in wears what is the player's own. */
  private async entrant(
    persistentId: string,
    { username, cosmetics: refs }: ClientJoinMessage,
  ): Promise<Entrant> {
    const { accounts, settings, wardrobe } = this.backend;
    const isGuest = !(await accounts.find(persistentId));
    if (isGuest) this.connection.guestLine = lineOf(this.request, settings);
    const cosmetics = refs && (await wardrobe.dress(persistentId, isGuest, refs));
    // There are letters that nobody sees.
    return { persistentId, username: nameKey(username) ? username : "Anon", cosmetics };
  }
}

function parseMessage(text: string): ClientMessage | undefined {
  try {
    return ClientMessageSchema.safeParse(JSON.parse(text)).data;
  } catch {
    return undefined;
  }
}
