import type { EventButton, EventEntry } from "./EventEntry";

const SETTLED_MS = 1000;

export const isAnswer = ({ preventClose }: EventButton) => !preventClose;

/**
 * Prevents accidental answers: the buttons of a line are disabled for a second after another line
 * with answers was in its place. Lines without answers don't count: they come so often that
 * the buttons would never be enabled.
 */
export class AnswerPlaces {
  /** The lines with answers, from bottom to top. */
  private lines: readonly EventEntry[] = [];
  /** The places that a line has just left, with the timers that enable the answers there again. */
  private readonly justLeft = new Map<number, ReturnType<typeof setTimeout>>();

  constructor(private readonly onSettled: () => void) {}

  /** `events` are all lines, from top to bottom. */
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
