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

export interface PublicLobbySettings {
  /** After this time, the leader wins. By default, the game's own limit applies. */
  matchMinutes?: number;
  /** How many coins the site adds to the prizes of each tier. */
  houseBonus: Readonly<Partial<Record<PublicGameType, number>>>;
}

/** Undefined is a free-for-all match. A mode that is listed twice is chosen twice as often. */
const modes: Readonly<Record<PublicGameType, readonly (TeamCountConfig | undefined)[]>> = {
  public_1: [undefined],
  public_10: [undefined],
  public_100: [undefined, undefined, 2, 4],
  public_500: [Duos, Trios, Quads],
  public_1000: [2, 3, 4, 5, 7],
  public_3000: [HumansVsNations],
};

/** Most players prefer maps of real places. */
const mapShares: readonly (readonly [MapCategory, number])[] = [
  ["continental", 0.45],
  ["regional", 0.35],
  ["fantasy", 0.15],
  ["arcade", 0.05],
];

const modifierChances = {
  isCompact: 0.1,
  isRandomSpawn: 0.1,
  isCrowded: 0.1,
  waterNukes: 0.05,
  startingGold: 0.05,
} as const;
const extraGold = 5_000_000;

/** Both player counts make full teams of two, three and four. */
const usualPlayers = 60;
const compactPlayers = 24;
const usualNations = 30;
const usualBots = 400;
/** The winner's prize, in coins, in the tier that costs one coin. */
const prizeOfFirstTier = 100;

/** A random match of the tier, if possible on a map that no other open lobby has. */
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
    // By default, a free-for-all match would have only as many nations as players.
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
    isCompact: happens(modifierChances.isCompact),
    isRandomSpawn: happens(modifierChances.isRandomSpawn),
    isCrowded: happens(modifierChances.isCrowded),
    isHardNations: isAgainstNations && happens(0.5),
    waterNukes: happens(modifierChances.waterNukes) || undefined,
    startingGold: happens(modifierChances.startingGold) ? extraGold : undefined,
  };
}

function chooseMap(otherMaps: readonly GameMapType[]): GameMapType {
  const maps = mapCategories[chooseCategory()];
  const free = maps.filter((map) => !otherMaps.includes(map));
  return pick(free.length > 0 ? free : maps);
}

function chooseCategory(): MapCategory {
  let remaining = Math.random();
  for (const [category, share] of mapShares) {
    remaining -= share;
    if (remaining < 0) return category;
  }
  return "continental";
}

function pick<T>(choices: readonly T[]): T {
  return choices[Math.floor(Math.random() * choices.length)];
}
