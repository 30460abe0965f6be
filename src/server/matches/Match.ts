import type { ClientMessage } from "../../protocol/connection/clientMessages";
import type { PublicLobbyInfo } from "../../protocol/connection/lobby";
import type { GameStartInfo } from "../../protocol/match/gameStart";
import type { Archive } from "../archive/Archive";
import { packRecord } from "../archive/packedRecord";
import type { Pot } from "../coins/Pot";
import type { Log } from "../Log";
import type { Replays } from "../replay/Replays";
import type { EncodedTurn } from "../replay/replayMatch";
import type { OnDecided } from "./DecidedMatch";
import { Lobby, visibleConfig } from "./lobby/Lobby";
import type { MatchState } from "./MatchState";
import type { MatchTimes } from "./MatchTimes";
import { matchRecord } from "./matchRecord";
import { Play } from "./Play";
import { Referee, winnersOf } from "./Referee";
import type { Connection } from "./seats/Connection";
import type { Seat } from "./seats/Seat";
import { type Entrant, Seats } from "./seats/Seats";
import { TurnLog } from "./turns/TurnLog";

export interface MatchContext {
  times: Required<MatchTimes>;
  log: Log;
  replays: Replays;
  /** Resolves once the match is stored, so that the next process can resume it. */
  save(gameID: string, state: MatchState): Promise<void>;
  readTurns(gameID: string, first: number, end: number): AsyncIterable<EncodedTurn[]>;
  onDecided: OnDecided;
}

/** A match from its lobby to its end. */
export class Match {
  /** Undefined until the match has started. */
  play?: Play;
  /** Set after too long without players, or by `close`. */
  isOver = false;
  readonly seats: Seats;
  private readonly lobby: Lobby;
  private referee?: Referee;
  private lastLeftAt = performance.now();
  /** When the start was first tried. */
  private startingSince?: number;
  private isDecided = false;
  private isSaved = true;
  private isSaving = false;
  /** Set by `close`, to close later sockets in the same way. */
  private closedWith?: [code: number, reason: string];

  constructor(
    readonly gameID: string,
    private readonly state: MatchState,
    /** Undefined when the match costs no coins. */
    private readonly pot: Pot | undefined,
    private readonly context: MatchContext,
  ) {
    const { times, log } = context;
    this.seats = new Seats(state.seats, times.absence);
    this.lobby = new Lobby(gameID, state, this.seats, pot, times, log, () => {
      this.isSaved = false;
    });
    if (!state.startInfo) return;
    void this.lobby.close();
    this.begin(state.startInfo);
  }

  get publicGameType(): MatchState["publicGameType"] {
    return this.state.publicGameType;
  }

  /** Whether a player has created the match. */
  get isPrivate(): boolean {
    return this.state.creatorId !== undefined;
  }

  /** The account of the player who has created the match, or a guest's IP address. */
  get owner(): string {
    return this.state.archiveOwner ?? "";
  }

  get createdAt(): number {
    return this.state.createdAt;
  }

  /**
   * When the last player left, in the time of `performance.now`. Undefined while there are players, and
   * after the end.
   */
  get emptySince(): number | undefined {
    return this.isOver || this.seats.countConnected() > 0 ? undefined : this.lastLeftAt;
  }

  /** False as soon as the players load the map. */
  get isOpen(): boolean {
    return this.lobby.isOpen && !this.isOver;
  }

  /** Undefined unless home screens show the match. */
  publicInfo(): PublicLobbyInfo | undefined {
    const { publicGameType } = this;
    return publicGameType && this.isOpen ? this.lobby.publicInfo(publicGameType) : undefined;
  }

  isCreator(persistentId: string): boolean {
    return this.state.creatorId === persistentId;
  }

  isHost(persistentId: string): boolean {
    return this.lobby.isHost(persistentId);
  }

  /** Returns undefined after a refusal, which the client is told. */
  async enter(entrant: Entrant, connection: Connection): Promise<Seat | undefined> {
    if (this.lobby.isClosed) return this.comeBack(entrant.persistentId, connection, 0);
    const seat = await this.lobby.enter(entrant, connection);
    return seat && this.connect(seat, connection, 0);
  }

  /** Rejoins a player who has all turns before `firstTurn`. */
  async comeBack(
    persistentId: string,
    connection: Connection,
    firstTurn: number,
  ): Promise<Seat | undefined> {
    const seat = this.seats.of(persistentId);
    if (seat && !this.lobby.isClosed) {
      // A player who left the lobby may have to pay the entry fee again.
      if (firstTurn === 0) return this.enter(seat.record, connection);
      // The page shows the match, but a restored backup has only the lobby.
      connection.beginAgain(firstTurn);
      return undefined;
    }
    if (seat && !seat.record.isKicked) return this.connect(seat, connection, firstTurn);
    if (!seat && this.lobby.isClosed) connection.send({ type: "error", error: "match-begun" });
    connection.close(1002, "player_not_in_game");
    return undefined;
  }

