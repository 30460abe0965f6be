import type { TileRef } from "../../protocol/match/terrain";
import { type BuildableType, UnitType } from "../../protocol/vocabulary";
import type { EventBus } from "../foundation/EventBus";
import { isAppMode } from "../foundation/page/runtimeConfig";
import { platformInfo } from "../foundation/platform/platformInfo";
import { GhostStructureChangedEvent, SwapRocketDirectionEvent } from "./events/inputEvents";

/** What the player is about to do. The map, the controls and the panels of a match share it. */
export interface UiState {
  /** The share of the player's troops that an attack sends. */
  attackRatio: number;
  /** The structure or weapon that is being placed. Only `setGhostStructure` writes it. */
  ghostStructure: BuildableType | null;
  /** The railroads that the ghost would stand on, by id. */
  overlappingRailroads: readonly number[];
  /** The railroads that the ghost would get. */
  ghostRailPaths: readonly (readonly TileRef[])[];
  /** Which way round the bombs fly. Only `swapRocketDirection` writes it. */
  rocketDirectionUp: boolean;
  /** A bomb is aimed at the middle of the screen, where no finger hides the target. */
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

/** Whether fingers play, on a screen too small for the panels of a desktop. */
export function isTouchLayout(): boolean {
  if (isAppMode()) return true;
  if (typeof matchMedia === "undefined" || !matchMedia("(pointer: coarse)").matches) return false;
  return platformInfo.isMobileWidth || platformInfo.isTabletWidth || innerHeight <= 600;
}
