import { Member } from "../sharing/FairQueue";
import type { IpAddress } from "./IpAddress";

/** The time that a new connection counts as having used. Otherwise, new ones would come first. */
const connectMs = 0.1;

/** A connection over which a client sends HTTP requests, or the messages of a WebSocket. */
export class Client extends Member {
  /** The first task is removed when it has ended. */
  readonly tasks: (() => void)[] = [];
  /**
   * Whether a player needs the WebSocket, for example for a match. The others, such as those of
   * home screens, are closed when their IP address has too many.
   */
  isInUse = () => false;

  constructor(readonly address: IpAddress) {
    super();
    this.used = address.waiting.level + connectMs;
  }

  /** Runs the task when it is the client's turn, after the client's other tasks. */
  do(task: () => void): void {
    this.tasks.push(task);
    if (this.tasks.length === 1) this.address.add(this);
  }

  /** Runs the task at once while the queue is empty. Only for tasks that a network event starts. */
  doSoon(task: () => void): void {
    if (this.address.queue.hasTime()) task();
    else this.do(task);
  }

  /**
   * Resolves when it is the client's turn. To be awaited after an answer of the database or of
   * another thread, since thousands of such answers can come at the same time.
   */
  turn(): Promise<void> {
    return new Promise((resolve) => this.do(resolve));
  }

  /** Does work that needs the database, as soon as few other requests of the IP address are under way. */
  async ask<Answer>(work: () => Promise<Answer>): Promise<Answer> {
    await this.address.begin(work);
    try {
      // Thousands of sockets can close at the same moment, and the work for each follows.
      await this.turn();
      return await work();
    } finally {
      this.address.end(work);
    }
  }
}
