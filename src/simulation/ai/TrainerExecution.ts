import { UnitType } from "../../protocol/vocabulary";
import { AttackExecution } from "../execution/attack/AttackExecution";
import { LAST_LAND } from "../execution/attack/divideLastLand";
import type { Attack } from "../model/Attack";
import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";

const THINKING_TICKS = 10;
/** Enough to be worth an attack. */
const MIN_TILES = 1000;
/** With more land it could come to lie all around a learner who has not moved yet. */
const MAX_TILES = 1800;
/** Wide enough that no attack gets through it within a tick. */
const KEPT_TILES = 3 * LAST_LAND;

/**
 * Plays the opponent of somebody who learns the game: takes free land until it reaches both the
 * learner and the coast, attacks nobody, and stays weak. It cannot be beaten before the learner
 * has sent a boat from a port, which needs a coast that is not the learner's own.
 */
export class TrainerExecution implements Execution {
  private game!: Game;
  private active = true;
  private isNeeded = true;

  constructor(private readonly clientID: string) {}

  init(game: Game): void {
    this.game = game;
  }

  isActive(): boolean {
    return this.active;
  }

  tick(ticks: number): void {
    const { game } = this;
    const trainer = game.playerByClientID(this.clientID);
    const learner = game.players().find((player) => player !== trainer);
    if (!trainer?.isAlive() || !learner) {
      this.active = false;
      return;
    }
    this.isNeeded &&= !hasSentBoat(learner);
    if (this.isNeeded && trainer.numTilesOwned() < KEPT_TILES) {
      trainer.incomingAttacks().forEach(callOff);
    }
    if (ticks % THINKING_TICKS !== 0) return;
    const isNeighbor = trainer.sharesBorderWith(learner);
    if (isNeighbor) trainer.removeTroops(trainer.troops() - learner.troops() / 3);
    if (isNeighbor && this.hasEnoughLand(trainer)) trainer.outgoingAttacks().forEach(callOff);
    else game.addExecution(new AttackExecution(trainer.troops() / 2, trainer, null));
  }

  private hasEnoughLand(trainer: Player): boolean {
    const tiles = trainer.numTilesOwned();
    if (tiles < MIN_TILES) return false;
    if (tiles >= MAX_TILES) return true;
    for (const tile of trainer.borderTiles().toArray())
      if (this.game.isOceanShore(tile)) return true;
    return false;
  }
}

function hasSentBoat(player: Player): boolean {
  return player.unitsOwned(UnitType.Port) > 0 && player.units(UnitType.TransportShip).length > 0;
}

/** The troops are home at once, and none is lost. */
function callOff(attack: Attack): void {
  attack.attacker().addTroops(attack.troops());
  attack.delete();
}
