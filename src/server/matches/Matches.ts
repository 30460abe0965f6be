import { generateID } from "../../protocol/generateID";
import type { ServerConfig } from "../../protocol/site/serverConfig";
import type { Archive } from "../archive/Archive";
import { Pot } from "../coins/Pot";
import type { Database } from "../data/openDatabase";
import type { Log } from "../Log";
import type { Replays } from "../replay/Replays";
import type { Settings } from "../settings";
import { isLimitReached, networkOf } from "../sharing/limitsOf";
import type { OnDecided } from "./DecidedMatch";
import { NewLobbies, type NewLobby } from "./lobby/NewLobbies";
import { Match, type MatchContext } from "./Match";
import type { MatchState } from "./MatchState";
import type { Seat } from "./seats/Seat";
import type { Entrant } from "./seats/Seats";
import { Journal, readTurns, type StoredMatch } from "./turns/Journal";
import { TurnClock } from "./turns/TurnClock";

/**
 * How many seats in private matches an account can use, or all guests of an IP address. Each takes
 * some memory, and gets all turns. Newcomers leave room for players who return to their matches.
 */
const maxPrivateSeats = { newcomers: 1000, returning: 2000 };
/** How many private matches without players an owner can have. Their players may soon return. */
const maxEmptyMatches = 300;
/** How long the first player of a new match may take to get a seat. */
const firstJoinMs = 1000;

/** The wait before the next try to end a match, which may still hold coins. */
const retryEndMs = 60_000;

/** All matches of this process, from their lobbies to their ends. */
export class Matches {
  /** Called with every decided match, to update levels, ratings and leaderboards. */
  readonly onDecided: OnDecided[] = [];
  private readonly byId = new Map<string, Match>();
  private readonly newLobbies = new NewLobbies();
  /** Private lobbies that are being stored for their first player. */
  private readonly opening = new Map<string, Promise<Match | undefined>>();
  private readonly journal: Journal;
  private readonly clock: TurnClock;
  private readonly context: MatchContext;
  private lastArchived: Promise<unknown> = Promise.resolve();

  constructor(
    private readonly settings: Settings,
    private readonly serverConfig: ServerConfig,
    private readonly log: Log,
    private readonly database: Database,
    /** Has other connections than `database`, so that reading old turns never delays new ones. */
    readDatabase: Database,
    private readonly archive: Archive,
    private readonly replays: Replays,
  ) {
    const { matchTimes } = settings;
    this.journal = new Journal(database);
    this.clock = new TurnClock(matchTimes.turn, this.journal, log, (match) => void this.end(match));
    this.context = {
      times: { ...matchTimes, lobby: matchTimes.lobby ?? serverConfig.gameCreationRate() },
      log,
      replays,
      save: (id, state) => this.journal.save(id, state),
      readTurns: (id, first, end) => readTurns(readDatabase, id, first, end),
      onDecided: async (match) => {
        for (const handler of this.onDecided) await handler(match);
      },
    };
  }

  [Symbol.iterator](): Iterator<Match> {
    return this.byId.values();
  }

  /** Whether this process runs the matches of the game's worker. */
  carries(gameID: string): boolean {
    return this.distanceToOwnWorker(this.serverConfig.workerIndex(gameID)) === 0;
  }

  /**
   * Whether another process has the game. If the address names the game's worker, the proxy has
   * sent the player to the wrong process, which is logged. Otherwise only the page is out of date.
   */
  isElsewhere(gameID: string, url = ""): boolean {
    if (this.carries(gameID)) return false;
    const address = `/${this.serverConfig.workerPath(gameID)}`;
    if (/\/w\d+/.exec(url)?.[0] === address) {
      this.log.errorOnce("players come to the wrong process", {
        address,
        workers: this.settings.workers?.join(),
        check: "the proxy's locations, and NUM_WORKERS",
      });
    }
    return true;
  }

  /** Counts from a worker up to the next worker of this process. After the last comes worker 0. */
  distanceToOwnWorker(index: number): number {
    const { workers = [index] } = this.settings;
    const count = this.serverConfig.numWorkers();
    return Math.min(...workers.map((worker) => (worker + count - (index % count)) % count));
  }

