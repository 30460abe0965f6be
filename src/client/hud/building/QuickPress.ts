/** Less than this after the last answer, a press is a finger that trembles. */
const BOMB_UI_DEBOUNCE_MS = 400;

/**
 * Lets a button answer as soon as a finger comes down, once for each press. Without a finger,
 * as from a keyboard, the click is the press.
 */
export class QuickPress {
  private hasPointerPressed = false;
  private lastAnswerAt = -Infinity;

  constructor(private readonly answer: () => void) {}

  /**
   * Else the browser sends a click as the finger leaves, to whatever lies there by then: the last
   * bomb that one can pay for takes these buttons with it.
   */
  readonly keepTouch = (event: Event): void => event.preventDefault();

  readonly handle = (event: Event): void => {
    event.stopPropagation();
    const endsPress = event.type === "click" && this.hasPointerPressed;
    this.hasPointerPressed = event.type === "pointerdown";
    const now = performance.now();
    if (endsPress || now - this.lastAnswerAt < BOMB_UI_DEBOUNCE_MS) return;
    if (event.type === "pointerdown") event.preventDefault();
    this.lastAnswerAt = now;
    this.answer();
  };
}
