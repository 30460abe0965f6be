import type { GameStartInfo } from "../../protocol/match/gameStart";
import { Difficulty, HumansVsNations } from "../../protocol/vocabulary";

/** The share of the nations in each tier. Nations with the lowest ids get the first tier. */
const tierShares = [
  [Difficulty.Easy, 0.4],
  [Difficulty.Medium, 0.3],
  [Difficulty.Hard, 0.2],
  [Difficulty.Impossible, 0.1],
] as const;

/** The difficulty of each nation, by player id. */
export function nationDifficultyTiers(
  { nationDifficultyTiers: given, config }: GameStartInfo,
  ids: readonly string[],
): Map<string, Difficulty> {
  if (given) return new Map(Object.entries(given));
  const isHard =
    config.playerTeams === HumansVsNations && config.publicGameModifiers?.isHardNations === true;
  return isHard ? createHvnDifficultyTiers(ids) : assignDifficultyTiers(ids);
}

export function assignDifficultyTiers(ids: readonly string[]): Map<string, Difficulty> {
  return assignInIdOrder(ids, countDifficultyTiers(ids.length));
}

function createHvnDifficultyTiers(ids: readonly string[]): Map<string, Difficulty> {
  const hard = Math.round(ids.length * 0.6);
  return assignInIdOrder(
    ids,
    new Map([
      [Difficulty.Hard, hard],
      [Difficulty.Impossible, ids.length - hard],
    ]),
  );
}

/** Rounds down, then adds one nation to the tiers that lost most, until the total is right. */
export function countDifficultyTiers(nations: number): Map<Difficulty, number> {
  const total = Math.max(nations, 0);
  const tiers = tierShares.map(([tier, share]) => {
    const exact = total * share;
    return { tier, count: Math.floor(exact), lost: exact - Math.floor(exact) };
  });
  const remainder = total - tiers.reduce((sum, { count }) => sum + count, 0);
  const byLoss = [...tiers].sort((a, b) => b.lost - a.lost);
  for (const tier of byLoss.slice(0, remainder)) tier.count++;
  return new Map(tiers.map(({ tier, count }) => [tier, count]));
}

/** Sorts by id, because ids are random and the same on every machine. */
function assignInIdOrder(
  ids: readonly string[],
  counts: ReadonlyMap<Difficulty, number>,
): Map<string, Difficulty> {
  const tiers = [...counts].flatMap(([tier, count]) => new Array<Difficulty>(count).fill(tier));
  return new Map([...ids].sort().map((id, position) => [id, tiers[position]]));
}
