import { type PublicGameType, publicTierFee } from "../../protocol/lobby/tiers";
import { type GameMapType, type MapCategory, mapCategories } from "../../protocol/maps";
import type { GameConfig, PublicGameModifiers } from "../../protocol/match/gameConfig";
import {
  Difficulty,
  Duos,
  GameMapSize,
  GameMode,
  GameType,
  HumansVsNations,
  Quads,
  type TeamCountConfig,
  Trios,
} from "../../protocol/vocabulary";

/** What an operator can set. */
export interface PublicLobbySettings {
  /** After this the leader wins. None leaves it to the rules. */
  matchMinutes?: number;
  /** What the house adds to the prizes, in coins. */
  houseBonus: Readonly<Partial<Record<PublicGameType, number>>>;
}

/** Undefined is everybody for themselves. A mode that stands twice comes twice as often. */
const modes: Readonly<Record<PublicGameType, readonly (TeamCountConfig | undefined)[]>> = {
  public_1: [undefined],
  public_10: [undefined],
  public_100: [undefined, undefined, 2, 4],
  public_500: [Duos, Trios, Quads],
  public_1000: [2, 3, 4, 5, 7],
  public_3000: [HumansVsNations],
};

/** Most players want a map that they know. */
const mapShares: readonly (readonly [MapCategory, number])[] = [
  ["continental", 0.45],
  ["regional", 0.35],
  ["fantasy", 0.15],
  ["arcade", 0.05],
];

const specials = {
  isCompact: 0.1,
  isRandomSpawn: 0.1,
  isCrowded: 0.1,
  waterNukes: 0.05,
  startingGold: 0.05,
} as const;
const givenGold = 5_000_000;

/** Numbers that make full teams of two, three and four. */
const usualPlayers = 60;
const compactPlayers = 24;
const usualNations = 30;
const usualBots = 400;
/** One coin buys a chance of this many. */
const prizeOfFirstTier = 100;

/** A match such as the tier offers, on a map that no other open lobby has. */
export function choosePublicConfig(
  tier: PublicGameType,
  { matchMinutes, houseBonus }: PublicLobbySettings,
  otherMaps: readonly GameMapType[],
): GameConfig {
  const playerTeams = pick(modes[tier]);
  const modifiers = chooseModifiers(playerTeams === HumansVsNations);
  const size = modifiers.isCompact ? 0.25 : 1;
  const isFfa = playerTeams === undefined;
  return {
    gameMap: chooseMap(otherMaps),
    gameMapSize: modifiers.isCompact ? GameMapSize.Compact : GameMapSize.Normal,
    gameType: GameType.Public,
    gameMode: isFfa ? GameMode.FFA : GameMode.Team,
    playerTeams,
    difficulty: Difficulty.Medium,
    // Left to the rules, everybody for themselves would meet one nation each.
    nations: isFfa ? Math.round(usualNations * size) : "default",
    bots: usualBots * size,
    maxPlayers:
      (modifiers.isCompact ? compactPlayers : usualPlayers) * (modifiers.isCrowded ? 2 : 1),
    donateGold: !isFfa,
    donateTroops: !isFfa,
    infiniteGold: false,
    infiniteTroops: false,
    instantBuild: false,
    randomSpawn: modifiers.isRandomSpawn,
    autoSpawnUnplacedHumans: true,
    waterNukes: modifiers.waterNukes,
    startingGold: modifiers.startingGold,
    publicGameModifiers: modifiers,
    maxTimerValue: matchMinutes,
    entryFee: publicTierFee(tier),
    guaranteedWinnerNetPrize: tier === "public_1" ? prizeOfFirstTier : undefined,
    housePrizePoolBonus: houseBonus[tier],
  };
}

function chooseModifiers(isAgainstNations: boolean): PublicGameModifiers {
  const happens = (chance: number) => Math.random() < chance;
  return {
    isCompact: happens(specials.isCompact),
    isRandomSpawn: happens(specials.isRandomSpawn),
    isCrowded: happens(specials.isCrowded),
    isHardNations: isAgainstNations && happens(0.5),
    waterNukes: happens(specials.waterNukes) || undefined,
    startingGold: happens(specials.startingGold) ? givenGold : undefined,
  };
}

function chooseMap(otherMaps: readonly GameMapType[]): GameMapType {
  const maps = mapCategories[chooseCategory()];
  const free = maps.filter((map) => !otherMaps.includes(map));
  return pick(free.length > 0 ? free : maps);
}

function chooseCategory(): MapCategory {
  let lot = Math.random();
  for (const [category, share] of mapShares) {
    lot -= share;
    if (lot < 0) return category;
  }
  return "continental";
}

function pick<T>(choices: readonly T[]): T {
  return choices[Math.floor(Math.random() * choices.length)];
}
