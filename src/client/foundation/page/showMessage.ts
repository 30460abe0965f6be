import { dispatchWindowEvent } from "./pageEvents";

export interface MessageRequest {
  /** A text, or any other value that a Lit template can show. */
  message: unknown;
  /** "red" for errors. */
  color: string;
  /** In milliseconds. */
  duration?: number;
}

declare global {
  interface WindowEventMap {
    "show-message": CustomEvent<MessageRequest>;
  }
}

/** Shows a message above the current screen. `duration` is in milliseconds. */
export function showMessage(message: unknown, color = "red", duration = 4000): void {
  dispatchWindowEvent("show-message", { message, color, duration } satisfies MessageRequest);
}

/** Shows a message for a shorter time, for use during a match. */
export function showToast(message: string, color = "red"): void {
  showMessage(message, color, 2500);
}
