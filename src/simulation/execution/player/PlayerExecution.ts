import { stringHash } from "../../../protocol/textHash";
import { NUKE_UNIT_TYPES, UnitType } from "../../../protocol/vocabulary";
import { logClock } from "../../basics/diagnostics";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";
import { handOverEnclaves } from "./enclaves";

const TICKS_PER_CLUSTER_CALC = 20;

/** Updates a player in every tick. */
export class PlayerExecution implements Execution {
  private lastCalc = 0;
  /**
   * Starts at 0, so that the first tick always checks: a nation that was just taken over may have
   * lost land.
   */
  private lastStructureCheck = 0;
  private active = true;
  private game!: Game;

  constructor(private readonly player: Player) {}

  init(game: Game, ticks: number): void {
    this.game = game;
    // Spreads the searches of all players over the ticks.
    this.lastCalc = ticks + (stringHash(this.player.name()) % TICKS_PER_CLUSTER_CALC);
  }

  tick(ticks: number): void {
    const { game, player } = this;
    player.decayRelations();
    // `>=`, because land can also be lost after the check in the same tick.
    if (player.lastTileLoss() >= this.lastStructureCheck) this.handOverStructures();
    this.lastStructureCheck = ticks;
    if (!player.isAlive()) {
      this.active = false;
      this.removePossessions();
      game.stats().playerKilled(player, ticks);
      return;
    }

    player.addTroops(game.config().troopIncreaseRate(player));
    const income = game.config().goldAdditionRate(player);
    player.addGold(income);
    game.stats().goldWork(player, income);

    for (const alliance of player.alliances()) {
      if (alliance.expiresAt() <= ticks) alliance.expire();
    }
    const embargoDuration = game.config().temporaryEmbargoDuration();
    for (const { target, createdAt, isTemporary } of player.getEmbargoes()) {
      if (isTemporary && ticks - createdAt > embargoDuration) player.stopEmbargo(target);
    }

    const isDue = ticks - this.lastCalc > TICKS_PER_CLUSTER_CALC;
    if (isDue && player.lastTileChange() > this.lastCalc) {
      this.lastCalc = ticks;
      this.handOverEnclaves();
    }
  }

  isActive(): boolean {
    return this.active;
  }

  owner(): Player {
    return this.player;
  }

  /** Gives each structure to the owner of the land under it. */
  private handOverStructures(): void {
    for (const structure of this.player.structures()) {
      const landowner = this.game.owner(structure.tile());
      if (!landowner.isPlayer()) structure.delete();
      else if (landowner !== this.player) captureStructure(structure, landowner);
    }
  }

  /** A dead player keeps only troops and bombs in flight. */
  private removePossessions(): void {
    const { player } = this;
    player.removeGold(player.gold());
    for (const unit of player.units()) {
      if (!NUKE_UNIT_TYPES.has(unit.type())) unit.delete();
    }
    player.removeAllAlliances();
    for (const request of player.outgoingAllianceRequests()) request.reject();
  }

  private handOverEnclaves(): void {
    const start = logClock();
    handOverEnclaves(this.game, this.player);
    const duration = logClock() - start;
    if (duration > 1000) console.log(`player ${this.player.name()}, took ${duration}ms`);
  }
}

function captureStructure(structure: Unit, captor: Player): void {
  if (structure.type() === UnitType.DefensePost) structure.decreaseLevel(captor);
  if (structure.isActive()) captor.captureUnit(structure);
}
