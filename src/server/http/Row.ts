import type { IncomingMessage } from "node:http";
import { setImmediate } from "node:timers/promises";
import type { Settings } from "../settings";
import { FairQueue } from "./FairQueue";
import { Line } from "./Line";
import { ipAddressOf } from "./sender";

/** Players do not notice when a turn of their match comes so much later. */
const roundMs = 4;

/**
 * All work that sockets and requests cause waits in one row. After a few ms of such work, timers
 * and the network go on, and with them the turns of the matches. The row is fair by time: lines
 * that have taken much time lately wait behind other lines, and so do the callers on each line. So
 * messages need no limits, however much time they take and however many come at once.
 */
export class Row {
  private readonly waiting = new FairQueue<Line>();
  private readonly lines = new Map<string, Line>();
  private endsAt = 0;

  constructor(private readonly settings: Settings) {}

  ipAddressOf(request: IncomingMessage): Line {
    const name = ipAddressOf(request, this.settings);
    const line = this.lines.get(name) ?? new Line(this);
    this.lines.set(name, line);
    return line;
  }

  /** To be called now and then: a line whose callers come and go keeps its place in the row. */
  forgetFreeLines(): void {
    for (const [name, line] of this.lines) if (line.isFree) this.lines.delete(name);
  }

  add(line: Line): void {
    this.waiting.add(line);
    if (this.waiting.length === 1) void this.serve();
  }

  /** For work that waits for other threads: their answers would all come in one moment. */
  endRound(): void {
    this.endsAt = 0;
  }

  private async serve(): Promise<void> {
    while (this.waiting.length > 0) {
      await setImmediate();
      let now = performance.now();
      this.endsAt = now + roundMs;
      while (this.waiting.length > 0 && now < this.endsAt) {
        const startedAt = now;
        const line = this.waiting.first;
        const caller = line.waiting.first;
        caller.tasks[0]();
        await settled();
        now = performance.now();
        caller.tasks.shift();
        line.waiting.moveOn(caller, now - startedAt, caller.tasks.length > 0);
        this.waiting.moveOn(line, now - startedAt, line.waiting.length > 0);
      }
    }
  }
}

/** Resolves when the task waits for a timer, the network or another thread, or is done. */
function settled(): Promise<void> {
  return new Promise((resolve) => process.nextTick(resolve));
}