  /** Whether turns cannot be stored, for example because the disk is full. */
  get areStuck(): boolean {
    return this.clock.isStuck;
  }

  /** The longest delay of a turn in the last minute. */
  get maxTurnDelayMs(): number {
    return this.clock.delays.max();
  }

  find(gameID: string): Match | undefined {
    return this.byId.get(gameID);
  }

  /** Also opens a private lobby for its first player. */
  async findOrOpen(gameID: string): Promise<Match | undefined> {
    const lobby = this.newLobbies.find(gameID);
    if (lobby && !this.opening.has(gameID)) {
      const opened = this.create(gameID, lobby);
      this.opening.set(
        gameID,
        opened.finally(() => this.opening.delete(gameID)),
      );
    }
    return this.opening.get(gameID) ?? this.byId.get(gameID);
  }

  /** Adds a private lobby, which opens with its first player. False when the id is taken. */
  async addLobby(gameID: string, lobby: NewLobby): Promise<boolean> {
    if ((await this.knows(gameID)) || this.has(gameID)) return false;
    this.newLobbies.add(gameID, lobby);
    return true;
  }

  /** Whether players can join the match now. */
  has(gameID: string): boolean {
    return this.byId.has(gameID) || this.newLobbies.find(gameID) !== undefined;
  }

  isCreator(gameID: string, playerId: string): boolean {
    const isNew = this.newLobbies.find(gameID)?.creatorId === playerId;
    return isNew || this.byId.get(gameID)?.isCreator(playerId) === true;
  }

  /** Whether the player may take a seat in the match, or return to it. */
  hasRoomFor({ persistentId, owner = persistentId }: Entrant, match: Match): boolean {
    if (!match.isPrivate) return true;
    // Players without a connection may be reloading the page, so their seats count for a while.
    const isCounted = (seat: Seat) => !seat.isEmptyFor(this.context.times.absence);
    const ownSeat = match.seats.of(persistentId);
    if (ownSeat && isCounted(ownSeat)) return true;
    const seats = [...this].flatMap((other) => (other.isPrivate ? [...other.seats] : []));
    const owners = seats.filter(isCounted).map((seat) => seat.owner);
    // Players who were away for longer have lost their seats in a lobby, but not in a match.
    return ownSeat && match.play
      ? !isLimitReached(ownSeat.owner, maxPrivateSeats.returning, owners)
      : !isLimitReached(owner, maxPrivateSeats.newcomers, owners);
  }

  /** Whether a match with this id has ever existed. */
  async knows(gameID: string): Promise<boolean> {
    return this.has(gameID) || (await this.journal.knows(gameID));
  }

  /** Creates a match with a new id of this process. */
  async open(lobby: NewLobby): Promise<Match> {
    let gameID = generateID();
    while (!this.carries(gameID)) gameID = generateID();
    const match = await this.create(gameID, lobby);
    if (match) return match;
    throw new Error(`The match ${gameID} could not be created`);
  }

  /** Undefined if a match with this id has existed before. */
  async create(gameID: string, lobby: NewLobby): Promise<Match | undefined> {
    const { gitCommit } = this.settings;
    const worker = this.serverConfig.workerIndex(gameID);
    const state: MatchState = { ...lobby, gitCommit, worker, createdAt: Date.now(), seats: [] };
    if (!(await this.journal.begin(gameID, state))) return undefined;
    if (lobby.archiveOwner) this.makeRoom(lobby.archiveOwner);
    // The players need the map as soon as the match begins.
    this.replays.prepareMapOf(lobby.config).catch((error: unknown) => {
      this.log.error("map not built", { map: lobby.config.gameMap }, error);
    });
    this.newLobbies.remove(gameID);
    return this.add(this.matchOf(gameID, state));
  }

  /** The reason for closing the socket of a client without a match. */
  async reasonForMissing(
    gameID: string,
    url?: string,
  ): Promise<"game_ended" | "game_missing" | "wrong_worker"> {
    if (this.isElsewhere(gameID, url)) return "wrong_worker";
    return (await this.knows(gameID)) ? "game_ended" : "game_missing";
  }

