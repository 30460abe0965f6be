import { UnitType } from "../../protocol/vocabulary";
import { AttackExecution } from "../execution/attack/AttackExecution";
import { MIN_TILES_TO_SURVIVE } from "../execution/attack/divideRemainingLand";
import type { Attack } from "../model/Attack";
import type { Execution } from "../model/Execution";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import { coastOf, hasCoast } from "./frontier";

const ACTION_INTERVAL = 10;
/** With less land, the trainer would not be worth an attack. */
const MIN_TILES = 1000;
/** With more land, the trainer could surround a learner who has not taken any land yet. */
const MAX_TILES = 1800;
/** More land than an attack can take in one tick. */
const MIN_PROTECTED_TILES = 3 * MIN_TILES_TO_SURVIVE;
/** More tiles at the sea than an attack can take in one tick. */
const MIN_PROTECTED_COAST = 10;

/**
 * Plays the learner's opponent in the tutorial. Takes free land up to the learner and the coast,
 * attacks no player, and stays weak. Until the learner has sent a boat, it can't be beaten and keeps
 * a part of its coast, because the boat needs a foreign coast.
 */
export class TrainerExecution implements Execution {
  private game!: Game;
  private active = true;
  private isProtected = true;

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
    this.isProtected &&= !hasSentBoat(learner);
    if (this.isProtected && this.isNearlyBeaten(trainer)) {
      trainer.incomingAttacks().forEach(cancelAttack);
    }
    if (ticks % ACTION_INTERVAL !== 0) return;
    const isNeighbor = trainer.sharesBorderWith(learner);
    if (isNeighbor) trainer.removeTroops(trainer.troops() - learner.troops() / 3);
    if (isNeighbor && this.hasEnoughLand(trainer)) trainer.outgoingAttacks().forEach(cancelAttack);
    else game.addExecution(new AttackExecution(trainer.troops() / 2, trainer, null));
  }

  private isNearlyBeaten(trainer: Player): boolean {
    if (trainer.numTilesOwned() < MIN_PROTECTED_TILES) return true;
    const coast = coastOf(this.game, trainer).length;
    // A trainer that has not reached the sea yet has no coast to keep.
    return coast > 0 && coast < MIN_PROTECTED_COAST;
  }

  private hasEnoughLand(trainer: Player): boolean {
    const tiles = trainer.numTilesOwned();
    if (tiles < MIN_TILES) return false;
    if (tiles >= MAX_TILES) return true;
    return hasCoast(this.game, trainer);
  }
}

function hasSentBoat(player: Player): boolean {
  return player.unitsOwned(UnitType.Port) > 0 && player.units(UnitType.TransportShip).length > 0;
}

/** Ends an attack and returns all of its troops at once. */
function cancelAttack(attack: Attack): void {
  attack.attacker().addTroops(attack.troops());
  attack.delete();
}
