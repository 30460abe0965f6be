/**
 * Runs the task after those that wait already. Browsers hold back a chain of timers, by some
 * milliseconds each, and by far more on a hidden page; a message to oneself comes at once.
 */
export function runSoon(task: () => void): void {
  const { port1, port2 } = new MessageChannel();
  port1.onmessage = () => {
    port1.close();
    task();
  };
  port2.postMessage(null);
}
