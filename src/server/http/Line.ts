import { FairQueue } from "./FairQueue";
import type { Row } from "./Row";

/** How many sockets a line can have. Each socket takes some memory. */
export const mostSockets = 1000;

/** A socket for which the server works, or all visitors of a line together. */
export class Caller {
  comesAt = 0;
  /** The first task may be under way. */
  readonly tasks: (() => void)[] = [];
  /** A socket without a seat in a match may have to leave its place to a player. */
  isSeated = false;

  constructor(
    private readonly line: Line,
    /** Closes the socket. */
    readonly end = () => {},
  ) {}

  /** Runs the task when it is the caller's turn, after the caller's other tasks. */
  do(task: () => void): void {
    this.tasks.push(task);
    if (this.tasks.length === 1) this.line.add(this);
  }

  /** For work that goes on after an answer of the database or of another thread. */
  turn(): Promise<void> {
    return new Promise((resolve) => this.do(resolve));
  }
}

/** A line to the internet. Whole towns of phones share a line. */
export class Line {
  comesAt = 0;
  readonly waiting = new FairQueue<Caller>();
  readonly sockets = new Set<Caller>();
  /** Clients that open a socket or send an HTTP request. Together they count as a single player. */
  readonly visitors = new Caller(this);

  constructor(private readonly row: Row) {}

  /** The line has no sockets, and no caller waits. */
  get isFree(): boolean {
    return this.sockets.size === 0 && this.waiting.length === 0;
  }

  add(caller: Caller): void {
    this.waiting.add(caller);
    if (this.waiting.length === 1) this.row.add(this);
  }

  /** A full line loses a socket without a seat. False when all its sockets have one. */
  makeRoom(): boolean {
    if (this.sockets.size < mostSockets) return true;
    const listener = [...this.sockets].find((caller) => !caller.isSeated);
    listener?.end();
    return listener !== undefined;
  }
}
