import type { IncomingMessage } from "node:http";
import type { WebSocket } from "ws";
import { z } from "zod";
import {
  type ClientJoinMessage,
  ClientJoinMessageSchema,
  type ClientMessage,
  ClientMessageSchema,
  ClientPingMessageSchema,
  type ClientRejoinMessage,
  ClientRejoinMessageSchema,
} from "../../../protocol/connection/clientMessages";
import { nameKey } from "../../accounts/Accounts";
import { playerOf } from "../../accounts/playerOf";
import { Allowance } from "../../http/Allowance";
import { type Caller, mostCallers } from "../../http/Line";
import type { Sockets } from "../../http/Sockets";
import { lineOf, originOf } from "../../http/sender";
import type { Match } from "../../matches/Match";
import { Connection } from "../../matches/seats/Connection";
import type { Seat } from "../../matches/seats/Seat";
import type { Entrant } from "../../matches/seats/Seats";
import type { Backend } from "../Backend";

const joinWithinMs = 15_000;
const mostOrderLength = 8192;
/** The report of a won match names the figures of 120 players. */
const mostReportLength = 128 * 1024;
/** Each takes a check of the token, and brings the turns that the player lacks. */
const mostJoinsInSecond = 3;
/**
 * Clients tell the hash of every tenth turn, also when they run a long match in a moment. They
 * acknowledge its pieces besides, and may have orders.
 */
const turnsPerMessage = 8;
const mostPrivateGuests = mostCallers / 2;

/** All that somebody without a seat has to say. */
const StrangerMessageSchema = z.discriminatedUnion("type", [
  ClientJoinMessageSchema,
  ClientRejoinMessageSchema,
  ClientPingMessageSchema,
]);

export function addGameSocket(sockets: Sockets, backend: Backend): void {
  sockets.on(
    /^\/w\d+\/?$/,
    (socket, message, caller) => {
      const visit = new Visit(socket, message, caller, backend);
      return (text) => visit.read(text);
    },
    mostReportLength,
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
    socket.on("close", (code) => {
      clearTimeout(this.joinTimer);
      if (this.seat) this.match?.leave(this.seat, this.connection, code === 1000);
    });
  }

  read(text: string): void {
    if (!this.connection.isOpen) return;
    // Only the report of a winner has much to say.
    const isReport = this.seat && text.startsWith('{"type":"winner"');
    if (text.length > mostOrderLength && !isReport) return;
    const message = parseMessage(text, this.seat ? ClientMessageSchema : StrangerMessageSchema);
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
          : await this.takeSeat(match, {
              ...(await this.entrant(persistentId, message)),
              persistentId: seatedId,
            });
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

  /** Guests who play among themselves leave places to the neighbours on their line. */
  private async takeSeat(match: Match, entrant: Entrant): Promise<Seat | undefined> {
    const { guestLine } = this.connection;
    const seat = match.seats.of(entrant.persistentId);
    const isNew = !match.publicGameType && !(seat && match.keepsPlace(seat));
    if (
      isNew &&
      guestLine &&
      this.backend.matches.countPrivateGuests(guestLine) >= mostPrivateGuests
    ) {
      this.connection.tell({ type: "error", error: "full-lobby" });
      return undefined;
    }
    return match.enter(entrant, this.connection);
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

function parseMessage(text: string, schema: z.ZodType<ClientMessage>): ClientMessage | undefined {
  try {
    return schema.safeParse(JSON.parse(text)).data;
  } catch {
    return undefined;
  }
}
