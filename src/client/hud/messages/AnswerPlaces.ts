import type { EventButton, EventEntry } from "./EventEntry";

const SETTLED_MS = 1000;

export const isAnswer = ({ preventClose }: EventButton) => !preventClose;

/**
 * Tells whether a finger may still mean the answers of another line, which stood there before.
 * Only lines with answers are counted as places. News moves requests to renew an alliance all the
 * time, and they could never be answered if that mattered.
 */
export class AnswerPlaces {
  /** The lines with answers, from the lowest on. */
  private lines: readonly EventEntry[] = [];
  /** By place, after a line has left it: the timer until the next line there takes answers. */
  private readonly justLeft = new Map<number, ReturnType<typeof setTimeout>>();

  constructor(private readonly onSettled: () => void) {}

  /** Takes all lines, from the highest on. */
  update(events: readonly EventEntry[]): void {
    const lines = events.filter(({ buttons = [] }) => buttons.some(isAnswer)).reverse();
    for (const [place, line] of this.lines.entries()) {
      if (lines[place] !== line) this.leave(place);
    }
    this.lines = lines;
  }

  private leave(place: number): void {
    clearTimeout(this.justLeft.get(place));
    const settle = () => {
      this.justLeft.delete(place);
      this.onSettled();
    };
    this.justLeft.set(place, setTimeout(settle, SETTLED_MS));
  }

  isSettled(line: EventEntry): boolean {
    return !this.justLeft.has(this.lines.indexOf(line));
  }
}
