/** Two presses further apart aren't a double click. The distance is x plus y, in pixels. */
const DOUBLE_CLICK_MS = 250;
const DOUBLE_CLICK_DISTANCE = 30;

interface Press {
  readonly x: number;
  readonly y: number;
  readonly element: Element;
  time: number;
}

/**
 * Drops the second half of a double click if the element of the first half has gone or is covered.
 * Else the press would hit the new element there, which the player did not mean.
 */
export function installDoubleClickGuard(): void {
  let last: Press | null = null;
  let isStray = false;

  const handlePress = (event: PointerEvent): void => {
    const { x, y, timeStamp: time, target } = event;
    isStray = false;
    if (last && isSecondHalf(last, event) && !isMeant(last, target)) {
      isStray = true;
      event.stopImmediatePropagation();
      // Drop a third click as well.
      last.time = time;
    } else if (target instanceof Element) {
      // The button may replace its content between the two presses.
      last = { x, y, time, element: target.closest("button") ?? target };
    }
  };
  const dropStray = (event: MouseEvent): void => {
    // A tap clicks when the finger goes up. By then the first tap may have changed the page.
    const isLate = event.detail > 1 && last !== null && !isMeant(last, event.target);
    if (!isStray && !isLate) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  // Enter and Space also send clicks, which must never be dropped.
  const forget = (): void => {
    isStray = false;
  };
  addEventListener("pointerdown", handlePress, { capture: true });
  // `mousedown` would select the text under the pointer.
  addEventListener("mousedown", dropStray, { capture: true });
  addEventListener("click", dropStray, { capture: true });
  addEventListener("keydown", forget, { capture: true });
}

function isSecondHalf(first: Press, { x, y, timeStamp }: PointerEvent): boolean {
  const distance = Math.abs(x - first.x) + Math.abs(y - first.y);
  return timeStamp - first.time < DOUBLE_CLICK_MS && distance < DOUBLE_CLICK_DISTANCE;
}

/** Whether the press after this one is meant for `target`, not for an element that has gone. */
function isMeant({ x, y, element }: Press, target: EventTarget | null): boolean {
  // The map opens its menu under the pointer, and fast players choose from it at once.
  if (element.matches("canvas")) return true;
  const isSame = target instanceof Element && element.contains(target);
  // Browsers count a tap close to a button as a press of it, though the button is not at (x, y).
  return isSame || element.contains(document.elementFromPoint(x, y));
}
