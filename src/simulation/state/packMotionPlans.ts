import type { MotionPlan } from "../../protocol/match/gameUpdates";

const GRID = 1;
const TRAIN = 2;

/**
 * Packs the number of plans, then each plan: its kind, its length in words, its numbers, the ids of
 * a train's cars, and its path.
 */
export function packMotionPlans(plans: readonly MotionPlan[]): Uint32Array<ArrayBuffer> {
  const words = new Uint32Array(1 + plans.reduce((sum, plan) => sum + lengthOf(plan), 0));
  words[0] = plans.length;
  let start = 1;
  for (const plan of plans) {
    const length = lengthOf(plan);
    const { planId, startTick, path } = plan;
    if (plan.kind === "grid") {
      const { unitId, ticksPerStep } = plan;
      words.set([GRID, length, unitId, planId, startTick, ticksPerStep, path.length], start);
    } else {
      const { engineUnitId, speed, spacing, carUnitIds: cars } = plan;
      const counts = [cars.length, path.length];
      words.set([TRAIN, length, engineUnitId, planId, startTick, speed, spacing, ...counts], start);
      words.set(cars, start + length - path.length - cars.length);
    }
    words.set(path, start + length - path.length);
    start += length;
  }
  return words;
}

function lengthOf(plan: MotionPlan): number {
  if (plan.kind === "grid") return 7 + plan.path.length;
  return 9 + plan.carUnitIds.length + plan.path.length;
}
