/** Events between the screens of a match. */

import type { TileRef } from "../../../protocol/match/terrain";
import type { UnitType } from "../../../protocol/vocabulary";
import type { PlayerView } from "../view/PlayerView";
import type { UnitView } from "../view/UnitView";

export class UnitSelectionEvent {
  constructor(
    readonly unit: UnitView | null,
    readonly isSelected: boolean,
  ) {}
}

/** A tile of a railroad appears on the map, or vanishes from it. */
export class RailTilePaintedEvent {
  constructor(readonly tile: TileRef) {}
}

/** The types of structures to highlight on the map, or null for none. */
export class StructureHighlightEvent {
  constructor(readonly structureTypes: readonly UnitType[] | null) {}
}

// Camera movements.

export class GoToPlayerEvent {
  constructor(readonly player: PlayerView) {}
}

export class GoToPositionEvent {
  /** In cells of the map. */
  constructor(
    readonly x: number,
    readonly y: number,
  ) {}
}

export class GoToUnitEvent {
  constructor(readonly unit: UnitView) {}
}

// Panels that are hidden when another one needs the space.

export class SetSidebarVisibilityEvent {
  constructor(readonly visible: boolean) {}
}

export class SidebarVisibilityChangedEvent {
  constructor(readonly visible: boolean) {}
}

export class SetEventsPanelVisibilityEvent {
  constructor(readonly visible: boolean) {}
}

export class EventsPanelVisibilityChangedEvent {
  constructor(readonly visible: boolean) {}
}

export class ImmunityBarVisibilityEvent {
  constructor(readonly visible: boolean) {}
}

export class SpawnBarVisibilityEvent {
  constructor(readonly visible: boolean) {}
}

export class ShowReplayPanelEvent {
  constructor(
    readonly visible = true,
    readonly isSingleplayer = false,
  ) {}
}

export class ShowSettingsModalEvent {
  constructor(
    readonly isVisible = true,
    readonly shouldPause = false,
    readonly isPaused = false,
  ) {}
}

/** The player has closed the radial menu by a click outside of it. */
export class CloseRadialMenuEvent {}

// The speed of the match.

export class ReplaySpeedChangeEvent {
  constructor(readonly replaySpeedMultiplier: number) {}
}

/** Sent for every update of the match. Times are in milliseconds. */
export class TickMetricsEvent {
  constructor(
    readonly tickExecutionDuration: number | undefined,
    readonly tickDelay: number | undefined,
    readonly pendingTurns: number,
  ) {}
}

// Voice.

export class VoiceEnableRequestEvent {
  readonly type = "VoiceEnableRequestEvent";
}

export class VoiceMuteTeammateEvent {
  readonly type = "VoiceMuteTeammateEvent";
  constructor(readonly identity: string) {}
}
