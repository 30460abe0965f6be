import { clamp } from "../../../simulation/basics/numbers";
import type { MatchRules } from "../../session/view/MatchRules";
import type { PlayerView } from "../../session/view/PlayerView";

export type Resource = "troops" | "gold";

/** How much of a resource the giver has, and how much of it the receiver can take. */
export interface DonationLimits {
  readonly available: number;
  /** Null if the receiver can take any amount. */
  readonly capacity: number | null;
}

export function donationLimits(
  resource: Resource,
  giver: PlayerView | null | undefined,
  receiver: PlayerView,
  rules: MatchRules,
): DonationLimits {
  const has = resource === "troops" ? giver?.troops() : giver?.gold();
  return {
    available: giver?.isAlive() ? Number(has) : 0,
    capacity: capacityOf(resource, receiver, rules),
  };
}

function capacityOf(resource: Resource, receiver: PlayerView, rules: MatchRules): number | null {
  if (!receiver.isAlive()) return 0;
  if (resource === "gold") return null;
  return Math.max(0, Math.floor(rules.maxTroops(receiver) - receiver.troops()));
}

export function limitAmount(amount: number, { available, capacity }: DonationLimits): number {
  return clamp(amount, 0, Math.min(available, capacity ?? available));
}

/** The percentage of all that the giver has, reduced to what the receiver can take. */
export function shareOf(percent: number, limits: DonationLimits): number {
  return limitAmount(Math.floor((limits.available * percent) / 100), limits);
}

export function percentOf(amount: number, { available }: DonationLimits): number {
  return available === 0 ? 0 : clamp(Math.round((amount / available) * 100), 0, 100);
}
