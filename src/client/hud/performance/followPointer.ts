/** Reports the moves of a pressed pointer anywhere on the page, until its release or an abort. */
export function followPointer(
  press: PointerEvent,
  onMove: (event: PointerEvent) => void,
  onEnd: () => void,
): AbortController {
  press.preventDefault();
  press.stopPropagation();
  const drag = new AbortController();
  const { signal } = drag;
  signal.addEventListener("abort", onEnd);
  const listen = (type: "pointermove" | "pointerup" | "pointercancel", run: typeof onMove) => {
    const listener = (event: PointerEvent) => {
      if (event.pointerId === press.pointerId) run(event);
    };
    addEventListener(type, listener, { signal });
  };
  listen("pointermove", onMove);
  listen("pointerup", () => drag.abort());
  listen("pointercancel", () => drag.abort());
  return drag;
}
