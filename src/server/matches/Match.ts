import { z } from "zod";
import type { ClientMessage } from "../../protocol/connection/clientMessages";
import { type LobbyInfo, PublicGameTypeSchema } from "../../protocol/connection/lobby";
import { type GameConfig, GameConfigSchema } from "../../protocol/match/gameConfig";
import type { GameRecord } from "../../protocol/match/gameRecordSchema";
import { type GameStartInfo, GameStartInfoSchema } from "../../protocol/match/gameStart";
import type { Log } from "../Log";
import { type Connection, encodeMessage } from "./Connection";
import type { MatchTimes } from "./MatchTimes";
import { matchRecord } from "./matchRecord";
import { Play } from "./Play";
import { changePrivateConfig } from "./privateLobby";
import { type Seat, SeatRecordSchema } from "./Seat";
import { type Entrant, Seats } from "./Seats";

/** What a match needs to go on in another process. Its turns are kept beside it. */
export const MatchStateSchema = z.object({
  /** The build that began it: another one may come to other states. */
  gitCommit: z.string(),
  createdAt: z.number(),
  /** Who made a private lobby. */
  creatorId: z.string().optional(),
  publicGameType: PublicGameTypeSchema.optional(),
  config: GameConfigSchema,
  seats: z.array(SeatRecordSchema),
  /** Once the match has begun. */
  startInfo: GameStartInfoSchema.optional(),
  startedAt: z.number().optional(),
});
export type MatchState = z.infer<typeof MatchStateSchema>;

export interface MatchHouse {
  times: MatchTimes;
  log: Log;
  /** Resolves when the match would outlive this process. */
  save(gameID: string, state: MatchState): Promise<void>;
}

/** The room in which players gather, and in which they then play. */
export class Match {
  /** There is one from the start on. */
  play?: Play;
  /** Nobody is left, or nobody may go on. */
  isOver = false;
  readonly seats: Seats;
  private startsAt = Number.POSITIVE_INFINITY;
  /** Nobody new comes in, and nothing can be changed. */
  private isClosed: boolean;
  private emptySince = Date.now();
  /** How many the players have been told of. */
  private announced = 0;

  constructor(
    readonly gameID: string,
    private state: MatchState,
    private readonly house: MatchHouse,
  ) {
    const { times, log } = house;
    this.isClosed = state.startInfo !== undefined;
    this.seats = new Seats(state.seats, times.absence);
    if (state.startInfo) this.play = new Play(state.startInfo, this.seats, times, log);
  }

  get gitCommit(): string {
    return this.state.gitCommit;
  }

  isCreator(persistentId: string): boolean {
    return this.state.creatorId === persistentId;
  }

  /** Gives the player's seat. Whoever gets none hears why. */
  enter(entrant: Entrant, connection: Connection): Seat | undefined {
    const { persistentId } = entrant;
    const seat = this.seats.of(persistentId);
    if (seat) {
      // In the lobby, a player may leave and come again in other clothes.
      if (!this.isClosed) Object.assign(seat.record, entrant);
      return this.connect(seat, connection, 0);
    }
    const { maxPlayers, allowedPersistentIds } = this.state.config;
    const isInvited = allowedPersistentIds?.includes(persistentId) ?? true;
    if (this.isClosed || !isInvited) {
      connection.close(1002, "player_not_in_game");
      return undefined;
    }
    if (maxPlayers && this.seats.present().length >= maxPlayers) {
      connection.tell({ type: "error", error: "full-lobby" });
      return undefined;
    }
    return this.connect(this.seats.add(entrant, this.isCreator(persistentId)), connection, 0);
  }

  /** For a player who has seen the turns before the first. */
  comeBack(persistentId: string, connection: Connection, firstTurn: number): Seat | undefined {
    const seat = this.seats.of(persistentId);
    if (seat) return this.connect(seat, connection, firstTurn);
    connection.close(1002, "player_not_in_game");
    return undefined;
  }

  leave(seat: Seat, connection: Connection, isGoodbye: boolean): void {
    // In a match, a page that reloads says goodbye, too.
    seat.disconnect(connection, isGoodbye && !this.play);
    this.emptySince = Date.now();
    this.play?.settleWinner();
  }

  receive(seat: Seat, connection: Connection, message: ClientMessage): void {
    const { isCreator, isKicked } = seat.record;
    if (isKicked) return;
    const intent = message.type === "intent" ? message.intent : undefined;
    if (intent?.type === "kick_player") {
      if (isCreator) this.kick(intent.target);
    } else if (intent?.type === "update_game_config") {
      if (isCreator) this.change(intent.config, seat);
    } else {
      this.play?.receive(seat, connection, message);
    }
  }

