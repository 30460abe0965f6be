import type { IncomingMessage } from "node:http";
import { setImmediate as nextRound } from "node:timers/promises";
import type { Settings } from "../settings";
import { Address } from "./Client";
import { FairQueue } from "./FairQueue";
import { ipAddressOf } from "./sender";

/** A turn that comes so many ms late is not noticed by players. */
const roundMs = 4;

/**
 * All work for requests and messages waits in this queue. It runs in rounds of a few ms, between which
 * the event loop sends the turns of the matches. The queue shares the server's time fairly: IP
 * addresses that have recently used much time are served after the others, and so are the clients
 * within an address. So a flood of messages delays only its sender, whatever the messages cost.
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

  /** To be called regularly, since every visitor of the site adds an address. */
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

  /** Whether a task can run at once: the queue is empty, and this round has time left. */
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

  /**
   * For tasks that wait for the database or another thread. If many of them started in one round, their
   * answers would come at the same time.
   */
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

/** Resolves when the task has ended, or waits for a timer, the network or another thread. */
function settled(): Promise<void> {
  return new Promise((resolve) => process.nextTick(resolve));
}
