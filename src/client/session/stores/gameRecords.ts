import type { GameConfig } from "../../../protocol/match/gameConfig";
import { bigintReplacer } from "../../../protocol/match/gameRecord";
import type { GameRecord } from "../../../protocol/match/gameRecordSchema";
import { localStore } from "../../foundation/storage";

const key = "game-records";
const maxGames = 50;
/** In characters. The browser allows a few million for these records and all other data. */
const maxLength = 1_000_000;

interface PlayedGame {
  /** Empty if the player joined before the match's rules were known. */
  lobby: Partial<GameConfig>;
  gameRecord?: GameRecord;
}

/** The games by id, the oldest first. */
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

/** Runs in a later task, because writing a long record would delay the match. */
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

/** The newest games that fit into the limits, as JSON. */
function newestGames(games: PlayedGames): string {
  const entries: string[] = [];
  let length = 0;
  for (const [gameID, game] of Object.entries(games).reverse().slice(0, maxGames)) {
    const entry = `${JSON.stringify(gameID)}:${JSON.stringify(game, bigintReplacer)}`;
    length += entry.length;
    if (length > maxLength) break;
    entries.unshift(entry);
  }
  return `{${entries.join()}}`;
}