  /** Resumes the matches of an earlier process, unless their build or worker has changed. */
  async resume(): Promise<void> {
    for (const stored of await this.journal.unfinished((gameID) => this.carries(gameID))) {
      const { gameID, state, isEnding, turnLimit, lastTurnAt } = stored;
      if (isEnding) {
        await this.journal.end(gameID);
        continue;
      }
      const worker = this.serverConfig.workerIndex(gameID);
      const isSameBuild = state?.gitCommit === this.settings.gitCommit;
      if (isSameBuild && (state.worker ?? worker) === worker) {
        const match = this.matchOf(gameID, state);
        await match.resume(turnLimit, lastTurnAt);
        this.add(match);
        if (state.startInfo) this.log.info("match resumed", { game: gameID, turn: turnLimit });
      } else {
        const reason = isSameBuild ? "other_worker" : "other_build";
        await this.abandon(stored, reason);
        this.log.info("match cannot be resumed", { game: gameID, reason });
      }
    }
  }

  async stop(): Promise<void> {
    await this.clock.stop();
    for (const match of this.byId.values()) await match.stop();
  }

  /** Archives a match that cannot be resumed, and returns its coins. */
  private async abandon(stored: StoredMatch, reason: string): Promise<void> {
    const { gameID, state, turnLimit } = stored;
    const pot = state ? this.potOf(gameID, state) : new Pot(this.database, gameID);
    await pot?.dissolve(reason);
    if (state) {
      const match = new Match(gameID, state, undefined, this.context);
      match.play?.turns.resume(turnLimit);
      await match.archive(this.archive);
    }
    await this.journal.end(gameID);
  }

  /**
   * If an owner has too many private matches without players, closes the latest. So nobody can close
   * the neighbours' matches, whose players are away for a moment, by opening hundreds of others.
   */
  private makeRoom(owner: string): void {
    const empty = [...this].filter((match) => match.isPrivate && match.emptySince !== undefined);
    const owners = empty.map((match) => match.owner);
    if (!isLimitReached(owner, maxEmptyMatches, owners)) return;
    const { absence } = this.context.times;
    const left = empty.filter(({ emptySince, seats }) => {
      // Players who are away for a moment keep their match. `hasRoomFor` limits their number.
      const graceMs = [...seats].length > 0 ? absence : firstJoinMs;
      return performance.now() - Number(emptySince) >= graceMs;
    });
    const own = left.filter((match) => match.owner === owner);
    // The whole network can have too many, even if this owner has none.
    const inNetwork = left.filter((match) => networkOf(match.owner) === networkOf(owner));
    const [latest] = (own.length > 0 ? own : inNetwork).sort((a, b) => b.createdAt - a.createdAt);
    latest?.close(1002, "game_ended");
  }

  private matchOf(gameID: string, state: MatchState): Match {
    return new Match(gameID, state, this.potOf(gameID, state), this.context);
  }

  private add(match: Match): Match {
    this.byId.set(match.gameID, match);
    this.clock.add(match);
    return match;
  }

  private potOf(gameID: string, { config }: MatchState): Pot | undefined {
    return config.entryFee ? new Pot(this.database, gameID) : undefined;
  }

  private async end(match: Match): Promise<void> {
    const { gameID, play } = match;
    this.byId.delete(gameID);
    try {
      await match.conclude();
      // Only one record at a time, since each is in memory as a whole.
      const archived = this.lastArchived.then(() => match.archive(this.archive));
      this.lastArchived = archived.catch(() => {});
      const hasRecord = await archived;
      // Players can open any number of private matches. Without a record, these leave nothing behind.
      await this.journal.end(gameID, { isForgotten: match.isPrivate && !hasRecord });
      if (play) this.log.info("match ended", { game: gameID, turns: play.turns.length });
    } catch (error) {
      // The match stays in the journal, in case the server stops before.
      this.log.error("match not ended", { game: gameID }, error);
      setTimeout(() => void this.end(match), retryEndMs).unref();
    }
    match.close(1002, "game_ended");
  }
}
