import type { TileRef } from "../../protocol/match/terrain";
import { type BuildableType, UnitType } from "../../protocol/vocabulary";
import type { EventBus } from "../foundation/EventBus";
import { isAppMode } from "../foundation/page/runtimeConfig";
import { platformInfo } from "../foundation/platform/platformInfo";
import { GhostStructureChangedEvent, SwapRocketDirectionEvent } from "./events/inputEvents";

/** The player's current choices, shared by the map, the controls and the panels of a match. */
export interface UiState {
  /** The share of the player's troops that an attack sends, from 0 to 1. */
  attackRatio: number;
  /** The structure or weapon that the player is placing. Only `setGhostStructure` changes it. */
  ghostStructure: BuildableType | null;
  /** The ids of the railroads on which the ghost structure would stand. */
  overlappingRailroads: readonly number[];
  /** The railroads that would connect the ghost structure. */
  ghostRailPaths: readonly (readonly TileRef[])[];
  /** Whether the flight path of bombs curves upwards. Only `swapRocketDirection` changes it. */
  rocketDirectionUp: boolean;
  /** Whether a bomb is aimed at the middle of the screen, where no finger hides the target. */
  mobileCenterAimActive: boolean;
}

export function createUiState(): UiState {
  return {
    attackRatio: 0.2,
    ghostStructure: null,
    overlappingRailroads: [],
    ghostRailPaths: [],
    rocketDirectionUp: true,
    mobileCenterAimActive: false,
  };
}

export function setGhostStructure(
  uiState: UiState,
  eventBus: EventBus,
  type: BuildableType | null,
): void {
  uiState.ghostStructure = type;
  uiState.mobileCenterAimActive = isAimedBomb(type) && isTouchLayout();
  eventBus.emit(new GhostStructureChangedEvent(type));
}

export function swapRocketDirection(uiState: UiState, eventBus: EventBus): void {
  uiState.rocketDirectionUp = !uiState.rocketDirectionUp;
  eventBus.emit(new SwapRocketDirectionEvent(uiState.rocketDirectionUp));
}

export function isMobileCenterAimActive(uiState: UiState): boolean {
  return uiState.mobileCenterAimActive && isAimedBomb(uiState.ghostStructure);
}

export function isAimedBomb(
  type: UnitType | null,
): type is UnitType.AtomBomb | UnitType.HydrogenBomb {
  return type === UnitType.AtomBomb || type === UnitType.HydrogenBomb;
}

/** Whether the player uses a touch screen that is too small for the desktop's panels. */
export function isTouchLayout(): boolean {
  if (isAppMode()) return true;
  if (typeof matchMedia === "undefined" || !matchMedia("(pointer: coarse)").matches) return false;
  return platformInfo.isMobileWidth || platformInfo.isTabletWidth || innerHeight <= 600;
}
