const MARGIN_PX = 8;
/** With less room than this, rails ignore the other panels. */
const MIN_ROOM_PX = 180;
/** The height of one button. In the tutorial, the player must see the hint and its button. */
const MIN_ROOM_IN_TUTORIAL_PX = 52;
/** The height of a collapsed rail. */
const MIN_ROOM_OF_COLLAPSED_PX = 96;
/** Panels that are further from the edge of the window aren't neighbours of a rail. */
const REACH_PX = 72;

export type Side = "left" | "right";

const panelsBelow = "attacks-display, control-panel, chat-display, events-display";

/** Returns the CSS for a rail in the middle of the space that the other panels leave free. */
export function placeRail(side: Side, isExpanded: boolean): string {
  const { top, bottom } = freeSpace(side);
  const room = bottom - top;
  return room >= minRoom(isExpanded)
    ? `top: ${top + room / 2}px; max-height: ${room}px`
    : `top: 50%; max-height: ${Math.max(MIN_ROOM_PX, innerHeight - 2 * MARGIN_PX)}px`;
}

function minRoom(isExpanded: boolean): number {
  if (coachPanel()) return MIN_ROOM_IN_TUTORIAL_PX;
  return isExpanded ? MIN_ROOM_PX : MIN_ROOM_OF_COLLAPSED_PX;
}

export function stillFits(rail: Element, side: Side): boolean {
  const box = rail.getBoundingClientRect();
  const { top, bottom } = freeSpace(side);
  // Browsers round the edges of a box.
  return box.top >= top - 1 && box.bottom <= bottom + 1;
}

/**
 * Returns the CSS for a rail that had too little space for all its buttons. The rail grows
 * downwards if it can, so that no button moves.
 */
export function growRail(rail: HTMLElement, side: Side): string {
  const { top } = rail.getBoundingClientRect();
  const wanted = rail.scrollHeight + rail.offsetHeight - rail.clientHeight;
  const height = Math.min(wanted, freeSpace(side).bottom - top);
  return `top: ${top + height / 2}px; max-height: ${height}px`;
}

/** The panels beside the rails appear one after the other when the match begins. */
export function areNeighboursVisible(): boolean {
  return boxesOf(document.querySelectorAll("control-panel, events-display")).length === 2;
}

/** In pixels, from the lower edge of the window. */
export function heightOfPanelsBelow(): number {
  return innerHeight - topOf(boxesOf(document.querySelectorAll(panelsBelow)));
}

function freeSpace(side: Side): { top: number; bottom: number } {
  const above = [
    document.querySelector("spawn-timer"),
    document.querySelector("immunity-timer"),
    document.querySelector("game-left-sidebar"),
    document.querySelector("game-right-sidebar")?.parentElement,
    document.querySelector(".player-info"),
    coachPanel(),
  ];
  const below = document.querySelectorAll(panelsBelow);
  const isNear = ({ left, right }: DOMRect) =>
    side === "left" ? left < REACH_PX : right > innerWidth - REACH_PX;
  const bottomsAbove = boxesOf(above)
    .filter(isNear)
    .map((box) => box.bottom);
  return {
    top: Math.max(0, ...bottomsAbove) + MARGIN_PX,
    bottom: topOf(boxesOf(below).filter(isNear)) - MARGIN_PX,
  };
}

const coachPanel = () => document.querySelector("tutorial-overlay section");

function topOf(boxes: readonly DOMRect[]): number {
  return Math.min(innerHeight, ...boxes.map((box) => box.top));
}

/** The boxes of all visible elements. */
function boxesOf(elements: Iterable<Element | null | undefined>): DOMRect[] {
  return [...elements]
    .flatMap((element) => element?.getBoundingClientRect() ?? [])
    .filter(({ width, height }) => width > 0 && height > 0);
}
