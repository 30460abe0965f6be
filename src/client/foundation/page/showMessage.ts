import { dispatchWindowEvent } from "./pageEvents";

export interface MessageRequest {
  /** A text, or anything that a template takes. */
  message: unknown;
  /** "red" for what went wrong. */
  color: string;
  /** In milliseconds. */
  duration?: number;
}

declare global {
  interface WindowEventMap {
    "show-message": CustomEvent<MessageRequest>;
  }
}

/** Asks for a line over whatever is on screen. */
export function showMessage(message: unknown, color = "red", duration = 4000): void {
  dispatchWindowEvent("show-message", { message, color, duration } satisfies MessageRequest);
}

/** The shorter kind, for a match. */
export function showToast(message: string, color = "red"): void {
  showMessage(message, color, 2500);
}
