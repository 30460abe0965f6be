/*
 * Passes messages between the client and a `SimulationHost` without a second thread. `terminate`
 * stops both directions, and `running` counts the instances that were not terminated.
 */
import type { MessageFromWorker, MessageToWorker } from "../../../../protocol/match/workerMessages";
import { SimulationHost } from "../../../../simulation/match/worker/SimulationHost";

/** Runs the simulation on the test's own thread. Copies messages as between two threads. */
export class SameThreadWorker {
  static running = 0;
  static latest: SameThreadWorker;
  onmessage: (event: { data: MessageFromWorker }) => void = () => {};
  private isRunning = true;
  private readonly host = new SimulationHost((data, transfer) => {
    // Buffers in `transfer` are detached from the sender, as with a real worker. Replies that
    // arrive after `terminate` are dropped.
    if (this.isRunning) this.onmessage({ data: structuredClone(data, { transfer }) });
  });

  constructor() {
    SameThreadWorker.running++;
    SameThreadWorker.latest = this;
  }

  postMessage(message: MessageToWorker, transfer: ArrayBuffer[]): void {
    if (this.isRunning) void this.host.receive(structuredClone(message, { transfer }));
  }

  terminate(): void {
    if (this.isRunning) SameThreadWorker.running--;
    this.isRunning = false;
  }
}