  leave(seat: Seat, connection: Connection, isNormalClose: boolean): void {
    // A reloading page closes its socket normally, too. So players can only leave an open lobby.
    seat.disconnect(connection, isNormalClose && this.lobby.isOpen);
    this.lastLeftAt = performance.now();
  }

  receive(seat: Seat, connection: Connection, message: ClientMessage): void {
    const { isCreator, isKicked } = seat.record;
    if (isKicked) return;
    const intent = message.type === "intent" ? message.intent : undefined;
    if (intent?.type === "kick_player") {
      if (isCreator) this.kick(intent.target);
    } else if (intent?.type === "update_game_config") {
      if (isCreator) this.lobby.change(intent.config, seat);
    } else if (message.type === "assume_nation") {
      void this.referee?.sellNation(seat, connection, message);
    } else if (message.type === "winner") {
      void this.referee?.receiveWinner(seat, message);
    } else if (message.type === "hash") {
      if (!connection.wasSentDesync) this.referee?.desyncs.receive(seat, message);
    } else {
      this.play?.receive(seat, connection, message);
    }
  }

  /** Ends a match for invited players before its start. */
  callOff(): void {
    this.close(1002, "game_ended: duel_aborted");
  }

  prepareStart(): void {
    this.lobby.prepareStart();
  }

  /** Called every `times.turn` ms, also in the lobby and while the match is paused. */
  update(): void {
    if (this.lobby.update()) void this.start();
    if (this.lobby.isCalledOff) this.callOff();
    if (this.play?.interruption.hasLostPlayers) this.close(1002, "game_ended");
    this.referee?.update();
    // A change during a write is saved by the next write.
    if (!this.isSaved && !this.isSaving) void this.write();
    if (!this.isDecided && this.play?.winners.outcome) {
      this.isDecided = true;
      this.reportWinners().catch((error: unknown) =>
        this.context.log.error("match result not processed", { game: this.gameID }, error),
      );
    }
    // A public lobby waits for its players.
    const isWaiting = this.publicGameType !== undefined && this.isOpen;
    const isEmpty = !isWaiting && this.seats.countConnected() === 0;
    const { emptiness, patience } = this.context.times;
    const isForInvited = !this.play && this.state.config.allowedPersistentIds !== undefined;
    // A decided match ends sooner when it is empty, since its record is archived only at the end.
    const maxMs = isForInvited || this.isDecided ? patience : emptiness;
    if (isEmpty && performance.now() - this.lastLeftAt >= maxMs) this.isOver = true;
  }

  /** Resumes a match of an earlier process. Clients may have run any turn below `turnLimit`. */
  async resume(turnLimit: number, lastTurnAt = this.state.startedAt): Promise<void> {
    await this.play?.resume(turnLimit, lastTurnAt ?? Date.now());
    await this.referee?.resume();
    await this.lobby.resume();
  }

  /** Closes the sockets of all players, too. */
  close(code: number, reason: string): void {
    this.isOver = true;
    this.closedWith = [code, reason];
    for (const connection of this.seats.connections()) connection.close(code, reason);
  }

  /** Saves an unfinished match for the next process. */
  async stop(): Promise<void> {
    const isUnfinished = !this.isOver;
    this.close(1012, "restart");
    // Players may have joined since the last save.
    if (isUnfinished) await this.write();
  }

  /** Decides the winner and the coins, once all players have left. */
  async conclude(): Promise<void> {
    if (this.referee) await this.referee.conclude();
    else await this.pot?.dissolve("not_started");
    await this.reportWinners();
  }

  /** Returns whether the archive has kept a record. */
  async archive(archive: Archive): Promise<boolean> {
    const { play, state } = this;
    if (!play) return false;
    const { startInfo, turns, winners } = play;
    const { startedAt = state.createdAt } = state;
    const record = matchRecord(startInfo, startedAt, turns.length, winners.outcome);
    const { gitCommit, archiveOwner } = state;
    const packed = await packRecord(record, turns.jsonChunks(), gitCommit);
    if (archiveOwner && !(await archive.reserveSpace(archiveOwner, packed.length))) return false;
    await archive.add(this.gameID, packed, gitCommit);
    return true;
  }

  private async write(): Promise<void> {
    this.isSaved = true;
    this.isSaving = true;
    try {
      await this.save();
    } catch (error) {
      // The next update tries again.
      this.isSaved = false;
      this.context.log.error("match not saved", { game: this.gameID }, error);
    } finally {
      this.isSaving = false;
    }
  }

