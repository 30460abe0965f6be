import { isPaidFfaLobby } from "../../protocol/lobby/takeover";
import type { GameConfig } from "../../protocol/match/gameConfig";
import type { ManifestNation } from "../../protocol/match/terrain";
import {
  GameMapSize,
  GameMode,
  GameType,
  HumansVsNations,
  PlayerType,
} from "../../protocol/vocabulary";
import type { SeededRandom } from "../basics/SeededRandom";
import { Cell } from "../board/Cell";
import { Nation, PlayerInfo } from "../model/PlayerInfo";
import { generateUniqueNationName } from "./playerNames";

/** The nations of a match: those of the map, fewer of them, or more. */
export function createNationRoster(
  config: GameConfig,
  onMap: readonly ManifestNation[],
  humans: number,
  random: SeededRandom,
): Nation[] {
  const count = chosenNationCount(config, onMap.length, humans);
  return count === undefined
    ? onMap.map((nation) => nationOfMap(nation, random))
    : pickNations(count, onMap, random);
}

/** Undefined where a match has just the nations of its map. */
export function chosenNationCount(
  config: GameConfig,
  onMap: number,
  humans: number,
): number | undefined {
  const { nations } = config;
  if (nations === "disabled") return 0;
  if (nations !== "default") return nations;
  if (config.gameType !== GameType.Public) return undefined;
  if (isHumansVsNations(config) || isPaidFfaLobby(config)) return humans;
  return config.gameMapSize === GameMapSize.Compact ? compactNationCount(onMap) : undefined;
}

/** Random nations of the map, and generated ones when it has too few. */
function pickNations(
  count: number,
  onMap: readonly ManifestNation[],
  random: SeededRandom,
): Nation[] {
  const picked = random.shuffleArray(onMap).slice(0, count);
  const nations = picked.map((nation) => nationOfMap(nation, random));
  const names = new Set(picked.map(({ name }) => name));
  while (nations.length < count) {
    const name = generateUniqueNationName(random, names);
    names.add(name);
    nations.push(new Nation(undefined, nationInfo(name, random)));
  }
  return nations;
}

function compactNationCount(count: number): number {
  return count === 0 ? 0 : Math.max(1, Math.floor(count * 0.25));
}

function isHumansVsNations({ gameMode, playerTeams }: GameConfig): boolean {
  return gameMode === GameMode.Team && playerTeams === HumansVsNations;
}

function nationOfMap({ name, coordinates: [x, y] }: ManifestNation, random: SeededRandom): Nation {
  return new Nation(new Cell(x, y), nationInfo(name, random));
}

function nationInfo(name: string, random: SeededRandom): PlayerInfo {
  return new PlayerInfo(name, PlayerType.Nation, null, random.nextID());
}
