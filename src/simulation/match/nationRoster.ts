/*
 * Decides how many nations a match has and creates them. If the settings ask for no particular
 * number, the nations of the map are used in their order. Otherwise some are picked at random, and
 * generated ones without a spawn cell fill the gap. Names and ids draw from the same random
 * generator, so the order of the calls is part of the result.
 */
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

/** Creates the nations of a match. `humans` is the number of human players. */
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

/** The number of nations. Undefined means exactly the nations of the map. */
export function chosenNationCount(
  config: GameConfig,
  onMap: number,
  humans: number,
): number | undefined {
  const { nations } = config;
  // The order of the checks matters: an explicit setting wins over the rules for public matches
  // below.
  if (nations === "disabled") return 0;
  if (nations !== "default") return nations;
  if (config.gameType !== GameType.Public) return undefined;
  if (isHumansVsNations(config) || isPaidFfaLobby(config)) return humans;
  return config.gameMapSize === GameMapSize.Compact ? compactNationCount(onMap) : undefined;
}

/** Picks random nations of the map, and adds generated ones if the map has too few. */
function pickNations(
  count: number,
  onMap: readonly ManifestNation[],
  random: SeededRandom,
): Nation[] {
  // `slice` takes all nations if `count` is larger than the map's number, and the loop below adds
  // the rest.
  const picked = random.shuffleArray(onMap).slice(0, count);
  const nations = picked.map((nation) => nationOfMap(nation, random));
  const names = new Set(picked.map(({ name }) => name));
  while (nations.length < count) {
    const name = generateUniqueNationName(random, names);
    // Without this, a later round could generate the same name again.
    names.add(name);
    nations.push(new Nation(undefined, nationInfo(name, random)));
  }
  return nations;
}

function compactNationCount(count: number): number {
  // At least one nation remains if the map has any: 3 * 0.25 rounds down to 0 and becomes 1.
  return count === 0 ? 0 : Math.max(1, Math.floor(count * 0.25));
}

function isHumansVsNations({ gameMode, playerTeams }: GameConfig): boolean {
  return gameMode === GameMode.Team && playerTeams === HumansVsNations;
}

function nationOfMap({ name, coordinates: [x, y] }: ManifestNation, random: SeededRandom): Nation {
  return new Nation(new Cell(x, y), nationInfo(name, random));
}

function nationInfo(name: string, random: SeededRandom): PlayerInfo {
  // The id also decides the difficulty, because tiers are given out in the order of the ids.
  return new PlayerInfo(name, PlayerType.Nation, null, random.nextID());
}
