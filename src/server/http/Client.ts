import { FairQueue, Member } from "./FairQueue";
import type { WorkQueue } from "./WorkQueue";

/** How many WebSockets an IP address can have. Each of them takes some memory. */
export const maxSockets = 1000;

/** A WebSocket for which the server works, or all HTTP requests of an IP address together. */
export class Client extends Member {
  /** The first task may be under way. */
  readonly tasks: (() => void)[] = [];
  /** A socket without a seat in a match may have to leave its place to a player. */
  isSeated = false;

  constructor(
    private readonly address: Address,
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

  constructor(readonly queue: WorkQueue) {
    super();
  }

  /** No socket is open, no client waits, and no past work makes the address wait. */
  get isForgettable(): boolean {
    return this.sockets.size === 0 && !this.isQueued && this.dueAt < performance.now();
  }

  add(client: Client): void {
    this.waiting.add(client);
    if (!this.isQueued) this.queue.add(this);
  }

  /** A full address loses a socket without a seat. False when all its sockets have one. */
  makeRoom(): boolean {
    if (this.sockets.size < maxSockets) return true;
    const listener = [...this.sockets].find((client) => !client.isSeated);
    listener?.end();
    return listener !== undefined;
  }
}
