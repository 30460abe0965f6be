/*
 * Sends one of the player's warships to patrol around another tile. All the work happens in
 * `init`, where a failed check warns and returns before the warship is changed.
 */
import { UnitType } from "../../../protocol/vocabulary";
import type { TileRef } from "../../board/GameMap";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { InstantExecution } from "../InstantExecution";

export class MoveWarshipExecution extends InstantExecution {
  constructor(
    private readonly player: Player,
    private readonly unitID: number,
    private readonly position: TileRef,
  ) {
    super();
  }

  init(game: Game): void {
    const { player, unitID, position } = this;
    // A fraction such as 5.5 is refused here too, not only numbers beyond the map.
    if (!game.isValidRef(position)) {
      console.warn(`MoveWarshipExecution: position ${position} not valid`);
      return;
    }
    const warship = player.units(UnitType.Warship).find((unit) => unit.id() === unitID);
    if (warship === undefined) {
      console.warn("MoveWarshipExecution: warship not found");
      return;
    }
    if (!warship.isActive()) {
      console.warn("MoveWarshipExecution: warship is not active");
      return;
    }
    warship.setPatrolTile(position);
    // Without this, the warship would keep the target tile from before the order.
    warship.setTargetTile(undefined);
  }
}
