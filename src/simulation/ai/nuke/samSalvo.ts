/** One missile of a silo that is ready, in the order in which silos will fire. */
export interface LaunchSlot {
  flightTicks: number;
  canBeIntercepted: boolean;
}

/**
 * A salvo of which so many bombs arrive one shortly after the other, too fast for
 * launchers that reload. Answers how long each slot waits, up to the last one needed,
 * or null when there are too few good slots.
 */
export function planSalvo(
  slots: readonly LaunchSlot[],
  bombs: number,
  window: number,
): number[] | null {
  const usable = slots
    .map(({ flightTicks, canBeIntercepted }, place) => ({ flightTicks, canBeIntercepted, place }))
    .filter(({ canBeIntercepted }) => !canBeIntercepted)
    .sort((a, b) => a.flightTicks - b.flightTicks);

  let run: typeof usable = [];
  for (const [start, { flightTicks: shortest }] of usable.entries()) {
    const together = usable
      .slice(start)
      .filter(({ flightTicks }) => flightTicks - shortest <= window);
    if (together.length > run.length) run = together;
  }
  if (run.length < bombs) return null;

  const chosen = run.sort((a, b) => a.place - b.place).slice(0, bombs);
  const firstArrival = Math.min(...chosen.map(({ flightTicks }) => flightTicks));
  const stagger = Math.max(1, Math.floor(window / bombs));
  const delays = new Array<number>(chosen[bombs - 1].place + 1).fill(0);
  for (const [k, { flightTicks, place }] of chosen.entries()) {
    delays[place] = Math.max(0, firstArrival + k * stagger - flightTicks);
  }
  return delays;
}
