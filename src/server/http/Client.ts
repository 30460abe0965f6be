import { FairQueue, Member } from "./FairQueue";
import type { WorkQueue } from "./WorkQueue";

/** How many WebSockets an IP address can have. Each takes some memory. */
export const maxSockets = 1000;
/** How many requests of an IP address can wait for the database at once. */
const maxUnderWay = 30;

/** A WebSocket, or all HTTP requests of an IP address together. */
export class Client extends Member {
  /** The first task is removed when it has ended. */
  readonly tasks: (() => void)[] = [];
  /** When an IP address has too many sockets, those without a seat in a match are closed first. */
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

  /**
   * Runs the task at once while the queue is empty. Only for short tasks that a network event starts.
   */
  doSoon(task: () => void): void {
    if (this.address.queue.hasTime()) task();
    else this.do(task);
  }

  /**
   * Resolves when it is the client's turn. To be awaited after an answer of the database or of another
   * thread, since thousands of such answers can come at the same time.
   */
  turn(): Promise<void> {
    return new Promise((resolve) => this.do(resolve));
  }
}

/** An IP address. Whole towns of phones share one. */
export class Address extends Member {
  /** A client of the address waits, or is being served. */
  isQueued = false;
  readonly waiting = new FairQueue<Client>();
  readonly sockets = new Set<Client>();
  /** Stands for everyone who sends an HTTP request or opens a WebSocket. */
  readonly visitors = new Client(this);
  private readonly underWay = new Set<object>();
  private readonly waitingToBegin: (() => void)[] = [];

  constructor(readonly queue: WorkQueue) {
    super();
  }

  /** Whether the address has no socket and no work, and would be served at once. */
  get isForgettable(): boolean {
    const isBusy = this.isQueued || this.underWay.size > 0 || this.sockets.size > 0;
    return !isBusy && this.dueAt < performance.now();
  }

  add(client: Client): void {
    this.waiting.add(client);
    if (!this.isQueued) this.queue.add(this);
  }

  /**
   * Resolves when few other requests of this address are under way. The database answers all queries
   * in the order in which they come, so a single address must not send thousands at a time.
   */
  async begin(request: object): Promise<void> {
    while (this.underWay.size >= maxUnderWay) {
      await new Promise<void>((resolve) => this.waitingToBegin.push(resolve));
    }
    this.underWay.add(request);
  }

  /** To be called when the request has its answer, or the client is gone. Calling again is safe. */
  end(request: object): void {
    if (this.underWay.delete(request)) this.waitingToBegin.shift()?.();
  }

  /** Closes a socket without a seat if the address is full. False when all its sockets have seats. */
  makeRoom(): boolean {
    if (this.sockets.size < maxSockets) return true;
    const listener = [...this.sockets].find((client) => !client.isSeated);
    listener?.end();
    return listener !== undefined;
  }
}
