/*
 * Upgrades one of the player's structures in `init`. If the structure is missing or can't be
 * upgraded, it changes nothing and only writes to the verbose log.
 */
import { verboseLog } from "../../basics/diagnostics";
import type { Player } from "../../model/Player";
import { InstantExecution } from "../InstantExecution";

export class UpgradeStructureExecution extends InstantExecution {
  constructor(
    private readonly player: Player,
    private readonly unitID: number,
  ) {
    super();
  }

  init(): void {
    const { player, unitID } = this;
    // Another player's structure is not in this list, so it counts as missing.
    const structure = player.units().find((unit) => unit.id() === unitID);
    if (structure === undefined) {
      verboseLog(`[UpgradeStructureExecution] structure ${unitID} is missing`);
    } else if (player.canUpgradeUnit(structure)) {
      player.upgradeUnit(structure);
    } else {
      verboseLog(`[UpgradeStructureExecution] unit type ${structure.type()} cannot be upgraded`);
    }
  }
}
