/**
 * Calls the function in the next frame. A hidden page has no frames, and its timers run only once a
 * minute, so it uses a message to itself instead. Returns a function that cancels the call.
 */
export function onNextFrame(callback: () => void): () => void {
  if (typeof requestAnimationFrame === "undefined") {
    const timer = setTimeout(callback, 0);
    return () => clearTimeout(timer);
  }
  const { port1, port2 } = new MessageChannel();
  const cancel = () => {
    cancelAnimationFrame(frame);
    document.removeEventListener("visibilitychange", runIfHidden);
    port1.close();
  };
  const run = () => {
    cancel();
    callback();
  };
  const runIfHidden = () => {
    if (document.visibilityState === "hidden") port2.postMessage(null);
  };
  const frame = requestAnimationFrame(run);
  port1.onmessage = run;
  document.addEventListener("visibilitychange", runIfHidden);
  runIfHidden();
  return cancel;
}
