import type { EventBus } from "../../foundation/EventBus";
import type { Keybinds } from "../../foundation/settings/keybinds";
import type { UserSettings } from "../../foundation/settings/UserSettings";
import {
  AutoUpgradeEvent,
  ContextMenuEvent,
  MouseDownEvent,
  MouseMoveEvent,
  MouseOverEvent,
  MouseUpEvent,
  OpenBuildMenuEvent,
  OpenEmojiMenuEvent,
  PanEvent,
  TapEvent,
  ZoomEvent,
} from "../../session/events/inputEvents";
import { isMobileCenterAimActive, setGhostStructure, type UiState } from "../../session/UiState";
import { isModifierPressed } from "./modifierKeys";

const MIDDLE_BUTTON = 1;
const LONG_PRESS_MS = 400;
/** A press that moves further, in pixels across and down together, was a drag. */
const CLICK_DISTANCE = 10;
/** A finger that places a structure trembles more... */
const TOUCH_GHOST_PAN_SLOP = 14;
/** ...and may end up further away. */
const TOUCH_GHOST_PLACE_MAX_DIST = 40;
const PINCH_STEP = 1;
const PINCH_ZOOM = -2;
/** The map grows as the fingers spread. */
const TRACKPAD_ZOOM = -600;

/** Two fingers on a trackpad, or a screen, in Safari. */
interface GestureEvent extends MouseEvent {
  /** Since the gesture began. */
  readonly scale: number;
}

declare global {
  interface HTMLElementEventMap {
    gesturestart: GestureEvent;
    gesturechange: GestureEvent;
  }
}

/**
 * Mouse, pen and fingers on the map. A busy page hears of them late, so that only their own
 * time stamps tell how long something took.
 */
export class PointerInput {
  /** Those that pressed the map, with the last that was heard of them. */
  private readonly pointers = new Map<number, PointerEvent>();
  private lastPointerX = 0;
  private lastPointerY = 0;
  private lastPointerDownX = 0;
  private lastPointerDownY = 0;
  private pointerDownTime = 0;
  private lastPinchDistance = 0;
  private lastGestureScale = 1;
  private touchGhostDragAccum = 0;
  /** Not with a second finger. */
  private mayClick = false;

  constructor(
    private readonly uiState: UiState,
    private readonly eventBus: EventBus,
    private readonly userSettings: UserSettings,
    private readonly keybinds: Keybinds,
  ) {}

  listen(canvas: HTMLCanvasElement, signal: AbortSignal): void {
    canvas.addEventListener("pointerdown", this.press, { signal });
    canvas.addEventListener("contextmenu", this.openContextMenu, { signal });
    canvas.addEventListener("gesturestart", this.pinchTrackpad, { signal });
    canvas.addEventListener("gesturechange", this.pinchTrackpad, { signal });
    addEventListener("pointermove", this.move, { signal });
    addEventListener("mousemove", this.moveMouse, { signal });
    addEventListener("pointerup", this.release, { signal });
    addEventListener("pointercancel", this.forget, { signal });
  }

  private readonly press = (event: PointerEvent): void => {
    const { x, y } = event;
    if (event.button === MIDDLE_BUTTON) {
      event.preventDefault();
      this.eventBus.emit(new AutoUpgradeEvent(x, y));
    }
    if (event.button !== 0) return;
    this.pointers.set(event.pointerId, event);
    if (this.pointers.size === 1) {
      this.mayClick = true;
      this.lastPointerX = this.lastPointerDownX = x;
      this.lastPointerY = this.lastPointerDownY = y;
      this.pointerDownTime = event.timeStamp;
      this.touchGhostDragAccum = 0;
      this.eventBus.emit(new MouseDownEvent(x, y));
      return;
    }
    this.mayClick = false;
    if (this.pointers.size === 2 && !isMobileCenterAimActive(this.uiState)) {
      this.lastPinchDistance = this.pinch().distance;
    }
  };

  private readonly move = (event: PointerEvent): void => {
    // A plain move reports -1.
    if (event.button > 0) {
      if (event.button === MIDDLE_BUTTON) event.preventDefault();
      return;
    }
    const { x, y } = event;
    this.eventBus.emit(new MouseMoveEvent(x, y));
    if (this.pointers.size === 0) this.eventBus.emit(new MouseOverEvent(x, y));
    // Another finger may rest on a panel.
    if (!this.pointers.has(event.pointerId)) return;
    this.pointers.set(event.pointerId, event);
    if (isMobileCenterAimActive(this.uiState)) {
      if (event.pointerId === Math.min(...this.pointers.keys())) this.pan(x, y);
    } else if (this.pointers.size === 1) {
      if (this.uiState.ghostStructure !== null) {
        this.touchGhostDragAccum +=
          Math.abs(x - this.lastPointerX) + Math.abs(y - this.lastPointerY);
      }
      this.pan(x, y);
    } else if (this.pointers.size === 2) {
      this.zoomByPinch();
    }
  };

