import { stringHash } from "../../../protocol/textHash";
import { NUKE_UNIT_TYPES, UnitType } from "../../../protocol/vocabulary";
import { logClock } from "../../basics/diagnostics";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";
import { cedeEnclaves } from "./enclaves";

const TICKS_PER_CLUSTER_CALC = 20;

/** The heartbeat of a player: income, growth, and what time and lost land take away. */
export class PlayerExecution implements Execution {
  private lastCalc = 0;
  /** The first look is at everything: a nation that was taken over may have lost land just then. */
  private lastLook = 0;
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
    // Land can still be lost in the tick of the last look, after it.
    if (player.lastTileLoss() >= this.lastLook) this.cedeStructures();
    this.lastLook = ticks;
    if (!player.isAlive()) {
      this.active = false;
      this.leaveNothingBehind();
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
      this.cedeEnclaves();
    }
  }

  isActive(): boolean {
    return this.active;
  }

  owner(): Player {
    return this.player;
  }

  /** A structure belongs to whoever owns the land under it. */
  private cedeStructures(): void {
    for (const structure of this.player.structures()) {
      const landowner = this.game.owner(structure.tile());
      if (!landowner.isPlayer()) structure.delete();
      else if (landowner !== this.player) seize(structure, landowner);
    }
  }

  /** Only the bombs that are in the air finish their flight. */
  private leaveNothingBehind(): void {
    const { player } = this;
    player.removeGold(player.gold());
    for (const unit of player.units()) {
      if (!NUKE_UNIT_TYPES.has(unit.type())) unit.delete();
    }
    player.removeAllAlliances();
    for (const offer of player.outgoingAllianceRequests()) offer.reject();
  }

  private cedeEnclaves(): void {
    const start = logClock();
    cedeEnclaves(this.game, this.player);
    const duration = logClock() - start;
    if (duration > 1000) console.log(`player ${this.player.name()}, took ${duration}ms`);
  }
}

function seize(structure: Unit, captor: Player): void {
  if (structure.type() === UnitType.DefensePost) structure.decreaseLevel(captor);
  if (structure.isActive()) captor.captureUnit(structure);
}
