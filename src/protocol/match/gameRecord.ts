import type { GameRecord, GameRecordInfo } from "./gameRecordSchema";
import type { Turn } from "./intents";

type DerivedFields = "lobbyCreatedAt" | "lobbyFillTime" | "duration" | "num_turns";

/** The data of a finished match from which its record is built. */
export interface FinishedMatch extends Omit<GameRecordInfo, DerivedFields> {
  /** `start` by default. */
  lobbyCreatedAt?: number;
  turns: readonly Turn[];
}

export function buildGameRecord(match: FinishedMatch): GameRecord {
  const { start, end, turns, lobbyCreatedAt = start } = match;
  return {
    info: {
      gameID: match.gameID,
      lobbyCreatedAt,
      lobbyFillTime: Math.max(0, start - lobbyCreatedAt),
      config: match.config,
      players: match.players,
      start,
      end,
      duration: Math.floor((end - start) / 1000),
      num_turns: turns.length,
      winner: match.winner,
      nationDifficultyTiers: match.nationDifficultyTiers,
      aiControlledClientIDs: match.aiControlledClientIDs,
    },
    version: "v0.0.2",
    turns: turns.filter(({ intents, hash }) => intents.length > 0 || typeof hash === "number"),
  };
}

/** Adds the missing empty turns to the record, and returns it. */
export function fillTurnGaps(record: GameRecord): GameRecord {
  const turns: Turn[] = [];
  for (const turn of record.turns) {
    addEmptyTurns(turns, turn.turnNumber);
    turns.push(turn);
  }
  addEmptyTurns(turns, record.info.num_turns);
  record.turns = turns;
  return record;
}

function addEmptyTurns(turns: Turn[], end: number): void {
  while (turns.length < end) {
    turns.push({ turnNumber: turns.length, intents: [] });
  }
}

/** Makes `JSON.stringify` write big integers as decimal text. */
export function bigintReplacer(_key: string, value: unknown): unknown {
  return typeof value === "bigint" ? value.toString() : value;
}
