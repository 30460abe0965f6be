import type { ActiveEventsResponse, EventSummary } from "../../../protocol/services/events";

/** "ended" also applies if the next event is already announced. */
export type EventBoardPhase = "live" | "scheduled" | "ended";

export interface EventView {
  phase: EventBoardPhase;
  /** The event whose leaderboard is shown. */
  row: EventSummary;
  /** The event whose title, start and rewards are shown. After an event, this is the next one. */
  titleRow: EventSummary;
  /** Until the end of a live event, otherwise until the next event starts. */
  secondsRemaining: number;
}

/** Null if there is no event at all. */
export function viewEvents({ event, recent, scheduled }: ActiveEventsResponse): EventView | null {
  if (event) {
    const secondsRemaining = event.secondsRemaining ?? 0;
    return { phase: "live", row: event, titleRow: event, secondsRemaining };
  }
  const row = recent ?? scheduled;
  const titleRow = scheduled ?? recent;
  if (!row || !titleRow) return null;
  const secondsRemaining = scheduled?.secondsUntilStart ?? 0;
  return { phase: recent ? "ended" : "scheduled", row, titleRow, secondsRemaining };
}
