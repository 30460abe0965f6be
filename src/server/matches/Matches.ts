import type { ServerConfig } from "../../protocol/site/serverConfig";
import type { Archive } from "../archive/Archive";
import { Pot } from "../coins/Pot";
import type { Database } from "../data/openDatabase";
import type { Log } from "../Log";
import type { Replays } from "../replay/Replays";
import type { Settings } from "../settings";
import type { OnDecided } from "./DecidedMatch";
import { Match, type MatchContext } from "./Match";
import type { MatchState } from "./MatchState";
import { Journal, readTurns, type WrittenMatch } from "./turns/Journal";
import { TurnClock } from "./turns/TurnClock";

/** Coins may hang on a match that could not be concluded. */
const concludeAgainMs = 60_000;

/** What a lobby begins with. */
export type NewLobby = Pick<MatchState, "creatorId" | "archiveOwner" | "publicGameType" | "config">;

/** All matches of this process, from their lobbies to their ends. */
export class Matches {
  /** Levels, ratings and boards follow from who has won. */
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
    /** Another connection, so that reading old turns does not hold up the writing of new ones. */
    readers: Database,
    private readonly archive: Archive,
    replays: Replays,
  ) {
    const { matchTimes } = settings;
    this.journal = new Journal(database);
    this.clock = new TurnClock(matchTimes.turn, this.journal, log, (match) => void this.end(match));
    this.context = {
      times: { ...matchTimes, lobby: matchTimes.lobby ?? serverConfig.gameCreationRate() },
      log,
      replays,
      save: (id, state) => this.journal.save(id, state),
      readTurns: (id, first, end) => readTurns(readers, id, first, end),
      onDecided: async (match) => {
        for (const publish of this.onDecided) await publish(match);
      },
    };
  }

  [Symbol.iterator](): Iterator<Match> {
    return this.byId.values();
  }

  /** Games are spread over workers, and these over processes. */
  carries(gameID: string): boolean {
    return this.workersUpFrom(this.serverConfig.workerIndex(gameID)) === 0;
  }

  /**
   * Whether players find the game at another process. When they have come here by the game's right
   * address, the operator is told. Otherwise only their page is out of date.
   */
  isElsewhere(gameID: string, url = ""): boolean {
    if (this.carries(gameID)) return false;
    const address = `/${this.serverConfig.workerPath(gameID)}`;
    if (/\/w\d+/.exec(url)?.[0] === address) {
      this.log.once("players come to the wrong process", {
        address,
        workers: this.settings.workers?.join(),
        check: "the proxy's locations, and NUM_WORKERS",
      });
    }
    return true;
  }

  /** How far it is from this worker to the next one of this process. After the last comes the first. */
  workersUpFrom(index: number): number {
    const { workers = [index] } = this.settings;
    const count = this.serverConfig.numWorkers();
    return Math.min(...workers.map((worker) => (worker + count - (index % count)) % count));
  }

  /** A disk may be full, or the database away. */
  get areStuck(): boolean {
    return this.clock.isStuck;
  }

  /** How late the latest turn of the last minute was. */
  get maxTurnDelayMs(): number {
    return this.clock.delays.max();
  }

  find(gameID: string): Match | undefined {
    return this.byId.get(gameID);
  }

  /** How many guests of an IP address play in friends' lobbies, or may only have reloaded the page. */
  countPrivateGuests(ipAddress: string): number {
    const { absence } = this.context.times;
    let count = 0;
    for (const match of this) {
      if (match.publicGameType) continue;
      for (const seat of match.seats) {
        if (seat.guestIpAddress === ipAddress && !seat.isEmptyFor(absence)) count++;
      }
    }
    return count;
  }

  /** Whether there has ever been a match of this name. */
  knows(gameID: string): Promise<boolean> {
    return this.journal.knows(gameID);
  }

  /** Undefined when the name is taken. */
  async create(gameID: string, lobby: NewLobby): Promise<Match | undefined> {
    const { gitCommit } = this.settings;
    const worker = this.serverConfig.workerIndex(gameID);
    const state: MatchState = { ...lobby, gitCommit, worker, createdAt: Date.now(), seats: [] };
    if (!(await this.journal.begin(gameID, state))) return undefined;
    return this.add(this.matchOf(gameID, state));
  }

  /** The word that tells a client why it looks for a match in vain. */
  async whyMissing(
    gameID: string,
    url?: string,
  ): Promise<"game_ended" | "game_missing" | "wrong_worker"> {
    if (this.isElsewhere(gameID, url)) return "wrong_worker";
    return (await this.knows(gameID)) ? "game_ended" : "game_missing";
  }

  /** Goes on with what another process has begun, if players would find it and play it the same. */
  async resume(): Promise<void> {
    for (const written of await this.journal.unfinished((gameID) => this.carries(gameID))) {
      const { gameID, state, isEnding, turnLimit } = written;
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
        if (state.startInfo) this.log.info("match goes on", { game: gameID, turn: turnLimit });
      } else {
        const reason = isSameBuild ? "other_worker" : "other_build";
        await this.abandon(written, reason);
        this.log.info("match cannot go on", { game: gameID, reason });
      }
    }
  }

  /** The matches stay in the journal, for the next process. */
  async stop(): Promise<void> {
    await this.clock.stop();
    for (const match of this.byId.values()) await match.stop();
  }

  /** The same turns may come to another state here, or the players look for them elsewhere. */
  private async abandon(written: WrittenMatch, reason: string): Promise<void> {
    const { gameID, state, turnLimit } = written;
    const pot = state ? this.potOf(gameID, state) : new Pot(this.database, gameID);
    await pot?.dissolve(reason);
    if (state) {
      const match = new Match(gameID, state, undefined, this.context);
      if (match.play) match.play.turns.length = turnLimit;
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
      // Records are packed one after the other, since each lies in the memory as a whole.
      const archived = this.lastArchived.then(() => match.archive(this.archive));
      this.lastArchived = archived.catch(() => undefined);
      await archived;
      await this.journal.end(gameID);
      this.log.info("match ends", { game: gameID, turns: play?.turns.length ?? 0 });
    } catch (error) {
      // The journal still has it, should the next process come to it first.
      this.log.error("match not archived", { game: gameID }, error);
      setTimeout(() => void this.end(match), concludeAgainMs).unref();
    }
    match.close(1002, "game_ended");
  }
}
