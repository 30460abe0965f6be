import { setImmediate } from "node:timers/promises";
import type { Database } from "../../data/openDatabase";
import { type MatchState, MatchStateSchema } from "../MatchState";

/** How many turns are promised at once, so that an empty turn costs no write. */
const turnsPromised = 20;
/**
 * How many turns with intents are read at once: few at first, as each can have hundreds of intents,
 * and then as many as make a page of this length.
 */
const turnsInPage = { first: 10, max: 1000 };
const pageLength = 64 * 1024;
/** How many turns are deleted at once. */
const turnsInStep = 200;

/** A turn with intents. */
export interface OrderedTurn {
  turnNumber: number;
  /** As JSON. */
  intents: string;
}

export interface WrittenTurn extends OrderedTurn {
  gameID: string;
}

export interface WrittenMatch {
  gameID: string;
  /** Undefined when this build cannot read the state. */
  state?: MatchState;
  /** The last process was stopped while it deleted the turns. */
  isEnding: boolean;
  turnLimit: number;
}

/**
 * Remembers the matches for the next process. No client may have run a turn that is not
 * here: those with intents stand here one by one, and the turn limit is above all others.
 */
export class Journal {
  private readonly turnLimits = new Map<string, number>();
  private lastSave = Promise.resolve();

  constructor(private readonly database: Database) {}

  /** False when there has been a match of this name. */
  async begin(gameID: string, state: MatchState): Promise<boolean> {
    const { numInsertedOrUpdatedRows = 0n } = await this.database
      .insertInto("matches")
      .values({
        gameId: gameID,
        createdAt: state.createdAt,
        state: JSON.stringify(state),
        turnLimit: 0,
      })
      .onConflict((conflict) => conflict.column("gameId").doNothing())
      .executeTakeFirst();
    return numInsertedOrUpdatedRows > 0n;
  }

  /** States are written one after the other, so that the last one stays. */
  save(gameID: string, state: MatchState): Promise<void> {
    const text = JSON.stringify(state);
    const write = async () => {
      await this.database
        .updateTable("matches")
        .set({ state: text })
        .where("gameId", "=", gameID)
        // A match that has ended stays without a state.
        .where("state", "<>", "")
        .execute();
    };
    const saved = this.lastSave.then(write);
    this.lastSave = saved.catch(() => undefined);
    return saved;
  }

  /** Writes all turns that are due together at once. */
  async write(turns: readonly WrittenTurn[]): Promise<void> {
    const full = turns.filter(({ intents }) => intents !== "[]");
    const raised = this.toRaise(turns);
    if (raised.length > 0) {
      await this.database
        .updateTable("matches")
        .set(({ eb }) => ({ turnLimit: eb("turnLimit", "+", turnsPromised) }))
        .where("gameId", "in", raised)
        .execute();
      for (const gameID of raised) {
        this.turnLimits.set(gameID, (this.turnLimits.get(gameID) ?? 0) + turnsPromised);
      }
    }
    if (full.length > 0) {
      await this.database
        .insertInto("matchTurns")
        .values(
          full.map(({ gameID: gameId, turnNumber, intents }) => ({ gameId, turnNumber, intents })),
        )
        // A write whose answer was lost is repeated.
        .onConflict((conflict) => conflict.doNothing())
        .execute();
    }
  }

  /** When a match needs a higher limit, matches that will soon need one get theirs, too. */
  private toRaise(turns: readonly WrittenTurn[]): string[] {
    const left = ({ gameID, turnNumber }: WrittenTurn) =>
      (this.turnLimits.get(gameID) ?? 0) - turnNumber;
    if (turns.every((turn) => left(turn) > 0)) return [];
    return turns.filter((turn) => left(turn) < turnsPromised / 2).map(({ gameID }) => gameID);
  }

  /**
   * Forgets a match that is in the archive by now, if it is to be kept. Only its name stays, so that
   * no other match gets the name.
   */
  async end(gameID: string): Promise<void> {
    const { database } = this;
    const limit = this.turnLimits.get(gameID) ?? 0;
    this.turnLimits.delete(gameID);
    // First of all: without all of its turns, no other process may go on with the match.
    await database
      .updateTable("matches")
      .set({ state: "", openLobby: null })
      .where("gameId", "=", gameID)
      .execute();
    for (let next = turnsInStep; next < limit + turnsInStep; next += turnsInStep) {
      await database
        .deleteFrom("matchTurns")
        .where("gameId", "=", gameID)
        .where("turnNumber", "<", next)
        .execute();
      // New turns of other matches are sent between two steps.
      await setImmediate();
    }
    await database
      .updateTable("matches")
      .set({ endedAt: Date.now() })
      .where("gameId", "=", gameID)
      .execute();
  }

  /** Whether there has ever been a match of this name. */
  async knows(gameID: string): Promise<boolean> {
    const { database } = this;
    const match = database.selectFrom("matches").select("gameId").where("gameId", "=", gameID);
    return (await match.executeTakeFirst()) !== undefined;
  }

  /** What the last process left behind. */
  async unfinished(isMine: (gameID: string) => boolean): Promise<WrittenMatch[]> {
    const rows = await this.database
      .selectFrom("matches")
      .selectAll()
      .where("endedAt", "is", null)
      .execute();
    const mine = rows.filter(({ gameId }) => isMine(gameId));
    return mine.map(({ gameId, state, turnLimit }) => {
      this.turnLimits.set(gameId, turnLimit);
      const isEnding = state === "";
      const { data } = isEnding ? {} : MatchStateSchema.safeParse(JSON.parse(state));
      return { gameID: gameId, state: data, isEnding, turnLimit };
    });
  }
}

/** Gives the turns with intents, page by page, so that a long match does not fill the memory. */
export async function* readTurns(
  database: Database,
  gameId: string,
  first: number,
  end: number,
): AsyncGenerator<OrderedTurn[]> {
  let turnsInNext = turnsInPage.first;
  for (let next = first; next < end; ) {
    const page = await database
      .selectFrom("matchTurns")
      .select(["turnNumber", "intents"])
      .where("gameId", "=", gameId)
      .where("turnNumber", ">=", next)
      .where("turnNumber", "<", end)
      .orderBy("turnNumber")
      .limit(turnsInNext)
      .execute();
    if (page.length > 0) yield page;
    if (page.length < turnsInNext) return;
    next = page[page.length - 1].turnNumber + 1;
    const length = page.reduce((sum, { intents }) => sum + intents.length, 0);
    turnsInNext = Math.min(Math.ceil((page.length * pageLength) / length), turnsInPage.max);
    // New turns of the matches are sent between two pages.
    await setImmediate();
  }
}

/** Of any match that there has been, also one of another process. After its end it has no state. */
export async function readMatchState(
  database: Database,
  gameID: string,
): Promise<{ state?: MatchState } | undefined> {
  const match = await database
    .selectFrom("matches")
    .select("state")
    .where("gameId", "=", gameID)
    .executeTakeFirst();
  if (!match) return undefined;
  return match.state ? { state: MatchStateSchema.parse(JSON.parse(match.state)) } : {};
}
