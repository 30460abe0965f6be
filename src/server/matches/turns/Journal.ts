import { setImmediate } from "node:timers/promises";
import type { Database } from "../../data/openDatabase";
import type { EncodedTurn } from "../../replay/replayMatch";
import { type MatchState, MatchStateSchema } from "../MatchState";

/** How many turns the turn limit rises at once, so that most empty turns need no write. */
const turnLimitStep = 20;
/**
 * How many turns with intents are read at once: few at first, as each can have hundreds of intents,
 * and then as many as fill a page of `pageLength` characters.
 */
const turnsInPage = { first: 10, max: 1000 };
const pageLength = 64 * 1024;
const turnsPerDelete = 200;

export interface MatchTurn extends EncodedTurn {
  gameID: string;
}

export interface StoredMatch {
  gameID: string;
  /** Undefined when this build cannot read the state. */
  state?: MatchState;
  /** Whether the last process stopped while it was deleting the turns. */
  isEnding: boolean;
  /** Above the numbers of all turns that were sent. */
  turnLimit: number;
  /** Some seconds before the last turn that was sent. Undefined before the first one. */
  lastTurnAt?: number;
}

/**
 * Stores the matches for the next process. Every turn is stored before clients get it: a turn with
 * intents by its own row, and an empty turn by a turn limit above its number.
 */
export class Journal {
  private readonly turnLimits = new Map<string, number>();
  private lastSave = Promise.resolve();

  constructor(private readonly database: Database) {}

  /** Returns false when a match with this id has existed before. */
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
        // A match that has ended must not get its state back.
        .where("state", "<>", "")
        .execute();
    };
    const saved = this.lastSave.then(write);
    this.lastSave = saved.catch(() => undefined);
    return saved;
  }

  /** Stores the next turns of many matches together. */
  async write(turns: readonly MatchTurn[]): Promise<void> {
    const turnsWithIntents = turns.filter(({ intents }) => intents !== "[]");
    const raised = this.needHigherLimit(turns);
    if (raised.length > 0) {
      await this.database
        .updateTable("matches")
        .set(({ eb }) => ({
          turnLimit: eb("turnLimit", "+", turnLimitStep),
          lastTurnAt: Date.now(),
        }))
        .where("gameId", "in", raised)
        .execute();
      for (const gameID of raised) {
        this.turnLimits.set(gameID, (this.turnLimits.get(gameID) ?? 0) + turnLimitStep);
      }
    }
    if (turnsWithIntents.length > 0) {
      await this.database
        .insertInto("matchTurns")
        .values(
          turnsWithIntents.map(({ gameID, turnNumber, intents }) => ({
            gameId: gameID,
            turnNumber,
            intents,
          })),
        )
        // After a lost answer, the same turns are written again.
        .onConflict((conflict) => conflict.doNothing())
        .execute();
    }
  }

  /** As soon as one match needs a higher turn limit, all that will need one soon are included. */
  private needHigherLimit(turns: readonly MatchTurn[]): string[] {
    const turnsLeft = ({ gameID, turnNumber }: MatchTurn) =>
      (this.turnLimits.get(gameID) ?? 0) - turnNumber;
    if (turns.every((turn) => turnsLeft(turn) > 0)) return [];
    return turns.filter((turn) => turnsLeft(turn) < turnLimitStep / 2).map(({ gameID }) => gameID);
  }

  /**
   * Deletes the state and the turns of a match. Only its id stays, so that no other match gets the
   * same id, unless the match is forgotten.
   */
  async end(gameID: string, { isForgotten = false } = {}): Promise<void> {
    const { database } = this;
    const limit = this.turnLimits.get(gameID) ?? 0;
    // The state goes first, since no process may resume a match that has lost some of its turns.
    await database
      .updateTable("matches")
      .set({ state: "", openLobby: null })
      .where("gameId", "=", gameID)
      .execute();
    for (let next = turnsPerDelete; next < limit + turnsPerDelete; next += turnsPerDelete) {
      await database
        .deleteFrom("matchTurns")
        .where("gameId", "=", gameID)
        .where("turnNumber", "<", next)
        .execute();
      // New turns of other matches are sent between two steps.
      await setImmediate();
    }
    if (isForgotten) {
      await database.deleteFrom("matches").where("gameId", "=", gameID).execute();
    } else {
      await database
        .updateTable("matches")
        .set({ endedAt: Date.now() })
        .where("gameId", "=", gameID)
        .execute();
    }
    // After a failed step, the next call needs the limit again.
    this.turnLimits.delete(gameID);
  }

  /** Whether a match with this id has ever existed. */
  async knows(gameID: string): Promise<boolean> {
    const { database } = this;
    const match = database.selectFrom("matches").select("gameId").where("gameId", "=", gameID);
    return (await match.executeTakeFirst()) !== undefined;
  }

  /** The matches of an earlier process that have not ended. */
  async unfinished(isMine: (gameID: string) => boolean): Promise<StoredMatch[]> {
    const rows = await this.database
      .selectFrom("matches")
      .selectAll()
      .where("endedAt", "is", null)
      .execute();
    const mine = rows.filter(({ gameId }) => isMine(gameId));
    return mine.map(({ gameId, state, turnLimit, lastTurnAt }) => {
      this.turnLimits.set(gameId, turnLimit);
      const isEnding = state === "";
      const { data } = isEnding ? {} : MatchStateSchema.safeParse(JSON.parse(state));
      return {
        gameID: gameId,
        state: data,
        isEnding,
        turnLimit,
        lastTurnAt: lastTurnAt ?? undefined,
      };
    });
  }
}

/** Yields the turns with intents page by page, so that a long match does not fill the memory. */
export async function* readTurns(
  database: Database,
  gameId: string,
  first: number,
  end: number,
): AsyncGenerator<EncodedTurn[]> {
  let nextPageTurns = turnsInPage.first;
  for (let next = first; next < end; ) {
    const page = await database
      .selectFrom("matchTurns")
      .select(["turnNumber", "intents"])
      .where("gameId", "=", gameId)
      .where("turnNumber", ">=", next)
      .where("turnNumber", "<", end)
      .orderBy("turnNumber")
      .limit(nextPageTurns)
      .execute();
    if (page.length > 0) yield page;
    if (page.length < nextPageTurns) return;
    next = page[page.length - 1].turnNumber + 1;
    const length = page.reduce((sum, { intents }) => sum + intents.length, 0);
    nextPageTurns = Math.min(Math.ceil((page.length * pageLength) / length), turnsInPage.max);
    // New turns of the matches are sent between two pages.
    await setImmediate();
  }
}

/** Finds a match of any process. Undefined for an unknown id, and without a state after its end. */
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
