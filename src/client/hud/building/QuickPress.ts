/** A press that follows the last one sooner than this is an accident. */
const BOMB_UI_DEBOUNCE_MS = 400;

/**
 * Runs the action of a button as soon as a pointer is pressed, once for each press. A click
 * without a pointer, such as one from the keyboard, also runs it.
 */
export class QuickPress {
  private hasPointerPressed = false;
  private lastActionAt = -Infinity;

  constructor(private readonly action: () => void) {}

  /**
   * Prevents the browser's click after a touch. The buttons disappear with the last bomb that the
   * player can pay for, and the click would hit another element in their place.
   */
  readonly preventClick = (event: Event): void => event.preventDefault();

  readonly handle = (event: Event): void => {
    event.stopPropagation();
    const endsPress = event.type === "click" && this.hasPointerPressed;
    this.hasPointerPressed = event.type === "pointerdown";
    const now = performance.now();
    if (endsPress || now - this.lastActionAt < BOMB_UI_DEBOUNCE_MS) return;
    if (event.type === "pointerdown") event.preventDefault();
    this.lastActionAt = now;
    this.action();
  };
}