  private pan(x: number, y: number): void {
    this.eventBus.emit(new PanEvent(x - this.lastPointerX, y - this.lastPointerY));
    this.lastPointerX = x;
    this.lastPointerY = y;
  }

  private zoomByPinch(): void {
    const { distance, middleX, middleY } = this.pinch();
    const change = distance - this.lastPinchDistance;
    if (Math.abs(change) <= PINCH_STEP) return;
    this.eventBus.emit(new ZoomEvent(middleX, middleY, PINCH_ZOOM * change));
    this.lastPinchDistance = distance;
  }

  private pinch(): { distance: number; middleX: number; middleY: number } {
    const [one, other] = [...this.pointers.values()];
    return {
      distance: Math.hypot(one.x - other.x, one.y - other.y),
      middleX: (one.x + other.x) / 2,
      middleY: (one.y + other.y) / 2,
    };
  }

  private readonly pinchTrackpad = (event: GestureEvent): void => {
    // Or the page would grow.
    event.preventDefault();
    const growth = event.scale / this.lastGestureScale - 1;
    this.lastGestureScale = event.scale;
    // Fingers on a screen are pointers, and have zoomed already.
    if (event.type === "gesturestart" || this.pointers.size > 0) return;
    this.eventBus.emit(new ZoomEvent(event.clientX, event.clientY, TRACKPAD_ZOOM * growth));
  };

  private readonly moveMouse = ({ x, y, movementX, movementY }: MouseEvent): void => {
    if (movementX !== 0 || movementY !== 0) this.eventBus.emit(new MouseMoveEvent(x, y));
  };

  private readonly release = (event: PointerEvent): void => {
    // A press that began on a panel belongs to the panel.
    const beganOnMap = this.pointers.has(event.pointerId);
    this.forget(event);
    if (event.button === MIDDLE_BUTTON) event.preventDefault();
    if (event.button !== 0 || !beganOnMap || !this.mayClick) return;

    const { x, y } = event;
    if (isModifierPressed(this.keybinds.modifierKey, event)) {
      this.eventBus.emit(new OpenBuildMenuEvent(x, y));
    } else if (isModifierPressed(this.keybinds.altKey, event)) {
      this.eventBus.emit(new OpenEmojiMenuEvent(x, y));
    } else if (event.pointerType === "touch") {
      this.releaseTouch(event);
    } else if (this.distanceFromPress(event) < CLICK_DISTANCE) {
      // A structure in hand is placed, whatever else a click would do.
      const opensMenu =
        this.uiState.ghostStructure === null &&
        this.userSettings.leftClickOpensMenu() &&
        !event.shiftKey;
      this.eventBus.emit(opensMenu ? new ContextMenuEvent(x, y) : new MouseUpEvent(x, y));
    }
  };

  private releaseTouch(event: PointerEvent): void {
    const { x, y } = event;
    const distance = this.distanceFromPress(event);
    if (this.uiState.ghostStructure !== null) {
      // A bomb in the middle of the screen is confirmed by its own buttons.
      const places =
        !isMobileCenterAimActive(this.uiState) &&
        this.touchGhostDragAccum <= TOUCH_GHOST_PAN_SLOP &&
        distance < TOUCH_GHOST_PLACE_MAX_DIST;
      event.preventDefault();
      if (!places) return;
      // The ghost jumps under the finger before it is confirmed.
      this.eventBus.emit(new MouseMoveEvent(x, y));
      this.eventBus.emit(new MouseUpEvent(x, y));
    } else if (distance < CLICK_DISTANCE) {
      event.preventDefault();
      const isLong = event.timeStamp - this.pointerDownTime >= LONG_PRESS_MS;
      this.eventBus.emit(isLong ? new ContextMenuEvent(x, y) : new TapEvent(x, y));
    }
  }

  private distanceFromPress({ x, y }: PointerEvent): number {
    return Math.abs(x - this.lastPointerDownX) + Math.abs(y - this.lastPointerDownY);
  }

  private readonly forget = ({ pointerId }: PointerEvent): void => {
    if (!this.pointers.delete(pointerId)) return;
    // Of three fingers, the two that stay may be further apart than those that pinched.
    this.lastPinchDistance = this.pointers.size === 2 ? this.pinch().distance : 0;
    if (this.pointers.size !== 1) return;
    // The finger that stays goes on panning from where it is.
    const [left] = this.pointers.values();
    this.lastPointerX = left.x;
    this.lastPointerY = left.y;
  };

  private readonly openContextMenu = (event: PointerEvent | MouseEvent): void => {
    event.preventDefault();
    // Some browsers report a finger that rests, too; its release tells what it meant.
    for (const { pointerType } of this.pointers.values()) if (pointerType === "touch") return;
    // Ctrl with the main button also gets here, and must not click in the end.
    this.pointers.clear();
    if (this.uiState.ghostStructure !== null) {
      setGhostStructure(this.uiState, this.eventBus, null);
    } else {
      this.eventBus.emit(new ContextMenuEvent(event.x, event.y));
    }
  };
}
