import type { EventBus } from "../../foundation/EventBus";
import type { Keybinds } from "../../foundation/settings/keybinds";
import type { UserSettings } from "../../foundation/settings/UserSettings";
import {
  AlternateViewEvent,
  AttackRatioEvent,
  BoatAttackHotkeyEvent,
  CenterCameraEvent,
  CloseMenusEvent,
  ConfirmGhostStructureEvent,
  GroundAttackHotkeyEvent,
  PanEvent,
  RedrawGraphicsEvent,
  ToggleCoordinateGridEvent,
  TogglePerformanceOverlayEvent,
  VoiceTransmitStartEvent,
  VoiceTransmitStopEvent,
  ZoomEvent,
} from "../../session/events/inputEvents";
import { setGhostStructure, swapRocketDirection, type UiState } from "../../session/UiState";
import { resolveBuildKeybind } from "./buildKeys";
import { isAltKeyHeld } from "./modifierKeys";

const PAN_SPEED = 5;
const ZOOM_SPEED = 10;
/** Browsers raise this to about 4 milliseconds. */
const REPEAT_MS = 1;

/** Turns the player's key presses during a match into events. */
export class KeyboardInput {
  /** The codes of the keys that were pressed for the match and are still held. */
  private readonly activeKeys = new Set<string>();
  /** The codes of the keys that move the camera while they are held. */
  private readonly cameraKeys: readonly string[];
  private repeatTimer: ReturnType<typeof setInterval> | undefined;
  private coordinateGridEnabled = false;

  constructor(
    private readonly uiState: UiState,
    private readonly eventBus: EventBus,
    private readonly userSettings: UserSettings,
    private readonly keybinds: Keybinds,
  ) {
    const { moveUp, moveDown, moveLeft, moveRight, zoomOut, zoomIn } = keybinds;
    this.cameraKeys = [
      ...[moveUp, moveDown, moveLeft, moveRight, zoomOut, zoomIn],
      ...["ArrowUp", "ArrowDown", "ArrowLeft", "ArrowRight", "Minus", "Equal"],
    ];
  }

  listen(signal: AbortSignal): void {
    addEventListener("keydown", this.press, { signal });
    addEventListener("keyup", this.release, { signal });
    // The page gets no event when a key is released in another window.
    addEventListener("blur", this.releaseAll, { signal });
    document.addEventListener("visibilitychange", () => document.hidden && this.releaseAll(), {
      signal,
    });
    signal.addEventListener("abort", this.releaseAll);
  }

  isHeld(...codes: string[]): boolean {
    return codes.some((code) => this.activeKeys.has(code));
  }

  private readonly press = (event: KeyboardEvent): void => {
    const { code } = event;
    if (code !== "Escape" && (isTypedIntoText(event) || this.isForDialog(event))) return;
    // Ignores browser shortcuts, and repeated events of a key that was not pressed for the match.
    if (this.isForBrowser(event) || (event.repeat && !this.isHeld(code))) return;
    const { keybinds } = this;
    if (code === keybinds.toggleView) {
      event.preventDefault();
      if (!this.isHeld(code)) this.eventBus.emit(new AlternateViewEvent(true));
    }
    if (code === keybinds.coordinateGrid && !event.repeat) {
      this.coordinateGridEnabled = !this.coordinateGridEnabled;
      this.emit(event, new ToggleCoordinateGridEvent(this.coordinateGridEnabled));
    }
    if (code === "Escape") {
      this.emit(event, new CloseMenusEvent());
      setGhostStructure(this.uiState, this.eventBus, null);
    }
    if ((code === "Enter" || code === "NumpadEnter") && this.uiState.ghostStructure !== null) {
      this.emit(event, new ConfirmGhostStructureEvent());
    }
    if (code === keybinds.pushToTalk && !event.repeat) {
      this.emit(event, new VoiceTransmitStartEvent());
    }
    // If the player has bound this to Ctrl and R, the browser would otherwise reload the page.
    if (this.isRedrawShortcut(event)) event.preventDefault();
    this.activeKeys.add(code);
    if (this.cameraKeys.includes(code)) {
      this.repeatTimer ??= setInterval(this.moveCamera, REPEAT_MS);
    }
  };

  /** Keys in an open dialog don't control the match, except the key for speaking to the team. */
  private isForDialog(event: KeyboardEvent): boolean {
    return event.code !== this.keybinds.pushToTalk && event.composedPath().some(isModalDialog);
  }

  /** Keys with Ctrl or Cmd are browser shortcuts, unless the player has bound them to a redraw. */
  private isForBrowser(event: KeyboardEvent): boolean {
    const isShortcut = (event.ctrlKey || event.metaKey) && !/^(Control|Meta)/.test(event.code);
    return isShortcut && !this.isRedrawShortcut(event);
  }

