/**
 * Runs the task after all events that are already waiting. `setTimeout` would delay repeated tasks
 * by some milliseconds each, and by much more on a hidden page. A message has no such delay.
 */
export function runSoon(task: () => void): void {
  const { port1, port2 } = new MessageChannel();
  port1.onmessage = () => {
    port1.close();
    task();
  };
  port2.postMessage(null);
}
