import type { WebSocket } from "ws";
import { Allowance } from "./Allowance";

/** Long enough for a burst of orders, and for a line to be free again soon. */
const periodMs = 5000;
/** What a socket can say in this time, counted in short messages. */
const mostOfListener = 100;
const mostOfSeat = 500;
/** A thousand players of one town say a third of it, and come back together after a restart. */
const mostOfLine = 25_000;
/** Enough to answer that one is there, and to ask for a seat. */
const mostOfListenerInFlood = 10;
const workOfOpening = 20;
const shortBytes = 2000;
export const mostCallers = 1000;

const minuteMs = 60_000;
/** What players say takes less, also when a whole town of them comes back after a restart. */
const mostWorkMs = 250;
/** A line has a thousand sockets, each of which can hold up the turns a little. */
const restFactor = 1000;

/** A line to the internet. Whole towns of phones share one. */
export class Line {
  readonly callers = new Set<Caller>();
  /** What those without a seat have made the server do, in ms. */
  readonly workTime = new Allowance(mostWorkMs, minuteMs);
  private readonly allowance = new Allowance(mostOfLine, periodMs);
  private waiting = 0;

  /** Nobody is on it, nor waits for a place. */
  get isFree(): boolean {
    return this.callers.size === 0 && this.waiting === 0;
  }

  /**
   * For one more socket, if need be by ending one that only listens. On a flooded line it takes a
   * while, for whoever floods it and for the neighbours alike. False when there is none.
   */
  async makeRoom(): Promise<boolean> {
    if (!this.spend(workOfOpening)) {
      if (this.waiting >= mostCallers) return false;
      this.waiting++;
      await new Promise((resolve) => setTimeout(resolve, periodMs));
      this.waiting--;
    }
    if (this.callers.size < mostCallers) return true;
    const listener = [...this.callers].find((caller) => !caller.isSeated);
    listener?.end();
    return listener !== undefined;
  }

  /** False while the line is flooded. */
  spend(work: number): boolean {
    return this.allowance.spend(work);
  }
}

/** One socket, and how much has come from it. */
export class Caller {
  private readonly allowance = new Allowance(mostOfSeat, periodMs);
  /** What it has said beyond that. */
  private excess = 0;
  private countOldNews?: () => number;
  private workTime: Allowance;
  private isResting = false;
  /** Came together with what led to the rest. */
  private readonly unheard: (() => void)[] = [];

  constructor(
    private readonly socket: Pick<WebSocket, "readyState" | "OPEN" | "close" | "pause" | "resume">,
    private readonly line: Line,
    private readonly areTurnsLate: () => boolean,
  ) {
    line.callers.add(this);
    this.workTime = line.workTime;
  }

  get isSeated(): boolean {
    return this.countOldNews !== undefined;
  }

  /** For somebody who plays, and who may say so much more, once, about what went on before. */
  takeSeat(countOldNews: () => number): void {
    if (!this.isSeated) this.workTime = new Allowance(mostWorkMs, minuteMs);
    this.countOldNews = countOldNews;
  }

  /** False for one that has said too much: it has ended. */
  speak(bytes: number): boolean {
    if (this.socket.readyState !== this.socket.OPEN) return false;
    const work = 1 + bytes / shortBytes;
    const isFlood = !this.line.spend(work);
    if (this.allowance.spend(work, this.most(isFlood))) return true;
    this.excess += work;
    if (this.excess <= (this.countOldNews?.() ?? 0)) return true;
    this.end();
    return false;
  }

  /**
   * Does what a message asks for. Whoever has taken much time with that, and still holds up the
   * turns, is heard again later.
   */
  hear(bytes: number, work: () => void): void {
    if (this.isResting) {
      this.unheard.push(() => this.hear(bytes, work));
      return;
    }
    if (!this.speak(bytes)) return;
    const time = stopwatch();
    work();
    const ms = time();
    if (this.workTime.spend(ms) || !this.areTurnsLate()) return;
    this.isResting = true;
    this.socket.pause();
    setTimeout(() => this.hearOn(), Math.min(minuteMs, restFactor * ms)).unref();
  }

  end(): void {
    this.line.callers.delete(this);
    // Pages wait for a while when they read this.
    this.socket.close(1013, "reconnect_rate_limited");
    // What is still on its way from there costs nothing any more.
    this.socket.pause();
  }

  private hearOn(): void {
    this.isResting = false;
    for (const hear of this.unheard.splice(0)) hear();
    if (!this.isResting) this.socket.resume();
  }

  /** Those who flood a line have more than an even share of it. The others do not notice. */
  private most(isFlood: boolean): number {
    if (!isFlood) return this.isSeated ? mostOfSeat : mostOfListener;
    if (!this.isSeated) return mostOfListenerInFlood;
    return Math.min(mostOfSeat, mostOfLine / this.line.callers.size);
  }
}

/** Tells how long this process has worked since. A pause of the machine is nobody's fault. */
function stopwatch(): () => number {
  const startedAt = performance.now();
  const before = process.cpuUsage();
  return () => {
    const { user, system } = process.cpuUsage(before);
    // Other threads work, too.
    return Math.min((user + system) / 1000, performance.now() - startedAt);
  };
}
