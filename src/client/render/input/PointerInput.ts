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
/** From this distance on, a press is a drag. In pixels, horizontal plus vertical. */
const CLICK_DISTANCE = 10;
/** A finger that has moved further, back and forth, has panned the map and places no ghost. */
const TOUCH_GHOST_PAN_SLOP = 14;
/** A finger that is lifted this far from its start places no ghost. */
const TOUCH_GHOST_PLACE_MAX_DIST = 40;
const PINCH_STEP = 1;
const PINCH_ZOOM = -2;
/** Negative, because a negative delta enlarges the map. */
const TRACKPAD_ZOOM = -600;

/** Safari's event for two fingers on a trackpad or a touch screen. */
interface GestureEvent extends MouseEvent {
  /** Relative to the start of the gesture. */
  readonly scale: number;
}

declare global {
  interface HTMLElementEventMap {
    gesturestart: GestureEvent;
    gesturechange: GestureEvent;
  }
}

/**
 * Turns mouse, pen and touch input on the map into events. A busy page receives input late, so
 * the length of a press is measured with the time stamps of the browser's events.
 */
export class PointerInput {
  /** The last event of each pointer that is pressed on the map, by pointer id. */
  private readonly pointers = new Map<number, PointerEvent>();
  private lastPointerX = 0;
  private lastPointerY = 0;
  private lastPointerDownX = 0;
  private lastPointerDownY = 0;
  private pointerDownTime = 0;
  private lastPinchDistance = 0;
  private lastGestureScale = 1;
  private touchGhostDragAccum = 0;
  /** False after a second finger has touched the map. */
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
    // `button` is -1 if no button was pressed or released.
    if (event.button > 0) {
      if (event.button === MIDDLE_BUTTON) event.preventDefault();
      return;
    }
    const { x, y } = event;
    this.eventBus.emit(new MouseMoveEvent(x, y));
    if (this.pointers.size === 0) this.eventBus.emit(new MouseOverEvent(x, y));
    // The finger may have been pressed on a panel.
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
    const [first, second] = [...this.pointers.values()];
    return {
      distance: Math.hypot(first.x - second.x, first.y - second.y),
      middleX: (first.x + second.x) / 2,
      middleY: (first.y + second.y) / 2,
    };
  }

  private readonly pinchTrackpad = (event: GestureEvent): void => {
    // Otherwise Safari would zoom the page.
    event.preventDefault();
    const growth = event.scale / this.lastGestureScale - 1;
    this.lastGestureScale = event.scale;
    // Fingers on a touch screen also send pointer events, which have zoomed already.
    if (event.type === "gesturestart" || this.pointers.size > 0) return;
    this.eventBus.emit(new ZoomEvent(event.clientX, event.clientY, TRACKPAD_ZOOM * growth));
  };

  private readonly moveMouse = ({ x, y, movementX, movementY }: MouseEvent): void => {
    if (movementX !== 0 || movementY !== 0) this.eventBus.emit(new MouseMoveEvent(x, y));
  };

  private readonly release = (event: PointerEvent): void => {
    // A press that began on a panel isn't a click on the map.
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
      // While the player places a structure, a click never opens the menu.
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
      // A bomb that is aimed with the middle of the screen has its own launch button.
      const places =
        !isMobileCenterAimActive(this.uiState) &&
        this.touchGhostDragAccum <= TOUCH_GHOST_PAN_SLOP &&
        distance < TOUCH_GHOST_PLACE_MAX_DIST;
      event.preventDefault();
      if (!places) return;
      // Moves the ghost under the finger before it is placed.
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
    // If one of three fingers was lifted, the other two may be further apart than the last pair.
    this.lastPinchDistance = this.pointers.size === 2 ? this.pinch().distance : 0;
    if (this.pointers.size !== 1) return;
    // The remaining finger continues to pan from its current position.
    const [left] = this.pointers.values();
    this.lastPointerX = left.x;
    this.lastPointerY = left.y;
  };

  private readonly openContextMenu = (event: PointerEvent | MouseEvent): void => {
    event.preventDefault();
    // Some browsers also send this event for a long press, which `releaseTouch` handles.
    for (const { pointerType } of this.pointers.values()) if (pointerType === "touch") return;
    // On a Mac, Ctrl with the main button also sends this event. Its release must not be a click.
    this.pointers.clear();
    if (this.uiState.ghostStructure !== null) {
      setGhostStructure(this.uiState, this.eventBus, null);
    } else {
      this.eventBus.emit(new ContextMenuEvent(event.x, event.y));
    }
  };
}
