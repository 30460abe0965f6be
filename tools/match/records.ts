/*
 * Reads a game record into a script for `runMatch`, and writes a played match as such a record.
 * Reading parses the JSON, checks it against the schema and fills gaps between turns before
 * anything is played.
 */
import { readFile, writeFile } from "node:fs/promises";
import { bigintReplacer, buildGameRecord, fillTurnGaps } from "../../src/protocol/match/gameRecord";
import { GameRecordSchema } from "../../src/protocol/match/gameRecordSchema";
import { InputError } from "../commandLine";
import type { Match, MatchScript } from "./runMatch";

/**
 * Gives a saved match its length: 600 turns end 60 seconds after the start.
 */
const TURN_MS = 100;

export async function readRecord(file: string): Promise<MatchScript> {
  const record = GameRecordSchema.safeParse(await readJson(file));
  if (!record.success) {
    // Only the first problem is told, with its path joined by dots, as in `info.config`.
    const [{ path, message }] = record.error.issues;
    throw new InputError(`${file}: no game record: ${path.join(".")}: ${message}`);
  }
  // `runMatch` finds a turn by its position in the array, so a gap would shift all later orders to
  // earlier ticks.
  const { info, turns } = fillTurnGaps(record.data);
  const { gameID, lobbyCreatedAt, config, nationDifficultyTiers, aiControlledClientIDs } = info;
  const players = info.players.map(({ clientID, username }) => ({ clientID, username }));
  return {
    startInfo: {
      gameID,
      lobbyCreatedAt,
      config,
      players,
      nationDifficultyTiers,
      aiControlledClientIDs,
    },
    turns,
  };
}

async function readJson(file: string): Promise<unknown> {
  // Reading stays outside the `try`, so a missing file keeps its own error and is not reported as
  // bad JSON.
  const text = await readFile(file, "utf8");
  try {
    return JSON.parse(text);
  } catch {
    throw new InputError(`${file}: no game record: the file holds no JSON`);
  }
}

/** The record's times are those of a match at normal speed. */
export async function saveRecord(file: string, match: Match): Promise<void> {
  const { startInfo, game } = match;
  const { turns, winner } = match.log;
  // These are looked up by client ID, to give each player of the start information their own
  // statistics.
  const stats = game.stats().stats();
  const record = buildGameRecord({
    ...startInfo,
    players: startInfo.players.map(({ clientID, username, cosmetics }) => ({
      clientID,
      username,
      cosmetics,
      stats: stats[clientID],
    })),
    start: startInfo.lobbyCreatedAt,
    end: startInfo.lobbyCreatedAt + turns.length * TURN_MS,
    winner: winner ?? undefined,
    turns,
  });
  // `JSON.stringify` throws on a bigint, so the replacer has to convert them.
  await writeFile(file, JSON.stringify(record, bigintReplacer));
}
