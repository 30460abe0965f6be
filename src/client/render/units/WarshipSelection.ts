/*
 * Turns clicks and taps on ocean tiles into two alternating steps: pick one of the player's
 * warships near the tile, then order it to the next tile clicked. The click handler and tick()
 * don't write the selection themselves. They emit a UnitSelectionEvent, and the listener for it
 * updates the field, so a selection announced elsewhere is followed too. Nothing reacts before
 * init() has registered the listeners.
 */
import type { TileRef } from "../../../protocol/match/terrain";
import { UnitType } from "../../../protocol/vocabulary";
import { platformInfo } from "../../foundation/platform/platformInfo";
import { MouseUpEvent, TapEvent } from "../../session/events/inputEvents";
import { MoveWarshipIntentEvent } from "../../session/events/intentEvents";
import { UnitSelectionEvent } from "../../session/events/screenEvents";
import type { MatchContext } from "../../session/MatchContext";
import type { UnitView } from "../../session/view/UnitView";

/** A click on the sea selects the player's nearest warship. The next click sends it to a place. */
export class WarshipSelection {
  private selectedUnit: UnitView | null = null;

  constructor(private readonly match: MatchContext) {}

  init(): void {
    const { eventBus, signal } = this.match;
    eventBus.on(MouseUpEvent, this.onMapClick, signal);
    eventBus.on(TapEvent, this.onMapClick, signal);
    eventBus.on(UnitSelectionEvent, this.onUnitSelectionChange, signal);
  }

  tick(): void {
    const unit = this.selectedUnit;
    if (unit && !unit.isActive()) this.match.eventBus.emit(new UnitSelectionEvent(unit, false));
  }

  private readonly onUnitSelectionChange = ({ unit, isSelected }: UnitSelectionEvent): void => {
    if (isSelected) this.selectedUnit = unit;
    else if (unit === this.selectedUnit) this.selectedUnit = null;
  };

  private readonly onMapClick = ({ x, y }: MouseUpEvent | TapEvent): void => {
    const { game, eventBus, transformHandler, uiState } = this.match;
    if (uiState.ghostStructure !== null) return;
    const cell = transformHandler.screenToWorldCoordinates(x, y);
    // A click beside the map gives coordinates outside it, so this check comes before the tile
    // lookup.
    if (!game.isValidCoord(cell.x, cell.y)) return;
    const tile = game.ref(cell.x, cell.y);
    if (!game.isOcean(tile)) return;

    const unit = this.selectedUnit;
    // With a unit selected, a click on another warship is still a move order and doesn't switch
    // the selection.
    if (unit) {
      eventBus.emit(new MoveWarshipIntentEvent(unit.id(), tile));
      eventBus.emit(new UnitSelectionEvent(unit, false));
      return;
    }
    const warship = this.findWarshipNear(tile);
    if (warship) eventBus.emit(new UnitSelectionEvent(warship, true));
  };

  private findWarshipNear(tile: TileRef): UnitView | undefined {
    const { game } = this.match;
    // A finger is less precise than a mouse.
    const radius = platformInfo.isMobileWidth ? 16 : 10;
    // Steps across and down are added: with radius 10, a ship 6 across and 4 down is found, one 6
    // and 5 away isn't.
    const distance = (unit: UnitView) => game.manhattanDist(unit.tile(), tile);
    return game
      .myPlayer()
      ?.units(UnitType.Warship)
      .filter((unit) => distance(unit) <= radius)
      .sort((a, b) => distance(a) - distance(b))[0];
  }
}
