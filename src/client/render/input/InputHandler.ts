import type { EventBus } from "../../foundation/EventBus";
import { loadKeybinds } from "../../foundation/settings/keybinds";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { AttackRatioEvent, ZoomEvent } from "../../session/events/inputEvents";
import type { UiState } from "../../session/UiState";
import { KeyboardInput } from "./KeyboardInput";
import { PointerInput } from "./PointerInput";

/** A pinch on a trackpad arrives as a wheel that hardly turns. */
const TRACKPAD_PINCH_FACTOR = 10;

/** Turns what hands do during a match into events. It knows nothing of the match itself. */
export class InputHandler {
  private readonly userSettings = new UserSettings();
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
    const turnWheel = (event: WheelEvent) => this.turnWheel(event, keyboard);
    canvas.addEventListener("wheel", turnWheel, { passive: false, signal });
  }

  /** The event bus and the window outlive the match. */
  destroy(): void {
    this.listening.abort();
  }

  private turnWheel(event: WheelEvent, keyboard: KeyboardInput): void {
    event.preventDefault();
    if (event.shiftKey) {
      const turn = event.deltaY || event.deltaX;
      const increment = this.userSettings.attackRatioIncrement();
      this.eventBus.emit(new AttackRatioEvent(turn > 0 ? -increment : increment));
      return;
    }
    const isPinch = event.ctrlKey && !keyboard.isHeld("ControlLeft", "ControlRight");
    const factor = isPinch ? TRACKPAD_PINCH_FACTOR : 1;
    this.eventBus.emit(new ZoomEvent(event.x, event.y, event.deltaY * factor));
  }
}