  /** Names the map, so that the players can load it. The start follows by itself. */
  prepareStart(): void {
    if (this.startsAt !== Number.POSITIVE_INFINITY) return;
    this.startsAt = Date.now() + this.house.times.prestart;
    const { gameMap, gameMapSize } = this.state.config;
    this.seats.tellAll(encodeMessage({ type: "prestart", gameMap, gameMapSize }));
  }

  /** Called for every turn, also while there are none. */
  beat(): void {
    const now = Date.now();
    if (!this.isClosed) {
      const present = this.seats.present().length;
      if (present !== this.announced) this.announceLobby();
      if (now >= this.startsAt && present > 0) void this.start();
    }
    const isEmpty = this.seats.connected().length === 0;
    if (isEmpty && now - this.emptySince >= this.house.times.emptiness) this.isOver = true;
  }

  /** Sends everybody away. */
  close(code: number, reason: string): void {
    this.isOver = true;
    for (const connection of this.seats.connections()) connection.close(code, reason);
  }

  /** Undefined when there has been nothing to remember. */
  record(): GameRecord | undefined {
    const { play, state } = this;
    const { startedAt = state.createdAt } = state;
    return play && matchRecord(play.startInfo, startedAt, play.turns.decoded(), play.outcome);
  }

  save(): Promise<void> {
    return this.house.save(this.gameID, { ...this.state, seats: this.seats.records() });
  }

  private connect(seat: Seat, connection: Connection, firstTurn: number): Seat | undefined {
    if (seat.record.isKicked) {
      connection.close(1002, "player_not_in_game");
      return undefined;
    }
    seat.connect(connection);
    connection.tell({ type: "lobby_identity", myClientID: seat.clientID });
    if (this.play) this.play.sendStart(seat, connection, firstTurn);
    else this.announceLobby();
    return seat;
  }

  private kick(clientID: string): void {
    const seat = this.seats.withClientID(clientID);
    if (!seat || seat.record.isCreator) return;
    seat.record.isKicked = true;
    for (const connection of [...seat.connections]) {
      connection.close(1002, "player_not_in_game");
      seat.disconnect(connection, true);
    }
    this.saveSoon();
  }

  private change(change: Partial<GameConfig>, creator: Seat): void {
    if (this.isClosed) return;
    this.state.config = changePrivateConfig(this.state.config, change);
    this.announceLobby();
    const answer = encodeMessage({
      type: "lobby_info",
      lobby: this.lobbyInfo(),
      myClientID: creator.clientID,
    });
    for (const connection of creator.connections) connection.send(answer);
    this.saveSoon();
  }

  private announceLobby(): void {
    const lobby = this.lobbyInfo();
    this.announced = lobby.clients?.length ?? 0;
    this.seats.tellAll(encodeMessage({ type: "lobby_snapshot", lobby }));
  }

  private lobbyInfo(): LobbyInfo {
    const seats = this.seats.present();
    return {
      gameID: this.gameID,
      clients: seats.map(({ record: { clientID, username } }) => ({ clientID, username })),
      lobbyCreatorClientID: seats.find(({ record }) => record.isCreator)?.clientID,
      serverTime: Date.now(),
      gameConfig: this.toldConfig(),
      publicGameType: this.state.publicGameType,
    };
  }

  /** Players hear nothing of the ids by which the server knows them. */
  private toldConfig(): GameConfig {
    return { ...this.state.config, allowedPersistentIds: undefined };
  }

  private async start(): Promise<void> {
    this.isClosed = true;
    const { gameID, house } = this;
    const seats = this.seats.present();
    const startInfo: GameStartInfo = {
      gameID,
      lobbyCreatedAt: this.state.createdAt,
      config: this.toldConfig(),
      players: seats.map(({ record: { clientID, username, cosmetics, isCreator } }) => ({
        clientID,
        username,
        cosmetics,
        isLobbyCreator: isCreator || undefined,
      })),
    };
    this.seats.keep(seats);
    this.state = { ...this.state, startInfo, startedAt: Date.now() };
    try {
      await this.save();
    } catch (error) {
      house.log.error("match cannot start", { game: gameID }, error);
      this.close(1011, "server_error");
      return;
    }
    const play = new Play(startInfo, this.seats, house.times, house.log);
    this.play = play;
    for (const seat of seats) {
      for (const connection of seat.connections) play.sendStart(seat, connection, 0);
    }
    const { gameMap, gameMode } = startInfo.config;
    house.log.info("match starts", { game: gameID, players: seats.length, gameMap, gameMode });
  }

  private saveSoon(): void {
    this.save().catch((error: unknown) =>
      this.house.log.error("match not saved", { game: this.gameID }, error),
    );
  }
}
