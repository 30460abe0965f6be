/*
 * Decodes motion plans from one array of words. The first word is the number of records, and each
 * record begins with its kind and its total length, by which the loop finds the next one.
 */
import type { MotionPlan } from "../../../protocol/match/gameUpdates";

const GRID = 1;
const TRAIN = 2;
const GRID_HEADER = 7;
const TRAIN_HEADER = 9;

/** Reads the plans that the simulation has packed. Invalid records are left out. */
export function unpackMotionPlans(words: Uint32Array): MotionPlan[] {
  const plans: MotionPlan[] = [];
  let left = words[0] ?? 0;
  let start = 1;
  while (left > 0 && start + 2 <= words.length) {
    const length = words[start + 1];
    // A length below 2 can't even cover these two words, and 0 would never move on. Without a
    // usable length the next start is unknown, so reading stops and keeps the plans found so far.
    if (length < 2 || start + length > words.length) break;
    const plan = readPlan(words.subarray(start, start + length));
    if (plan) plans.push(plan);
    start += length;
    left--;
  }
  return plans;
}

function readPlan(record: Uint32Array): MotionPlan | null {
  const [kind] = record;
  if (kind === GRID && record.length >= GRID_HEADER) {
    const [, , unitId, planId, startTick, ticksPerStep, steps] = record;
    // The length must match exactly: 3 steps need 7 + 3 = 10 words.
    if (GRID_HEADER + steps !== record.length) return null;
    const path = record.slice(GRID_HEADER);
    return { kind: "grid", unitId, planId, startTick, ticksPerStep, path };
  }
  if (kind === TRAIN && record.length >= TRAIN_HEADER) {
    const [, , engineUnitId, planId, startTick, speed, spacing, cars, steps] = record;
    // With 2 cars and 5 steps the record has 9 + 2 + 5 = 16 words: cars at 9 and 10, the path from
    // 11. Here slice copies the path, so it doesn't share the packed buffer.
    if (TRAIN_HEADER + cars + steps !== record.length) return null;
    const carUnitIds = [...record.subarray(TRAIN_HEADER, TRAIN_HEADER + cars)];
    const path = record.slice(TRAIN_HEADER + cars);
    return { kind: "train", engineUnitId, carUnitIds, planId, startTick, speed, spacing, path };
  }
  return null;
}
