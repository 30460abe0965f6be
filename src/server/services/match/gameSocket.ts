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
import type { Client } from "../../http/Client";
import type { Sockets } from "../../http/Sockets";
import { originOf } from "../../http/sender";
import type { Match } from "../../matches/Match";
import { Connection } from "../../matches/seats/Connection";
import type { Seat } from "../../matches/seats/Seat";
import type { Entrant } from "../../matches/seats/Seats";
import type { Backend } from "../Backend";
import { ownerOf } from "../ownerOf";

const maxJoinMs = 15_000;
const maxOrderLength = 8192;
/** The report of a won match contains the statistics of 120 players. */
const maxReportLength = 128 * 1024;

type JoinMessage = ClientJoinMessage | ClientRejoinMessage;

/** The messages that a client without a seat may send. */
const UnseatedMessageSchema = z.discriminatedUnion("type", [
  ClientJoinMessageSchema,
  ClientRejoinMessageSchema,
  ClientPingMessageSchema,
]);

export function addGameSocket(sockets: Sockets, backend: Backend): void {
  sockets.on(
    /^\/w\d+\/?$/,
    (socket, message, client) => {
      const handler = new GameSocketHandler(socket, message, client, backend);
      return (text) => handler.receive(text);
    },
    maxReportLength,
  );
}

/** Handles one player's socket: checks the token, takes a seat, and passes orders to the match. */
class GameSocketHandler {
  private readonly connection: Connection;
  private readonly joinTimer: NodeJS.Timeout;
  private match?: Match;
  private seat?: Seat;
  private playerId?: string;
  private isJoining = false;
  /** The latest join message that has not been handled. Earlier ones need no answer. */
  private lastJoin?: JoinMessage;

  constructor(
    socket: WebSocket,
    private readonly request: IncomingMessage,
    private readonly client: Client,
    private readonly backend: Backend,
  ) {
    this.connection = new Connection(socket, request.socket, client);
    client.isInUse = () => this.seat?.isLatest(this.connection) ?? false;
    this.joinTimer = setTimeout(() => socket.close(1008, "no join"), maxJoinMs);
    socket.on("close", (code) => {
      clearTimeout(this.joinTimer);
      if (this.seat) this.match?.leave(this.seat, this.connection, code === 1000);
    });
  }

  receive(text: string): void {
    if (!this.connection.isOpen) return;
    // Only the report of a won match may be longer than an order.
    const isReport = this.seat && text.startsWith('{"type":"winner"');
    if (text.length > maxOrderLength && !isReport) return;
    const message = parseMessage(text, this.seat ? ClientMessageSchema : UnseatedMessageSchema);
    if (message?.type === "join" || message?.type === "rejoin") {
      this.lastJoin = message;
      if (!this.isJoining) void this.processJoins();
    } else if (message?.type === "ping") {
      // In a lobby, the client may receive nothing else for minutes.
      // Thousands of unread answers would take much memory.
      if (!this.connection.isBehind) this.connection.send({ type: "ping" });
    } else if (message && this.match && this.seat) {
      this.match.receive(this.seat, this.connection, message);
    }
  }

  private async processJoins(): Promise<void> {
    this.isJoining = true;
    for (let message = this.lastJoin; message; message = this.lastJoin) {
      this.lastJoin = undefined;
      await this.client.ask(() => this.join(message));
    }
    this.isJoining = false;
  }

