import type { IncomingMessage } from "node:http";
import { setImmediate as nextRound } from "node:timers/promises";
import type { Settings } from "../settings";
import { Address } from "./Client";
import { FairQueue } from "./FairQueue";
import { ipAddressOf } from "./sender";

/** Players do not notice when a turn of their match comes so much later. */
const roundMs = 4;

/**
 * All work that requests and messages cause waits in one queue. After a few ms of such work, timers
 * and the network go on, and with them the turns of the matches. The queue is fair by time: IP
 * addresses that have used much time lately wait behind the others, and so do the clients of each
 * address. So messages need no limits, however much time they take and however many come at once.
 */
export class WorkQueue {
  private readonly addresses = new Map<string, Address>();
  private readonly waiting = new FairQueue<Address>();
  private isServing = false;
  private isRoundOpen = false;
  private roundEndsAt = 0;

  constructor(private readonly settings: Settings) {}

  addressOf(request: IncomingMessage): Address {
    const name = ipAddressOf(request, this.settings);
    const address = this.addresses.get(name) ?? new Address(this);
    this.addresses.set(name, address);
    return address;
  }

  /** To be called now and then. */
  forgetAddresses(): void {
    for (const [name, address] of this.addresses) {
      if (address.isForgettable) this.addresses.delete(name);
    }
  }

  add(address: Address): void {
    address.isQueued = true;
    this.waiting.add(address);
    if (!this.isServing) void this.serve();
  }

  /** Whether work can be done at once: nothing waits, and this round of the event loop is short. */
  hasTime(): boolean {
    if (this.isServing) return false;
    const now = performance.now();
    if (!this.isRoundOpen) {
      this.isRoundOpen = true;
      this.roundEndsAt = now + roundMs;
      setImmediate(() => {
        this.isRoundOpen = false;
      });
    }
    return now < this.roundEndsAt;
  }

  /** For work that waits for other threads: their answers would all come in one moment. */
  endRound(): void {
    this.roundEndsAt = 0;
  }

  private async serve(): Promise<void> {
    this.isServing = true;
    while (this.waiting.length > 0) {
      await nextRound();
      this.roundEndsAt = performance.now() + roundMs;
      while (this.waiting.length > 0 && performance.now() < this.roundEndsAt) {
        await this.serveNext();
      }
    }
    this.isServing = false;
  }

  private async serveNext(): Promise<void> {
    const address = this.waiting.take();
    const client = address?.waiting.take();
    if (!address || !client) return;
    const startedAt = performance.now();
    client.tasks[0]();
    await settled();
    client.tasks.shift();
    const ms = performance.now() - startedAt;
    client.countWork(ms);
    address.countWork(ms);
    if (client.tasks.length > 0) address.waiting.add(client);
    address.isQueued = address.waiting.length > 0;
    if (address.isQueued) this.waiting.add(address);
  }
}

/** Resolves when the task waits for a timer, the network or another thread, or is done. */
function settled(): Promise<void> {
  return new Promise((resolve) => process.nextTick(resolve));
}
