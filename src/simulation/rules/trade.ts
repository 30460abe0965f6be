import { exp } from "../basics/exactMath";
import { clamp, sigmoid } from "../basics/numbers";

/** The relation between the owner of a train and the owner of a station. */
export type TrainRelation = "self" | "team" | "ally" | "other";

const trainGold: Readonly<Record<TrainRelation, number>> = {
  self: 10_000,
  team: 25_000,
  other: 25_000,
  ally: 35_000,
};

export function trainStopGold(relation: TrainRelation): number {
  return trainGold[relation];
}

export function voyageGold(distance: number, shortRange: number): number {
  return 50_000 / (1 + exp(-0.03 * (distance - shortRange))) + 50 * distance;
}

/**
 * Each attempt launches a trade ship with a probability of 1 in this number. The number rises with
 * the trade ships of the match and falls with the failed attempts, `rejections`.
 */
export function tradeShipSpawnRate(rejections: number, tradeShips: number): number {
  const base = 100 * (1 / (rejections + 1));
  return Math.floor(base / (1 - sigmoid(tradeShips, Math.LN2 / 50, 200)));
}

/** How many of the nearest ports trade ships prefer. The number can be a fraction. */
export function proximityBonusPortsNb(ports: number): number {
  return clamp(ports / 3, 4, ports);
}
