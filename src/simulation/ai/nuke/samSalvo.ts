/** A loaded missile of a silo. */
export interface LaunchSlot {
  flightTicks: number;
  canBeIntercepted: boolean;
}

/**
 * Plans a salvo of which `bombs` bombs arrive within `window` ticks, before SAM launchers can
 * reload. Returns the waiting ticks of each slot that is needed, in firing order, or null if too
 * few bombs would arrive.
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

  let largestGroup: typeof usable = [];
  for (const [start, { flightTicks: shortest }] of usable.entries()) {
    const group = usable.slice(start).filter(({ flightTicks }) => flightTicks - shortest <= window);
    if (group.length > largestGroup.length) largestGroup = group;
  }
  if (largestGroup.length < bombs) return null;

  const chosen = largestGroup.sort((a, b) => a.place - b.place).slice(0, bombs);
  const firstArrival = Math.min(...chosen.map(({ flightTicks }) => flightTicks));
  const arrivalInterval = Math.max(1, Math.floor(window / bombs));
  const delays = new Array<number>(chosen[bombs - 1].place + 1).fill(0);
  for (const [k, { flightTicks, place }] of chosen.entries()) {
    delays[place] = Math.max(0, firstArrival + k * arrivalInterval - flightTicks);
  }
  return delays;
}
