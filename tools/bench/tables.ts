/*
 * Turns the measurements of several matches into two text tables with a column for each match. The
 * first lists speed and memory, the second the classes of executions that take the largest shares
 * of a tick. Both use the same header and the same order of matches, so their columns correspond.
 */
import { distribution, sum, table } from "../figures";
import type { Measurement } from "./job";

/**
 * The most classes that the second table lists. Smaller ones are dropped, so its columns need not
 * add up to 100 %.
 */
const KINDS = 15;

/**
 * Pairs instead of an object, since their order is the order of the columns.
 */
type Measurements = readonly [match: string, measurement: Measurement][];

export function describeMeasurements(measurements: Measurements): string {
  const header = ["", ...measurements.map(([match]) => match)];
  // Builds a name and one cell per match, so that each row is as long as the header, whose first
  // cell is empty for this reason.
  const row = (name: string, value: (measurement: Measurement) => string) => [
    name,
    ...measurements.map(([, measurement]) => value(measurement)),
  ];
  // Times are in milliseconds: 2000 ticks that take 4000 ms together give "4.0 s" and 500 ticks a
  // second. Names that start with spaces refine the row above them. The row "at tick" counts from
  // 0 and shows the first of several equally long ticks. A match needs at least one tick, as the
  // row on the first tick reads `tickMs[0]`.
  const speed = [
    header,
    row("ticks", ({ tickMs }) => `${tickMs.length}`),
    row("whole match", ({ tickMs }) => `${(sum(tickMs) / 1000).toFixed(1)} s`),
    row("ticks a second", ({ tickMs }) => ((1000 * tickMs.length) / sum(tickMs)).toFixed(0)),
    row("mean of a tick", ({ tickMs }) => ms(distribution(tickMs).mean)),
    row("median", ({ tickMs }) => ms(distribution(tickMs).median)),
    row("99 of 100 under", ({ tickMs }) => ms(distribution(tickMs).p99)),
    row("999 of 1000 under", ({ tickMs }) => ms(distribution(tickMs).p999)),
    row("longest", ({ tickMs }) => ms(Math.max(...tickMs))),
    row("  at tick", ({ tickMs }) => `${tickMs.indexOf(Math.max(...tickMs))}`),
    row("until the first tick", ({ loadMs, tickMs }) => ms(loadMs + tickMs[0])),
    row("memory after loading", ({ memory }) => mb(memory.loaded)),
    row("  halfway", ({ memory }) => mb(memory.halfway)),
    row("  at the end", ({ memory }) => mb(memory.end)),
    row("  of the process at most", ({ memory }) => mb(memory.peak)),
  ];
  return [...table(speed, [0]), "", ...table(shares(header, measurements), [0])].join("\n");
}

/** The share of each class of executions in the time of a tick, the largest first. */
function shares(header: string[], measurements: Measurements): string[][] {
  // A class that did not run in a match has no entry there and counts as 0. With 30 ms of 120 ms
  // measured, the share is 0.25, shown as "25.0 %".
  const share = ({ executionMs, measuredTicksMs }: Measurement, kind: string) =>
    (executionMs[kind] ?? 0) / measuredTicksMs;
  // Collects the classes of all matches, so that one that ran in a single match still gets a row.
  const kinds = new Set(measurements.flatMap(([, { executionMs }]) => Object.keys(executionMs)));
  // Adds shares and not milliseconds, so that a long match has no more weight than a short one:
  // shares of 0.2 and 0.1 rank a class at 0.3.
  const total = (kind: string) => sum(measurements.map(([, one]) => share(one, kind)));
  // Ranks over all matches together, so a single column need not be in descending order.
  const largest = [...kinds].sort((a, b) => total(b) - total(a)).slice(0, KINDS);
  return [
    header,
    ...largest.map((kind) => [
      kind,
      ...measurements.map(([, one]) => `${(100 * share(one, kind)).toFixed(1)} %`),
    ]),
  ];
}

function ms(value: number): string {
  return `${value.toFixed(1)} ms`;
}

/**
 * Counts a megabyte as 1,000,000 bytes, so 256,000,000 bytes give "256 MB".
 */
function mb(bytes: number): string {
  return `${(bytes / 1e6).toFixed(0)} MB`;
}
