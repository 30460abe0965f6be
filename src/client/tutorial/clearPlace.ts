const STEP_PX = 24;

interface Place {
  readonly x: number;
  readonly y: number;
}

/** Whether no panel covers the map at this place or at `reach` pixels from it. */
export function isClear({ x, y }: Place, reach: number): boolean {
  const corners = [-reach, reach].flatMap((dx) => [-reach, reach].map((dy) => [x + dx, y + dy]));
  return [[x, y], ...corners].every(
    ([left, top]) => document.elementFromPoint(left, top) instanceof HTMLCanvasElement,
  );
}

/** The place nearest to the middle of the window that no panel covers. */
export function findClearPlace(reach: number): Place {
  const middle = { x: innerWidth / 2, y: innerHeight / 2 };
  const steps = (length: number) =>
    Array.from({ length: Math.ceil(length / STEP_PX) }, (_, step) => (step + 0.5) * STEP_PX);
  const distance = ({ x, y }: Place) => Math.hypot(x - middle.x, y - middle.y);
  const places = steps(innerHeight)
    .flatMap((y) => steps(innerWidth).map((x) => ({ x, y })))
    .sort((one, other) => distance(one) - distance(other));
  return [middle, ...places].find((place) => isClear(place, reach)) ?? middle;
}
