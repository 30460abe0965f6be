/*
 * Orders one transport ship to retreat and ends after a single tick. The boat itself turns round
 * later, in `Invasion.sail`.
 */
import { UnitType } from "../../../protocol/vocabulary";
import type { Execution } from "../../model/Execution";
import type { Player } from "../../model/Player";

export class BoatRetreatExecution implements Execution {
  private active = true;

  constructor(
    private readonly player: Player,
    private readonly unitID: number,
  ) {}

  init(): void {}

  tick(): void {
    this.active = false;
    // Only the player's own ships are searched, so nobody can recall another player's boat.
    const boats = this.player.units(UnitType.TransportShip);
    const boat = boats.find((unit) => unit.id() === this.unitID);
    if (boat) boat.orderBoatRetreat();
    else console.warn(`Didn't find outgoing boat with id ${this.unitID}`);
  }

  isActive(): boolean {
    return this.active;
  }
}
