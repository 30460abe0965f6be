import { exp } from "../basics/exactMath";
import { clamp, sigmoid } from "../basics/numbers";

/** How the owner of a train stands to the owner of the station where it stops. */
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

/** One try in so many launches a ship: fewer on a crowded sea, more after failures. */
export function tradeShipSpawnRate(rejections: number, tradeShips: number): number {
  const patience = 100 * (1 / (rejections + 1));
  return Math.floor(patience / (1 - sigmoid(tradeShips, Math.LN2 / 50, 200)));
}

/** How many of the nearest ports a trade ship prefers. */
export function proximityBonusPortsNb(ports: number): number {
  return clamp(ports / 3, 4, ports);
}
