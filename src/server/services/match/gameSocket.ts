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
import { type Client, maxSockets } from "../../http/Client";
import type { Sockets } from "../../http/Sockets";
import { ipAddressOf, originOf } from "../../http/sender";
import type { Match } from "../../matches/Match";
import { Connection } from "../../matches/seats/Connection";
import type { Seat } from "../../matches/seats/Seat";
import type { Entrant } from "../../matches/seats/Seats";
import type { Backend } from "../Backend";

const joinWithinMs = 15_000;
const maxOrderLength = 8192;
/** The report of a won match names the figures of 120 players. */
const maxReportLength = 128 * 1024;
const maxPrivateGuests = maxSockets / 2;

type JoinMessage = ClientJoinMessage | ClientRejoinMessage;

/** The messages of a client without a seat. */
const StrangerMessageSchema = z.discriminatedUnion("type", [
  ClientJoinMessageSchema,
  ClientRejoinMessageSchema,
  ClientPingMessageSchema,
]);

export function addGameSocket(sockets: Sockets, backend: Backend): void {
  sockets.on(
    /^\/w\d+\/?$/,
    (socket, message, client) => {
      const visit = new Visit(socket, message, client, backend);
      return (text) => visit.read(text);
    },
    maxReportLength,
  );
}

/** What one socket has to do with a match: from the player's token to the last order. */
class Visit {
  private readonly connection: Connection;
  private readonly joinTimer: NodeJS.Timeout;
  private match?: Match;
  private seat?: Seat;
  private playerId?: string;
  private isEntering = false;
  /** The last join message that is not answered yet. Earlier ones need no answer. */
  private lastJoin?: JoinMessage;

  constructor(
    socket: WebSocket,
    private readonly request: IncomingMessage,
    private readonly client: Client,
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
    if (text.length > maxOrderLength && !isReport) return;
    const message = parseMessage(text, this.seat ? ClientMessageSchema : StrangerMessageSchema);
    if (message?.type === "join" || message?.type === "rejoin") {
      this.lastJoin = message;
      if (!this.isEntering) void this.enterAsAsked();
    } else if (message?.type === "ping") {
      // In a lobby there may be nothing else to hear for minutes.
      this.connection.send({ type: "ping" });
    } else if (message && this.match && this.seat) {
      this.match.receive(this.seat, this.connection, message);
    }
  }

  private async enterAsAsked(): Promise<void> {
    const { address } = this.client;
    this.isEntering = true;
    for (let message = this.lastJoin; message; message = this.lastJoin) {
      this.lastJoin = undefined;
      await address.begin(this);
      // Many clients may have left while they waited.
      if (this.connection.isOpen) await this.enter(message);
      address.end(this);
    }
    this.isEntering = false;
  }

  private async enter(message: JoinMessage): Promise<void> {
    try {
      const { matches, settings } = this.backend;
      const origin = originOf(this.request, settings);
      const persistentId = await playerOf(message.token, origin, this.backend);
      // The checks of many tokens can end in one moment.
      await this.client.turn();
      if (!persistentId) {
        this.connection.close(1002, "invalid token");
        return;
      }
      const match = matches.find(message.gameID);
      if (!match) {
        this.connection.close(1002, await matches.whyMissing(message.gameID, this.request.url));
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
      // After a refusal the player still has the earlier seat, to leave when the socket closes.
      if (!seat) return;
      this.seat = seat;
      this.client.isSeated = true;
      clearTimeout(this.joinTimer);
    } catch (error) {
      this.backend.log.error("join failed", { game: message.gameID }, error);
      this.connection.close(1011, "server_error");
    }
  }

  /** Guests who play among themselves leave places to the neighbours on their line. */
  private async takeSeat(match: Match, entrant: Entrant): Promise<Seat | undefined> {
    // Many answers of the database can come in one moment, too.
    await this.client.turn();
    const { guestIpAddress } = this.connection;
    const seat = match.seats.of(entrant.persistentId);
    const isNew = !match.publicGameType && !(seat && match.keepsPlace(seat));
    if (
      isNew &&
      guestIpAddress &&
      this.backend.matches.countPrivateGuests(guestIpAddress) >= maxPrivateGuests
    ) {
      this.connection.send({ type: "error", error: "full-lobby" });
      return undefined;
    }
    return match.enter(entrant, this.connection);
  }

  /** A page that has been open since before an update can come to other states than the rest. */
  private isOutdated(page: JoinMessage): boolean {
    const { gitCommit } = this.backend.settings;
    const { clientVersion, platform } = page;
    // An app cannot be loaded anew.
    if (platform !== "web" || gitCommit === "DEV") return false;
    if ([gitCommit, "DEV", "unknown"].includes(clientVersion)) return false;
    const message = "The game has been updated. Reload the page.";
    this.connection.send({ type: "update_required", reason: "update_required", message });
    this.connection.close(1000, "update_required");
    return true;
  }

  /** A guest who has signed in meanwhile keeps the seat. */
  private async seatedId(match: Match, persistentId: string): Promise<string> {
    if (match.seats.of(persistentId)) return persistentId;
    const ids = await this.backend.formerGuests.idsOf(persistentId);
    return ids.find((id) => match.seats.of(id)) ?? persistentId;
  }

  /** Players wear only cosmetics that they own. */
  private async entrant(
    persistentId: string,
    { username, cosmetics: refs }: ClientJoinMessage,
  ): Promise<Entrant> {
    const { accounts, settings, wardrobe } = this.backend;
    const isGuest = !(await accounts.find(persistentId));
    if (isGuest) this.connection.guestIpAddress = ipAddressOf(this.request, settings);
    const cosmetics = refs && (await wardrobe.dress(persistentId, isGuest, refs));
    // Some letters are invisible.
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
