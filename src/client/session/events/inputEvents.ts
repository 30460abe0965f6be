/** The player's input, before it is interpreted. Positions are in page pixels. */

import type { UnitType } from "../../../protocol/vocabulary";

export class MouseDownEvent {
  constructor(
    readonly x: number,
    readonly y: number,
  ) {}
}

/** A click. Not sent at the end of a drag. */
export class MouseUpEvent {
  constructor(
    readonly x: number,
    readonly y: number,
  ) {}
}

/** The pointer moves while no button is pressed. */
export class MouseOverEvent {
  constructor(
    readonly x: number,
    readonly y: number,
  ) {}
}

/** The pointer moves, with or without a pressed button. */
export class MouseMoveEvent {
  constructor(
    readonly x: number,
    readonly y: number,
  ) {}
}

export class TapEvent {
  constructor(
    readonly x: number,
    readonly y: number,
  ) {}
}

export class ContextMenuEvent {
  constructor(
    readonly x: number,
    readonly y: number,
  ) {}
}

export class AutoUpgradeEvent {
  constructor(
    readonly x: number,
    readonly y: number,
  ) {}
}

export class OpenBuildMenuEvent {
  constructor(
    readonly x: number,
    readonly y: number,
  ) {}
}

export class OpenEmojiMenuEvent {
  constructor(
    readonly x: number,
    readonly y: number,
  ) {}
}

export class ZoomEvent {
  constructor(
    readonly x: number,
    readonly y: number,
    /** Positive values zoom out. */
    readonly delta: number,
  ) {}
}

export class PanEvent {
  constructor(
    readonly deltaX: number,
    readonly deltaY: number,
  ) {}
}

export class AlternateViewEvent {
  constructor(readonly alternateView: boolean) {}
}

export class CloseMenusEvent {}

/** Makes every layer redraw itself completely. */
export class RedrawGraphicsEvent {}

export class TogglePerformanceOverlayEvent {}

export class ToggleCoordinateGridEvent {
  constructor(readonly enabled: boolean) {}
}

export class CenterCameraEvent {}

export class AttackRatioEvent {
  constructor(
    /** A step in percentage points, up or down. */
    readonly attackRatio: number,
  ) {}
}

export class BoatAttackHotkeyEvent {}

export class GroundAttackHotkeyEvent {}

export class SwapRocketDirectionEvent {
  constructor(
    /** The new direction. */
    readonly rocketDirectionUp: boolean,
  ) {}
}

export class GhostStructureChangedEvent {
  constructor(readonly ghostStructure: UnitType | null) {}
}

export class ConfirmGhostStructureEvent {}

export class VoiceTransmitStartEvent {
  readonly type = "VoiceTransmitStartEvent";
}

export class VoiceTransmitStopEvent {
  readonly type = "VoiceTransmitStopEvent";
}
