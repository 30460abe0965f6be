/** Further apart, in time or in pixels across and down together, two presses are no double click. */
const DOUBLE_CLICK_MS = 250;
const DOUBLE_CLICK_DISTANCE = 30;

interface Press {
  readonly x: number;
  readonly y: number;
  readonly element: Element;
  time: number;
}

/**
 * The second half of a double click is meant for what lay there at the first. Where that is gone
 * by now, or something lies over it, nobody hears of the press.
 */
export function installDoubleClickGuard(): void {
  let last: Press | null = null;
  let isStray = false;

  const judge = (event: PointerEvent): void => {
    const { x, y, timeStamp: time, target } = event;
    isStray = false;
    if (last && isSecondHalf(last, event) && !isMeant(last, target)) {
      isStray = true;
      event.stopImmediatePropagation();
      // Some hands click three times.
      last.time = time;
    } else if (target instanceof Element) {
      // A button may draw itself anew.
      last = { x, y, time, element: target.closest("button") ?? target };
    }
  };
  const drop = (event: MouseEvent): void => {
    // A finger clicks when it is up again, and by then the first half may have changed the page.
    const isLate = event.detail > 1 && last !== null && !isMeant(last, event.target);
    if (!isStray && !isLate) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  // A key also clicks, wherever the pointer was last.
  const forget = (): void => {
    isStray = false;
  };
  addEventListener("pointerdown", judge, { capture: true });
  // This one would select the text that lies there now.
  addEventListener("mousedown", drop, { capture: true });
  addEventListener("click", drop, { capture: true });
  addEventListener("keydown", forget, { capture: true });
}

function isSecondHalf(first: Press, { x, y, timeStamp }: PointerEvent): boolean {
  const distance = Math.abs(x - first.x) + Math.abs(y - first.y);
  return timeStamp - first.time < DOUBLE_CLICK_MS && distance < DOUBLE_CLICK_DISTANCE;
}

/** Whether what comes after a press is for the target, and not for something that has gone. */
function isMeant({ x, y, element }: Press, target: EventTarget | null): boolean {
  // The map opens its menu under the pointer, and quick hands choose from it at once.
  if (element.matches("canvas")) return true;
  const isSame = target instanceof Element && element.contains(target);
  // A finger that just misses a button presses it all the same, though none lies at its place.
  return isSame || element.contains(document.elementFromPoint(x, y));
}
