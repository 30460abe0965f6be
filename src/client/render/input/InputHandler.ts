/*
 * Splits match input between a keyboard and a pointer helper that share one UI state, event bus,
 * settings and keybinds, and handles the wheel itself. The wheel needs the keyboard helper's
 * record of held keys, and a single abort signal ends all listeners.
 */
import type { EventBus } from "../../foundation/EventBus";
import { loadKeybinds } from "../../foundation/settings/keybinds";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { AttackRatioEvent, ZoomEvent } from "../../session/events/inputEvents";
import type { UiState } from "../../session/UiState";
import { KeyboardInput } from "./KeyboardInput";
import { PointerInput } from "./PointerInput";

/** Browsers report a pinch on a trackpad as wheel events with small deltas. */
const TRACKPAD_PINCH_FACTOR = 10;

/** Turns the player's mouse, touch and keyboard input during a match into events. */
export class InputHandler {
  private readonly userSettings = new UserSettings();
  /**
   * An aborted signal stays aborted, so `initialize` cannot attach listeners again after
   * `destroy`.
   */
  private readonly listening = new AbortController();

  constructor(
    private readonly uiState: UiState,
    private readonly canvas: HTMLCanvasElement,
    private readonly eventBus: EventBus,
  ) {}

  initialize(): void {
    const { uiState, eventBus, userSettings, canvas } = this;
    const { signal } = this.listening;
    const keybinds = loadKeybinds();
    const keyboard = new KeyboardInput(uiState, eventBus, userSettings, keybinds);
    keyboard.listen(signal);
    new PointerInput(uiState, eventBus, userSettings, keybinds).listen(canvas, signal);
    const handleWheel = (event: WheelEvent) => this.handleWheel(event, keyboard);
    // `preventDefault` has no effect in a passive listener.
    canvas.addEventListener("wheel", handleWheel, { passive: false, signal });
  }

  /** Removes all listeners, because the window outlives the match. */
  destroy(): void {
    // The keyboard also reacts by ending a held alternate view or voice transmission.
    this.listening.abort();
  }

  private handleWheel(event: WheelEvent, keyboard: KeyboardInput): void {
    event.preventDefault();
    if (event.shiftKey) {
      // With Shift held, some browsers report the wheel as horizontal, leaving `deltaY` at 0.
      const delta = event.deltaY || event.deltaX;
      const increment = this.userSettings.attackRatioIncrement();
      this.eventBus.emit(new AttackRatioEvent(delta > 0 ? -increment : increment));
      return;
    }
    // A pinch sets `ctrlKey` without any key press, so a Ctrl key really held means ordinary
    // scrolling: `deltaY` 3 stays 3, but becomes 30 for a pinch.
    const isPinch = event.ctrlKey && !keyboard.isHeld("ControlLeft", "ControlRight");
    const factor = isPinch ? TRACKPAD_PINCH_FACTOR : 1;
    this.eventBus.emit(new ZoomEvent(event.x, event.y, event.deltaY * factor));
  }
}
