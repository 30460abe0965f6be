/*
 * Handles a player's request to delete a unit. `init` either refuses with a warning and ends the
 * execution, or records the deletion and marks the unit. From then on `tick` checks the unit until
 * it is gone, has lost its mark or is due for deletion.
 */
import { MessageType } from "../../../protocol/vocabulary";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";

/** Marks a unit for deletion, and deletes it when its waiting time is over. */
export class DeleteUnitExecution implements Execution {
  private active = true;
  private game!: Game;
  private unit: Unit | undefined;

  constructor(
    private readonly player: Player,
    private readonly unitID: number,
  ) {}

  init(game: Game): void {
    this.game = game;
    // The search covers only the player's own units, so another player's unit gives undefined,
    // just like an unknown ID.
    this.unit = this.player.units().find((unit) => unit.id() === this.unitID);
    const reason = this.refusalReason(game, this.unit);
    if (reason !== null) {
      console.warn(`SECURITY: ${reason}`);
      this.active = false;
      return;
    }
    this.player.recordDeleteUnit();
    this.unit?.markForDeletion();
  }

  /**
   * Returns the first reason that applies, or null if the deletion may go ahead. The check for
   * undefined must come first, since the later ones read the unit.
   */
  private refusalReason(game: Game, unit: Unit | undefined): string | null {
    const { player, unitID } = this;
    if (unit === undefined) {
      return `unit ${unitID} not found or not owned by player ${player.displayName()}`;
    }
    if (!unit.isActive()) return `unit ${unitID} is not active`;
    // A unit can stand on land that its owner doesn't hold, so owning the unit is not enough.
    if (game.owner(unit.tile()) !== player) return `unit ${unitID} is not on player's territory`;
    if (!game.isLand(unit.tile())) return `unit ${unitID} is not on land`;
    if (game.inSpawnPhase()) return "cannot delete units during spawn phase";
    if (!player.canDeleteUnit()) return "delete unit cooldown not expired";
    return null;
  }

  tick(): void {
    const { game, player, unit } = this;
    // A captured unit loses its mark, so its new owner keeps it.
    if (!unit?.isActive() || !unit.isMarkedForDeletion()) {
      this.active = false;
    } else if (unit.isOverdueDeletion()) {
      unit.delete(false);
      game.displayMessage(
        "events_display.unit_voluntarily_deleted",
        MessageType.UNIT_DESTROYED,
        player.id(),
      );
      this.active = false;
    }
  }

  isActive(): boolean {
    return this.active;
  }
}
