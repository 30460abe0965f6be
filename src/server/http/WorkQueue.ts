import type { IncomingMessage } from "node:http";
import type { Socket } from "node:net";
import { setImmediate as nextLoop } from "node:timers/promises";
import type { Settings } from "../settings";
import { FairQueue } from "../sharing/FairQueue";
import { networkOf } from "../sharing/limitsOf";
import { Client } from "./Client";
import { IpAddress, maxLeadMs } from "./IpAddress";
import { ipAddressOf } from "./sender";

/** Players do not notice it when a turn is late by this time. */
const roundMs = 4;
/** The limits for new connections between two rounds. */
const maxAccepted = 50;
const maxAcceptMs = 1;

/**
 * All work for requests and messages waits in this queue. It runs in rounds of a few ms, between which
 * the event loop sends the turns of the matches. The queue shares the server's time fairly between IP
 * addresses, and within each address between its connections. So a flood of messages delays mostly its
 * own sender, even if each message takes long.
 */
export class WorkQueue {
  private readonly addresses = new Map<string, IpAddress>();
  private readonly clients = new WeakMap<Socket, Client>();
  private readonly waiting = new FairQueue<IpAddress>(maxLeadMs);
  /** Counts the new connections of the server. */
  accepted = 0;
  private acceptedBefore = 0;
  private isServing = false;
  private isRoundOpen = false;
  private roundEndsAt = 0;

  constructor(private readonly settings: Settings) {}

  clientOf(request: IncomingMessage): Client {
    const name = networkOf(ipAddressOf(request, this.settings));
    const address = this.addresses.get(name) ?? new IpAddress(this);
    this.addresses.set(name, address);
    const known = this.clients.get(request.socket);
    // A proxy can use one connection for the requests of several addresses.
    if (known?.address === address) return known;
    const client = new Client(address);
    this.clients.set(request.socket, client);
    return client;
  }

  /** Call this regularly, since every visitor of the site adds an address. */
  forgetIdleAddresses(): void {
    for (const [name, address] of this.addresses) {
      if (address.isIdle) this.addresses.delete(name);
    }
  }

  add(address: IpAddress): void {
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

  private async serve(): Promise<void> {
    this.isServing = true;
    while (this.waiting.length > 0) {
      await this.acceptConnections();
      const roundEndsAt = performance.now() + roundMs;
      while (this.waiting.length > 0 && performance.now() < roundEndsAt) await this.serveNext();
    }
    this.isServing = false;
  }

  /**
   * The event loop accepts only one connection each time. If there are new ones, it runs many times.
   * Otherwise, a stranger who opens hundreds in a second would keep out everybody else while the queue
   * is busy.
   */
  private async acceptConnections(): Promise<void> {
    await nextLoop();
    const endsAt = performance.now() + maxAcceptMs;
    const loops = this.accepted > this.acceptedBefore ? maxAccepted : 0;
    for (let i = 0; i < loops && performance.now() < endsAt; i++) await nextLoop();
    this.acceptedBefore = this.accepted;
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
    client.used += ms;
    address.used += ms;
    if (client.tasks.length > 0) address.waiting.add(client);
    address.isQueued = address.waiting.length > 0;
    if (address.isQueued) this.waiting.add(address);
  }
}

/** Resolves when the task has ended, or waits for a timer, the network or another thread. */
function settled(): Promise<void> {
  return new Promise((resolve) => process.nextTick(resolve));
}
