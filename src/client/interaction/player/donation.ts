import { clamp } from "../../../simulation/basics/numbers";
import type { MatchRules } from "../../session/view/MatchRules";
import type { PlayerView } from "../../session/view/PlayerView";

export type Resource = "troops" | "gold";

/** What one player has of something, and how much of it another can take. */
export interface Means {
  readonly available: number;
  /** Null for any amount. */
  readonly capacity: number | null;
}

export function meansOf(
  resource: Resource,
  giver: PlayerView | null | undefined,
  receiver: PlayerView,
  rules: MatchRules,
): Means {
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

export function limitAmount(amount: number, { available, capacity }: Means): number {
  return clamp(amount, 0, Math.min(available, capacity ?? available));
}

/** Of all that there is, not of what can be taken: beyond the cap, the amount stays there. */
export function shareOf(percent: number, means: Means): number {
  return limitAmount(Math.floor((means.available * percent) / 100), means);
}

export function percentOf(amount: number, { available }: Means): number {
  return available === 0 ? 0 : clamp(Math.round((amount / available) * 100), 0, 100);
}
