import { FairQueue, Member } from "../sharing/FairQueue";
import type { Client } from "./Client";
import type { WorkQueue } from "./WorkQueue";

/** The longest time in ms that a member of a queue waits for the others after a lot of work. */
export const maxLeadMs = 10;
/** How many WebSockets an IP address can have besides those in use. Each takes some memory. */
const maxSockets = 1000;
/** How many requests of an IP address can wait for the database at once. */
const maxUnderWay = 10;

/** An IPv4 address, or a network with IPv6. Whole towns of phones share one. */
export class IpAddress extends Member {
  /** A client of the address waits, or is being served. */
  isQueued = false;
  readonly waiting = new FairQueue<Client>(maxLeadMs);
  /** The WebSockets, with the functions that close them. */
  readonly sockets = new Map<Client, () => void>();
  private readonly underWay = new Set<object>();
  /** Functions that resume the requests that wait until others are done. */
  private readonly held: (() => void)[] = [];

  constructor(readonly queue: WorkQueue) {
    super();
  }

  get isIdle(): boolean {
    return this.sockets.size === 0 && this.underWay.size === 0 && !this.isQueued;
  }

  add(client: Client): void {
    this.waiting.add(client);
    if (!this.isQueued) this.queue.add(this);
  }

  /**
   * Resolves when few other requests of this address are under way. The database answers all
   * queries in the order in which they come, so a single address must not send thousands at a time.
   */
  async begin(request: object): Promise<void> {
    while (this.underWay.size >= maxUnderWay) {
      await new Promise<void>((resume) => this.held.push(resume));
    }
    this.underWay.add(request);
  }

  /** Call this when the work for the request is done. Calling again is safe. */
  end(request: object): void {
    // The latest request goes first, so that it does not wait for hundreds of requests of a flood.
    if (this.underWay.delete(request)) this.held.pop()?.();
  }

  /** Call this before a new WebSocket opens. If there are too many, it closes the oldest. */
  makeRoom(): void {
    // With few sockets, there is no need to look at each of them.
    if (this.sockets.size < maxSockets) return;
    const closable = [...this.sockets].filter(([client]) => !client.isInUse());
    if (closable.length < maxSockets) return;
    const [[, close]] = closable;
    close();
  }
}
