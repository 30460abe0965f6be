/*
 * Keeps the ids of hostile transport ships between calls and turns them into a fresh list of units
 * on demand. New ids come from the game's update records, or from a search of the map if the
 * reader fell behind and missed some. Ids of ships that are gone are dropped while the list is
 * built.
 */
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { MessageType, UnitType } from "../../../protocol/vocabulary";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";
import type { UnitView } from "../../session/view/UnitView";

/** The transport ships that are on their way to attack the player. */
export class IncomingBoats {
  private readonly ids = new Set<number>();
  private readonly readNews;

  constructor(private readonly game: GameView) {
    this.readNews = game.records.createReader();
  }

  underWay(me: PlayerView): UnitView[] {
    const { ticks, fellBehind } = this.readNews();
    if (fellBehind) this.findOnMap(me);
    for (const { updates } of ticks) {
      for (const { playerID, messageType, unitID } of updates[GameUpdateType.UnitIncoming]) {
        const isInvasion = messageType === MessageType.NAVAL_INVASION_INBOUND;
        if (isInvasion && playerID === me.smallID()) this.ids.add(unitID);
      }
    }
    const boats: UnitView[] = [];
    for (const id of this.ids) {
      const unit = this.game.unit(id);
      // Deleting the current id during the loop is fine, because a `Set` allows it.
      if (unit?.isActive() && unit.type() === UnitType.TransportShip) boats.push(unit);
      else this.ids.delete(id);
    }
    return boats;
  }

  private findOnMap(me: PlayerView): void {
    for (const boat of this.game.units(UnitType.TransportShip)) {
      const target = boat.targetTile();
      // Here the present owner of the target tile decides, while the records name the player
      // directly.
      const isAimedAtMe = target !== undefined && this.game.ownerID(target) === me.smallID();
      if (isAimedAtMe && boat.ownerID() !== me.smallID()) this.ids.add(boat.id());
    }
  }
}
