import { FairQueue, Member } from "./FairQueue";
import type { WorkQueue } from "./WorkQueue";

/** How many WebSockets an IP address can have. Each of them takes some memory. */
export const maxSockets = 1000;
/** How many requests of an IP address can wait for the database at once. */
const maxUnderWay = 30;

/** A WebSocket for which the server works, or all HTTP requests of an IP address together. */
export class Client extends Member {
  /** The first task may be under way. */
  readonly tasks: (() => void)[] = [];
  /** A socket without a seat in a match may have to leave its place to a player. */
  isSeated = false;

  constructor(
    readonly address: Address,
    /** Closes the socket. */
    readonly end = () => {},
  ) {
    super();
  }

  /** Runs the task when it is the client's turn, after the client's other tasks. */
  do(task: () => void): void {
    this.tasks.push(task);
    if (this.tasks.length === 1) this.address.add(this);
  }

  /** Runs short work at once while nothing else waits. Only for work that a network event begins. */
  doSoon(task: () => void): void {
    if (this.address.queue.hasTime()) task();
    else this.do(task);
  }

  /** For work that goes on after an answer of the database or of another thread. */
  turn(): Promise<void> {
    return new Promise((resolve) => this.do(resolve));
  }
}

/** An IP address. Whole towns of phones share one. */
export class Address extends Member {
  /** Clients of the address wait, or are being served. */
  isQueued = false;
  readonly waiting = new FairQueue<Client>();
  readonly sockets = new Set<Client>();
  /** Stands for all clients that send an HTTP request or open a socket. */
  readonly visitors = new Client(this);
  private readonly underWay = new Set<object>();
  private readonly waitingToBegin: (() => void)[] = [];

  constructor(readonly queue: WorkQueue) {
    super();
  }

  /** No socket is open, nothing waits, and no past work makes the address wait. */
  get isForgettable(): boolean {
    const isBusy = this.isQueued || this.underWay.size > 0 || this.sockets.size > 0;
    return !isBusy && this.dueAt < performance.now();
  }

  add(client: Client): void {
    this.waiting.add(client);
    if (!this.isQueued) this.queue.add(this);
  }

  /**
   * Resolves when the database has room for a request of this address. It answers the questions of
   * all players in the order in which they come, so a single address must not ask thousands at once.
   */
  async begin(request: object): Promise<void> {
    while (this.underWay.size >= maxUnderWay) {
      await new Promise<void>((resolve) => this.waitingToBegin.push(resolve));
    }
    this.underWay.add(request);
  }

  /** To be called when the answer is known, or the client is gone. Once is enough. */
  end(request: object): void {
    if (this.underWay.delete(request)) this.waitingToBegin.shift()?.();
  }

  /** A full address loses a socket without a seat. False when all its sockets have one. */
  makeRoom(): boolean {
    if (this.sockets.size < maxSockets) return true;
    const listener = [...this.sockets].find((client) => !client.isSeated);
    listener?.end();
    return listener !== undefined;
  }
}
