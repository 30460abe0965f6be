import type { GameConfig } from "../../../protocol/match/gameConfig";
import { bigintReplacer } from "../../../protocol/match/gameRecord";
import type { GameRecord } from "../../../protocol/match/gameRecordSchema";
import { localStore } from "../../foundation/storage";

const key = "game-records";
const keptGames = 50;
/** In characters. The store holds a few millions, and tokens and settings need room in it, too. */
const keptLength = 1_000_000;

interface PlayedGame {
  /** Empty when the player joined before the configuration was known. */
  lobby: Partial<GameConfig>;
  gameRecord?: GameRecord;
}

/** By game id, the oldest first. */
type PlayedGames = Record<string, PlayedGame>;

let startTime: number | undefined;

/** In milliseconds since the epoch. */
export function gameStartTime(): number | undefined {
  return startTime;
}

export function recordGameStart(gameID: string, config: Partial<GameConfig> = {}): void {
  startTime = Date.now();
  changeLater((games) => {
    delete games[gameID];
    games[gameID] = { lobby: config };
  });
}

export function recordGameEnd(record: GameRecord): void {
  changeLater((games) => {
    const game = games[record.info.gameID];
    if (game) game.gameRecord = record;
    else console.log("LocalPersistantStats: game not found");
  });
}

/** A long record takes a moment to write, which the match must not wait for. */
function changeLater(change: (games: PlayedGames) => void): void {
  setTimeout(() => {
    const games = readGames();
    change(games);
    localStore.set(key, newestGames(games));
  }, 0);
}

function readGames(): PlayedGames {
  try {
    const stored: unknown = JSON.parse(localStore.get(key) ?? "{}");
    return typeof stored === "object" && stored !== null ? (stored as PlayedGames) : {};
  } catch {
    return {};
  }
}

/** The JSON text of as many games as there is room for. */
function newestGames(games: PlayedGames): string {
  const entries: string[] = [];
  let length = 0;
  for (const [gameID, game] of Object.entries(games).reverse().slice(0, keptGames)) {
    const entry = `${JSON.stringify(gameID)}:${JSON.stringify(game, bigintReplacer)}`;
    length += entry.length;
    if (length > keptLength) break;
    entries.unshift(entry);
  }
  return `{${entries.join()}}`;
}
