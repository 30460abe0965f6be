const MARGIN_PX = 8;
/** Phones that lie on their side are held where their rounded corners are. */
const LANDSCAPE_MARGIN_PX = 14;
/** With less room than this the rails ignore their neighbours. */
const MIN_ROOM_PX = 180;
/** What is further from its edge is no neighbour of a rail. */
const REACH_PX = 72;

export type Side = "left" | "right";

/** As styles: the rails on their edges, and what is chosen below them. */
export type RailPlaces = Readonly<Record<Side | "choice", string>>;

/** In the middle of what the other panels leave free. */
export function placeRails(): RailPlaces {
  const above = boxesOf([
    document.querySelector("spawn-timer"),
    document.querySelector("immunity-timer"),
    document.querySelector("game-left-sidebar"),
    document.querySelector("game-right-sidebar")?.parentElement,
  ]);
  const below = boxesOf(
    document.querySelectorAll("attacks-display, control-panel, chat-display, events-display"),
  );
  const margin = innerWidth > innerHeight ? LANDSCAPE_MARGIN_PX : MARGIN_PX;
  const place = (side: Side) => {
    const isNear = ({ left, right }: DOMRect) =>
      side === "left" ? left < REACH_PX : right > innerWidth - REACH_PX;
    const { middle, maxHeight } = railMetrics(above.filter(isNear), below.filter(isNear));
    return (
      `top: ${middle}px; max-height: ${maxHeight}px; ` +
      `${side}: max(${margin}px, env(safe-area-inset-${side}))`
    );
  };
  const foot = innerHeight - topOf(below) + MARGIN_PX;
  const choice = `bottom: max(${foot}px, 4.5rem + env(safe-area-inset-bottom))`;
  return { left: place("left"), right: place("right"), choice };
}

function railMetrics(
  above: readonly DOMRect[],
  below: readonly DOMRect[],
): { middle: number; maxHeight: number } {
  const top = Math.max(0, ...above.map((box) => box.bottom)) + MARGIN_PX;
  const room = topOf(below) - MARGIN_PX - top;
  if (room >= MIN_ROOM_PX) return { middle: top + room / 2, maxHeight: room };
  const maxHeight = Math.max(MIN_ROOM_PX, innerHeight - 2 * MARGIN_PX);
  return { middle: innerHeight / 2, maxHeight };
}

function topOf(boxes: readonly DOMRect[]): number {
  return Math.min(innerHeight, ...boxes.map((box) => box.top));
}

/** Only of those that are there to be seen. */
function boxesOf(elements: Iterable<Element | null | undefined>): DOMRect[] {
  return [...elements]
    .flatMap((element) => element?.getBoundingClientRect() ?? [])
    .filter(({ width, height }) => width > 0 && height > 0);
}
