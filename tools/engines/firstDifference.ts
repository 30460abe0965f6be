/*
 * Narrows down where two runs of a match part, by playing it up to three times on each side.
 * Digests of every 100th tick find the rough place, digests of every tick find the exact one, and
 * a full description of that tick shows the value. Digests are paired by position, so both runs
 * must report the same ticks.
 */
import type { MatchDigest } from "./digestState";
import { type StatePart, stateParts } from "./matchState";
import type { Playing, PortableMatch } from "./PortableMatch";

/** One way to play a match, with its name for the report. */
export interface Run {
  name: string;
  match: PortableMatch;
  engine: string;
  playing?: Playing;
}

/** Describes the first difference between two runs of a match. Null if there is none. */
export async function firstDifference(
  one: Run,
  other: Run,
  parts: readonly StatePart[] = stateParts,
): Promise<string | null> {
  const coarse = await findTick([one, other], { from: 0, every: 100 }, parts);
  if (coarse === null) return null;
  // If tick 300 is the first to differ, 200 was still equal, so the search covers 201 to 300.
  const from = Math.max(0, coarse - 99);
  const tick = await findTick([one, other], { from, every: 1, to: coarse }, parts);
  // The second search plays the match anew, so a difference that doesn't repeat ends up here.
  if (tick === null)
    return `${one.name} and ${other.name} differed only in the first of two comparisons.`;

  const [ones, others] = await Promise.all(
    [one, other].map(async ({ match, engine, playing }) => {
      const lines = await match.describe(engine, tick, playing);
      // Drops the parts left out of the comparison, which could otherwise be reported as the
      // difference.
      return lines.filter((line) => parts.some((part) => line.startsWith(`${part}:`)));
    }),
  );
  const place = ones.findIndex((line, i) => line !== others[i]);
  return [
    `The first difference is at tick ${tick}:`,
    `  ${one.name}: ${excerpt(ones[place], others[place])}`,
    `  ${other.name}: ${excerpt(others[place], ones[place])}`,
  ].join("\n");
}

async function findTick(
  runs: readonly Run[],
  digest: { from: number; every: number; to?: number },
  parts: readonly StatePart[],
): Promise<number | null> {
  const [ones, others] = await Promise.all(
    runs.map(({ match, engine, playing }) => match.digests(engine, { ...playing, digest })),
  );
  // The match's own hash counts even if `parts` is a selection.
  const differs = (a: MatchDigest, b: MatchDigest) =>
    a.hash !== b.hash || parts.some((part) => a.parts[part] !== b.parts[part]);
  // `??` keeps tick 0, which is a valid result.
  return ones.find((digest, i) => differs(digest, others[i]))?.tick ?? null;
}

const CONTEXT = 60;

/** The beginning of a long line, and its part around the first character that differs. */
function excerpt(line = "nothing", other = ""): string {
  // If the lines part at character 200, this shows characters 0 to 59 and 140 to 259. Below 120,
  // the first 180 characters include the place.
  let place = 0;
  while (place < line.length && line[place] === other[place]) place++;
  if (place < 2 * CONTEXT) return line.slice(0, 3 * CONTEXT);
  return `${line.slice(0, CONTEXT)} ... ${line.slice(place - CONTEXT, place + CONTEXT)}`;
}
