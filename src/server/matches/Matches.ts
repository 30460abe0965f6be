import { generateID } from "../../protocol/generateID";
import type { ServerConfig } from "../../protocol/site/serverConfig";
import type { Archive } from "../archive/Archive";
import { Pot } from "../coins/Pot";
import type { Database } from "../data/openDatabase";
import type { Log } from "../Log";
import type { Replays } from "../replay/Replays";
import type { Settings } from "../settings";
import { limitsOf } from "../sharing/limitsOf";
import type { OnDecided } from "./DecidedMatch";
import { Match, type MatchContext } from "./Match";
import type { MatchState } from "./MatchState";
import { Journal, readTurns, type StoredMatch } from "./turns/Journal";
import { TurnClock } from "./turns/TurnClock";

/**
 * Per account, or for all guests of an IP address. Each takes some memory until the players have been
 * away for some minutes.
 */
const maxEmptyLobbies = 300;

/** The wait before the next try to end a match, which may still hold coins. */
const retryEndMs = 60_000;

export type NewLobby = Pick<MatchState, "creatorId" | "archiveOwner" | "publicGameType" | "config">;

/** All matches of this process, from their lobbies to their ends. */
export class Matches {
  /** Called with every decided match, to update levels, ratings and leaderboards. */
  readonly onDecided: OnDecided[] = [];
  private readonly byId = new Map<string, Match>();
  private readonly journal: Journal;
  private readonly clock: TurnClock;
  private readonly context: MatchContext;
  private lastArchived = Promise.resolve();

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

  /** Turns cannot be stored, as when the disk is full. */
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

  /** Counts an owner's seats in private matches, also of players who may be reloading the page. */
  countPrivateSeats(owner: string): number {
    const { absence } = this.context.times;
    let count = 0;
    for (const match of this) {
      if (!match.isPrivate) continue;
      for (const seat of match.seats) {
        if (seat.owner === owner && !seat.isEmptyFor(absence)) count++;
      }
    }
    return count;
  }

  /** Whether a match with this id has ever existed. */
  knows(gameID: string): Promise<boolean> {
    return this.journal.knows(gameID);
  }

  /** Creates a match with a new id of this process. */
  async open(lobby: NewLobby): Promise<Match> {
    let gameID = generateID();
    while (!this.carries(gameID)) gameID = generateID();
    const match = await this.create(gameID, lobby);
    if (match) return match;
    throw new Error(`There is already a match with the id ${gameID}`);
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
      const { gameID, state, isEnding, turnLimit } = stored;
      if (isEnding) {
        await this.journal.end(gameID);
        continue;
      }
      const worker = this.serverConfig.workerIndex(gameID);
      const isSameBuild = state?.gitCommit === this.settings.gitCommit;
      if (isSameBuild && (state.worker ?? worker) === worker) {
        const match = this.matchOf(gameID, state);
        await match.resume(turnLimit);
        this.add(match);
        if (state.startInfo) this.log.info("match resumed", { game: gameID, turn: turnLimit });
      } else {
        const reason = isSameBuild ? "other_worker" : "other_build";
        await this.abandon(stored, reason);
        this.log.info("match cannot be resumed", { game: gameID, reason });
      }
    }
  }

  /** Closes the owner's oldest lobby without players if there are too many. */
  private makeRoom(owner: string): void {
    for (const limit of limitsOf(owner, maxEmptyLobbies)) {
      const empty = [...this].filter((match) => match.isEmptyLobbyOf(limit.owner));
      if (empty.length >= limit.max) empty[0].close(1002, "game_ended");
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
      this.lastArchived = archived.catch(() => undefined);
      await archived;
      // Players can open any number of private lobbies, so they leave nothing behind.
      if (match.isPrivate && !play) await this.journal.forget(gameID);
      else await this.journal.end(gameID);
      if (play) this.log.info("match ended", { game: gameID, turns: play.turns.length });
    } catch (error) {
      // The match stays in the journal, in case the server stops before.
      this.log.error("match not ended", { game: gameID }, error);
      setTimeout(() => void this.end(match), retryEndMs).unref();
    }
    match.close(1002, "game_ended");
  }
}
