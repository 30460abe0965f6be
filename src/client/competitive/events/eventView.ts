import type { ActiveEventsResponse, EventSummary } from "../../../protocol/services/events";

/** "ended" also while the next event is already announced. */
export type EventBoardPhase = "live" | "scheduled" | "ended";

export interface EventView {
  phase: EventBoardPhase;
  /** Whose standings are shown. */
  row: EventSummary;
  /** Whose title, start and rewards are shown: after an event, those of the next one. */
  titleRow: EventSummary;
  /** Until the end of what is live, else until the next start. */
  secondsRemaining: number;
}

/** Nothing when there is no event at all. */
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