  private async join(message: JoinMessage): Promise<void> {
    // The client may have left while it waited.
    if (!this.connection.isOpen) return;
    try {
      const { matches, settings } = this.backend;
      const origin = originOf(this.request, settings);
      const persistentId = await playerOf(message.token, origin, this.backend);
      // Many token checks can end at the same moment.
      await this.client.turn();
      if (!persistentId) {
        this.connection.close(1002, "invalid token");
        return;
      }
      const match = await matches.findOrOpen(message.gameID);
      if (!match) {
        this.connection.close(
          1002,
          await matches.reasonForMissing(message.gameID, this.request.url),
        );
        return;
      }
      if (this.isOutdated(message)) return;
      const seatedId = await this.seatedId(match, persistentId);
      // A guest's old token must not spend the account's coins in further matches.
      const isNew = !match.isPrivate && !match.seats.of(seatedId);
      if (isNew && (await this.backend.formerGuests.includes(persistentId))) {
        this.connection.close(1002, "invalid token");
        return;
      }
      // One socket is for one player in one match.
      if ((this.match ?? match) !== match || (this.playerId ?? seatedId) !== seatedId) {
        this.connection.close(1002, "unauthorized");
        return;
      }
      this.match = match;
      this.playerId = seatedId;
      const seat =
        message.type === "rejoin"
          ? await this.comeBack(match, seatedId, message.lastTurn)
          : await this.takeSeat(match, {
              ...(await this.entrant(persistentId, message)),
              persistentId: seatedId,
            });
      // A refused player keeps an earlier seat, and leaves it when the socket closes.
      if (!seat) return;
      this.seat = seat;
      clearTimeout(this.joinTimer);
    } catch (error) {
      this.backend.log.error("join failed", { game: message.gameID }, error);
      this.connection.close(1011, "server_error");
    }
  }

  private async takeSeat(match: Match, entrant: Entrant): Promise<Seat | undefined> {
    // Many answers of the database can arrive at the same moment.
    await this.client.turn();
    return this.hasRoom(match, entrant) ? match.enter(entrant, this.connection) : undefined;
  }

  private async comeBack(
    match: Match,
    playerId: string,
    lastTurn: number,
  ): Promise<Seat | undefined> {
    const seat = match.seats.of(playerId);
    if (seat && !this.hasRoom(match, seat.record)) return undefined;
    return match.comeBack(playerId, this.connection, lastTurn);
  }

  /** Also tells the client if there is no room. */
  private hasRoom(match: Match, entrant: Entrant): boolean {
    if (this.backend.matches.hasRoomFor(entrant, match)) return true;
    this.connection.send({ type: "error", error: "full-lobby" });
    return false;
  }

  /** After an update, an old page can compute another state than the other players' pages. */
  private isOutdated({ clientVersion, platform }: JoinMessage): boolean {
    const { gitCommit } = this.backend.settings;
    // The phone app cannot be updated by a reload.
    if (platform !== "web" || gitCommit === "DEV") return false;
    if ([gitCommit, "DEV", "unknown"].includes(clientVersion)) return false;
    this.connection.send({ type: "update_required", reason: "update_required" });
    this.connection.close(1000, "update_required");
    return true;
  }

  /** The id under which the player has a seat. Guests who sign in keep theirs, and their lobby. */
  private async seatedId(match: Match, persistentId: string): Promise<string> {
    if (match.seats.of(persistentId)) return persistentId;
    const ids = await this.backend.formerGuests.idsOf(persistentId);
    return ids.find((id) => match.seats.of(id) || match.isCreator(id)) ?? persistentId;
  }

  /** Leaves out cosmetics that the player does not own. */
  private async entrant(
    persistentId: string,
    { username, cosmetics: refs }: ClientJoinMessage,
  ): Promise<Entrant> {
    const owner = await ownerOf(persistentId, this.request, this.backend);
    const isGuest = owner !== persistentId;
    const cosmetics =
      refs && (await this.backend.wardrobe.allowedCosmetics(persistentId, isGuest, refs));
    // A name can consist of invisible characters.
    return { persistentId, username: nameKey(username) ? username : "Anon", cosmetics, owner };
  }
}

function parseMessage(text: string, schema: z.ZodType<ClientMessage>): ClientMessage | undefined {
  try {
    return schema.safeParse(JSON.parse(text)).data;
  } catch {
    return undefined;
  }
}
