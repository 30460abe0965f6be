/**
 * Calls back when the browser draws the next picture. A hidden page draws none, and its
 * timers slow down to one a minute, so there a message to itself takes the place of the frame.
 * Answers how to call it off.
 */
export function onNextFrame(callback: () => void): () => void {
  if (typeof requestAnimationFrame === "undefined") {
    const timer = setTimeout(callback, 0);
    return () => clearTimeout(timer);
  }
  const { port1, port2 } = new MessageChannel();
  const callOff = () => {
    cancelAnimationFrame(frame);
    document.removeEventListener("visibilitychange", goOnIfHidden);
    port1.close();
  };
  const goOn = () => {
    callOff();
    callback();
  };
  const goOnIfHidden = () => {
    if (document.visibilityState === "hidden") port2.postMessage(null);
  };
  const frame = requestAnimationFrame(goOn);
  port1.onmessage = goOn;
  document.addEventListener("visibilitychange", goOnIfHidden);
  goOnIfHidden();
  return callOff;
}