  private save(): Promise<void> {
    const { context, lobby, state } = this;
    // Players who have left a lobby lose their seats. In a match, all players keep them.
    const seats = [...this.seats].filter(
      (seat) => state.startInfo || seat.record.isKicked || !seat.isAbsent(context.times.absence),
    );
    const records = seats.map(({ record }) => record);
    return context.save(this.gameID, { ...state, startsAt: lobby.startsAt, seats: records });
  }

  private async reportWinners(): Promise<void> {
    const { gameID, play, publicGameType, seats, state } = this;
    if (!play?.winners.outcome) return;
    const { winner, allPlayersStats, gameEndTick, podium } = play.winners.outcome;
    const winners = winnersOf(winner);
    const players = play.startInfo.players.flatMap(({ clientID }) => {
      const playerId = seats.withClientID(clientID)?.record.persistentId;
      if (!playerId) return [];
      const stats = allPlayersStats[clientID];
      const hasWon = winners.includes(clientID);
      const place = (podium?.indexOf(clientID) ?? -1) + 1 || undefined;
      const lastTick = Number(stats?.killedAt ?? gameEndTick ?? play.turns.length);
      return [{ playerId, hasWon, place, stats, lastTick }];
    });
    await this.context.onDecided({ gameID, publicGameType, config: state.config, players });
  }

  private connect(seat: Seat, connection: Connection, firstTurn: number): Seat | undefined {
    if (this.closedWith) connection.close(...this.closedWith);
    // The player may have left while the server took the entry fee.
    if (!connection.isOpen) return undefined;
    seat.connect(connection);
    // A client that joins again and again without reading the answers gets no more of them.
    if (connection.isBehind) return seat;
    connection.send({ type: "lobby_identity", myClientID: seat.clientID });
    if (this.play) void this.play.sendStart(seat, connection, firstTurn);
    else this.lobby.sendSnapshot(connection);
    return seat;
  }

  private kick(clientID: string): void {
    const seat = this.seats.withClientID(clientID);
    if (!seat || seat.record.isCreator) return;
    seat.record.isKicked = true;
    for (const connection of [...seat.connections]) {
      connection.send({ type: "error", error: "kick_reason.lobby_creator" });
      connection.close(1002, "player_not_in_game");
      seat.disconnect(connection, true);
    }
    seat.stopWaiting();
    this.isSaved = false;
  }

  private async start(): Promise<void> {
    const { gameID, context, state } = this;
    const hasFailed = this.startingSince !== undefined;
    this.startingSince ??= performance.now();
    try {
      await this.lobby.close();
      const seats = this.seats.present();
      const { allowedPersistentIds: invited = [] } = state.config;
      // An invited player who has given up meanwhile must not lose the match.
      if (hasFailed && seats.length < invited.length) {
        this.callOff();
        return;
      }
      const players = new Set(seats.map(({ record }) => record.persistentId));
      if (!state.config.prepaidEntry) {
        await this.pot?.giveBack(({ playerId }) => !players.has(playerId));
      }
      this.seats.keep(seats);
      state.startInfo = {
        gameID,
        lobbyCreatedAt: state.createdAt,
        config: visibleConfig(state.config),
        players: seats.map(({ record: { clientID, username, cosmetics, isCreator } }) => ({
          clientID,
          username,
          cosmetics,
          isLobbyCreator: isCreator || undefined,
        })),
      };
      state.startedAt = Date.now();
      await this.save();
      const play = this.begin(state.startInfo);
      for (const seat of seats) {
        for (const connection of seat.connections) void play.sendStart(seat, connection, 0);
      }
      const { gameMap, gameMode } = state.config;
      context.log.info("match started", { game: gameID, players: seats.length, gameMap, gameMode });
    } catch (error) {
      context.log.error("match cannot start", { game: gameID }, error);
      state.startInfo = undefined;
      // The database may be restarting.
      const mayTryAgain = performance.now() - this.startingSince < context.times.patience;
      if (mayTryAgain) this.lobby.postponeStart();
      else this.close(1011, "server_error");
    }
  }

  private begin(startInfo: GameStartInfo): Play {
    const { seats, pot, context } = this;
    const turns = new TurnLog((first, end) => context.readTurns(this.gameID, first, end));
    const play = new Play(startInfo, turns, seats, context.times, context.log);
    this.play = play;
    this.referee = new Referee(play, seats, pot, context.replays, context.log, (teams) => {
      this.state.teams = teams;
      this.isSaved = false;
    });
    return play;
  }
}
