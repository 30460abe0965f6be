import type { ServerConfig } from "../../protocol/site/serverConfig";
import type { Database } from "../data/openDatabase";
import type { Log } from "../Log";
import type { Settings } from "../settings";
import type { Archive } from "./Archive";
import { Journal } from "./Journal";
import { Match, type MatchState } from "./Match";
import { TurnClock } from "./TurnClock";

/** What a lobby begins with. */
export type Lobby = Pick<MatchState, "creatorId" | "publicGameType" | "config">;

/** All matches of this process, from their lobbies to their ends. */
export class Matches {
  private readonly byId = new Map<string, Match>();
  private readonly journal: Journal;
  private readonly clock: TurnClock;

  constructor(
    private readonly settings: Settings,
    private readonly serverConfig: ServerConfig,
    private readonly log: Log,
    database: Database,
    private readonly archive: Archive,
  ) {
    this.journal = new Journal(database);
    this.clock = new TurnClock(
      settings.matchTimes.turn,
      this.journal,
      log,
      (match) => void this.end(match),
    );
  }

  /** Games are spread over workers, and these over processes. */
  carries(gameID: string): boolean {
    return this.settings.workers?.includes(this.serverConfig.workerIndex(gameID)) ?? true;
  }

  get size(): number {
    return this.byId.size;
  }

  find(gameID: string): Match | undefined {
    return this.byId.get(gameID);
  }

  /** Undefined when the name is taken. */
  async create(gameID: string, lobby: Lobby): Promise<Match | undefined> {
    const { gitCommit } = this.settings;
    const state: MatchState = { ...lobby, gitCommit, createdAt: Date.now(), seats: [] };
    if (!(await this.journal.begin(gameID, state))) return undefined;
    this.log.info("lobby opens", { game: gameID });
    return this.add(gameID, state);
  }

  /** The word that tells a client why it looks for a match in vain. */
  async whyMissing(gameID: string): Promise<"game_ended" | "game_missing" | "wrong_worker"> {
    if (!this.carries(gameID)) return "wrong_worker";
    return (await this.journal.hasEnded(gameID)) ? "game_ended" : "game_missing";
  }

  /** Goes on with what another process of the same build has begun. */
  async resume(): Promise<void> {
    for (const written of await this.journal.unfinished((gameID) => this.carries(gameID))) {
      const { gameID, state, turns, turnLimit } = written;
      const match = this.add(gameID, state);
      match.play?.resume(turns, turnLimit);
      if (match.gitCommit === this.settings.gitCommit) {
        this.log.info("match goes on", { game: gameID, turn: turnLimit });
      } else {
        // The same turns may come to another state here.
        this.log.info("match was begun by another build", { game: gameID });
        match.isOver = true;
      }
    }
  }

  /** The matches stay in the journal, for the next process. */
  async stop(): Promise<void> {
    await this.clock.stop();
    for (const match of this.byId.values()) match.close(1012, "restart");
  }

  private add(gameID: string, state: MatchState): Match {
    const match = new Match(gameID, state, {
      times: this.settings.matchTimes,
      log: this.log,
      save: (id, newState) => this.journal.save(id, newState),
    });
    this.byId.set(gameID, match);
    this.clock.add(match);
    return match;
  }

  private async end(match: Match): Promise<void> {
    const { gameID, play } = match;
    try {
      const record = match.record();
      if (record) await this.archive.add(record, match.gitCommit);
      await this.journal.end(gameID);
      this.log.info("match ends", { game: gameID, turns: play?.turns.length ?? 0 });
    } catch (error) {
      // The journal still has it, for the next process.
      this.log.error("match not archived", { game: gameID }, error);
    }
    match.close(1002, "game_ended");
    this.byId.delete(gameID);
  }
}
