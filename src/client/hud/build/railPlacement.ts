const MARGIN_PX = 8;
/** Phones that lie on their side are held where their rounded corners are. */
const LANDSCAPE_MARGIN_PX = 14;
/** With less room than this the rails ignore their neighbours. */
const MIN_ROOM_PX = 180;

export type Side = "left" | "right";

/** How rails stand on their edges, in the middle of what the other panels leave free. */
export function placeRails(): Record<Side, string> {
  const { middle, maxHeight } = railMetrics();
  const margin = innerWidth > innerHeight ? LANDSCAPE_MARGIN_PX : MARGIN_PX;
  const place = (side: Side) =>
    `top: ${middle}px; max-height: ${maxHeight}px; ` +
    `${side}: max(${margin}px, env(safe-area-inset-${side}))`;
  return { left: place("left"), right: place("right") };
}

function railMetrics(): { middle: number; maxHeight: number } {
  const above = [
    document.querySelector("spawn-timer"),
    document.querySelector("immunity-timer"),
    document.querySelector("game-left-sidebar"),
    document.querySelector("game-right-sidebar")?.parentElement,
  ];
  const below = document.querySelectorAll(
    "attacks-display, control-panel, chat-display, events-display",
  );
  const top = Math.max(0, ...boxesOf(above).map((box) => box.bottom)) + MARGIN_PX;
  const bottom = Math.min(innerHeight, ...boxesOf(below).map((box) => box.top)) - MARGIN_PX;
  const room = bottom - top;
  if (room >= MIN_ROOM_PX) return { middle: top + room / 2, maxHeight: room };
  const maxHeight = Math.max(MIN_ROOM_PX, innerHeight - 2 * MARGIN_PX);
  return { middle: innerHeight / 2, maxHeight };
}

/** Only of those that are there to be seen. */
function boxesOf(elements: Iterable<Element | null | undefined>): DOMRect[] {
  return [...elements]
    .flatMap((element) => element?.getBoundingClientRect() ?? [])
    .filter(({ width, height }) => width > 0 && height > 0);
}
