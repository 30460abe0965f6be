/** Reports the moves of a pointer that has pressed, wherever it goes, until it lets go. */
export function followPointer(
  press: PointerEvent,
  onMove: (event: PointerEvent) => void,
  onEnd: () => void,
): AbortController {
  press.preventDefault();
  press.stopPropagation();
  const hold = new AbortController();
  const { signal } = hold;
  signal.addEventListener("abort", onEnd);
  const listen = (type: "pointermove" | "pointerup" | "pointercancel", run: typeof onMove) => {
    const listener = (event: PointerEvent) => {
      if (event.pointerId === press.pointerId) run(event);
    };
    addEventListener(type, listener, { signal });
  };
  listen("pointermove", onMove);
  listen("pointerup", () => hold.abort());
  listen("pointercancel", () => hold.abort());
  return hold;
}