  private isRedrawShortcut(event: KeyboardEvent): boolean {
    const { resetGfx = "KeyR", altKey } = this.keybinds;
    return event.code === resetGfx && isAltKeyHeld(altKey, event);
  }

  private readonly release = (event: KeyboardEvent): void => {
    const { code } = event;
    // A key that was pressed for the match also ends there, even if a text field has focus now.
    if (!this.activeKeys.delete(code)) return;
    for (const gameEvent of this.eventsOfRelease(event)) this.emit(event, gameEvent);
    const building = resolveBuildKeybind(this.keybinds, code);
    if (building !== undefined) {
      event.preventDefault();
      setGhostStructure(this.uiState, this.eventBus, building);
    }
    if (code === this.keybinds.swapDirection) {
      event.preventDefault();
      swapRocketDirection(this.uiState, this.eventBus);
    }
    // While Cmd is held, macOS sends no `keyup` events for other keys.
    if (code.startsWith("Meta")) this.releaseAll();
    else if (!this.isHeld(...this.cameraKeys)) this.stopRepeating();
  };

  /** There can be several events, because players can bind one key to several actions. */
  private *eventsOfRelease(event: KeyboardEvent): Generator<object> {
    const { keybinds } = this;
    const { code } = event;
    if (code === keybinds.toggleView) yield new AlternateViewEvent(false);
    if (code === keybinds.pushToTalk) yield new VoiceTransmitStopEvent();
    if (this.isRedrawShortcut(event)) yield new RedrawGraphicsEvent();
    if (code === keybinds.boatAttack) yield new BoatAttackHotkeyEvent();
    if (code === keybinds.groundAttack) yield new GroundAttackHotkeyEvent();
    const increment = this.userSettings.attackRatioIncrement();
    if (code === keybinds.attackRatioDown) yield new AttackRatioEvent(-increment);
    if (code === keybinds.attackRatioUp) yield new AttackRatioEvent(increment);
    if (code === keybinds.centerCamera) yield new CenterCameraEvent();
    if (code === "KeyD" && event.shiftKey) {
      console.log("TogglePerformanceOverlayEvent");
      yield new TogglePerformanceOverlayEvent();
    }
  }

  private emit(event: KeyboardEvent, gameEvent: object): void {
    event.preventDefault();
    this.eventBus.emit(gameEvent);
  }

  private readonly releaseAll = (): void => {
    const { toggleView, pushToTalk } = this.keybinds;
    const wasInAlternateView = this.isHeld(toggleView);
    const wasTransmitting = this.isHeld(pushToTalk);
    this.activeKeys.clear();
    this.stopRepeating();
    if (wasInAlternateView) this.eventBus.emit(new AlternateViewEvent(false));
    if (wasTransmitting) this.eventBus.emit(new VoiceTransmitStopEvent());
  };

  private stopRepeating(): void {
    clearInterval(this.repeatTimer);
    this.repeatTimer = undefined;
  }

  /** When the camera moves up, the map moves down, so all directions are reversed. */
  private readonly moveCamera = (): void => {
    if (this.isHeld("ShiftLeft", "ShiftRight")) return;
    const { keybinds } = this;
    const towards = (binding: string, key: string) => (this.isHeld(binding, key) ? PAN_SPEED : 0);
    const deltaX =
      towards(keybinds.moveLeft, "ArrowLeft") - towards(keybinds.moveRight, "ArrowRight");
    const deltaY = towards(keybinds.moveUp, "ArrowUp") - towards(keybinds.moveDown, "ArrowDown");
    if (deltaX !== 0 || deltaY !== 0) this.eventBus.emit(new PanEvent(deltaX, deltaY));
    if (this.isHeld(keybinds.zoomOut, "Minus")) this.zoom(ZOOM_SPEED);
    if (this.isHeld(keybinds.zoomIn, "Equal")) this.zoom(-ZOOM_SPEED);
  };

  private zoom(delta: number): void {
    this.eventBus.emit(new ZoomEvent(innerWidth / 2, innerHeight / 2, delta));
  }
}

/** Panels that are not modal, such as the result of the match, leave the keys to the map. */
function isModalDialog(target: EventTarget): boolean {
  return target instanceof HTMLElement && target.matches("dialog, [aria-modal=true]");
}

function isTypedIntoText({ target }: Event): boolean {
  if (target instanceof HTMLInputElement) {
    return !(target.type === "range" && target.id === "attack-ratio");
  }
  return (
    target instanceof HTMLTextAreaElement ||
    (target instanceof HTMLElement && target.isContentEditable)
  );
}
