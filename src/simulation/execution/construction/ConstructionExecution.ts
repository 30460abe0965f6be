/*
 * Turns a build order into a working unit. `init` rejects disabled types and invalid tiles. After
 * that, `tick` hands a bomb or warship straight to its own execution, while a structure is placed
 * in one tick, counted down in the following ones and finally given the execution that makes it
 * work. `structure` and `ticksUntilComplete` hold the progress between ticks.
 */
import { type StructureType, structureTypes, UnitType } from "../../../protocol/vocabulary";
import { verboseLog } from "../../basics/diagnostics";
import type { TileRef } from "../../board/GameMap";
import type { Execution } from "../../model/Execution";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import type { Unit } from "../../model/Unit";
import { DefensePostExecution } from "../defence/DefensePostExecution";
import { MissileSiloExecution } from "../defence/MissileSiloExecution";
import { SAMLauncherExecution } from "../defence/SAMLauncherExecution";
import { MirvExecution } from "../nuke/MirvExecution";
import { NukeExecution } from "../nuke/NukeExecution";
import { PortExecution } from "../trade/PortExecution";
import { WarshipExecution } from "../warship/WarshipExecution";
import { CityExecution } from "./CityExecution";
import { FactoryExecution } from "./FactoryExecution";

/** The execution of each finished structure. */
const structureExecutions: Record<StructureType, new (structure: Unit) => Execution> = {
  [UnitType.City]: CityExecution,
  [UnitType.DefensePost]: DefensePostExecution,
  [UnitType.SAMLauncher]: SAMLauncherExecution,
  [UnitType.MissileSilo]: MissileSiloExecution,
  [UnitType.Port]: PortExecution,
  [UnitType.Factory]: FactoryExecution,
};

/**
 * A structure appears at once, but only works after its construction. Bombs and warships have their
 * own executions.
 */
export class ConstructionExecution implements Execution {
  private active = true;
  private game!: Game;
  /**
   * Null until the structure is placed, which is how `tick` tells the first step from the later
   * ones.
   */
  private structure: Unit | null = null;
  private ticksUntilComplete = 0;

  constructor(
    private readonly player: Player,
    private readonly constructionType: UnitType,
    private readonly tile: TileRef,
    private readonly rocketDirectionUp?: boolean,
  ) {}

  init(game: Game): void {
    this.game = game;
    const { constructionType, tile } = this;
    if (game.config().isUnitDisabled(constructionType)) {
      console.warn(`cannot build construction ${constructionType} because it is disabled`);
      this.active = false;
    } else if (!game.isValidRef(tile)) {
      console.warn(`cannot build construction invalid tile ${tile}`);
      this.active = false;
    }
  }

  tick(): void {
    const { constructionType } = this;
    // This check also narrows the type to `StructureType` for the branches below.
    if (!structureTypes.has(constructionType)) {
      this.active = false;
      const execution = this.createUnitExecution();
      if (execution) this.game.addExecution(execution);
      else console.warn(`unit type ${constructionType} cannot be constructed`);
    } else if (this.structure === null) {
      this.placeStructure(constructionType);
    } else if (!this.structure.isActive()) {
      // Only destruction ends the construction early. The owner isn't compared, so a captured
      // structure is still completed.
      this.active = false;
    } else if (this.ticksUntilComplete === 0) {
      // Zero is tested before counting down. With a duration of 3, tick 1 places the structure,
      // ticks 2 to 4 count down to 0, and tick 5 completes it.
      this.completeConstruction(constructionType, this.structure);
    } else {
      this.ticksUntilComplete--;
    }
  }

  isActive(): boolean {
    return this.active;
  }

  private placeStructure(type: StructureType): void {
    const { game, player } = this;
    const place = player.canBuild(type, this.tile);
    // The comparison with `false` matters, because tile 0 is a valid place but would also count as
    // false.
    if (place === false) {
      verboseLog(`cannot build ${type}`);
      this.active = false;
      return;
    }
    // The structure goes to the tile that `canBuild` returned, not necessarily the one requested.
    this.structure = player.buildUnit(type, place);
    // A type without a duration counts as 0 and is completed right away, without ever being marked
    // as under construction.
    this.ticksUntilComplete = game.unitInfo(type).constructionDuration ?? 0;
    if (this.ticksUntilComplete > 0) this.structure.setUnderConstruction(true);
    else this.completeConstruction(type, this.structure);
  }

  private completeConstruction(type: StructureType, structure: Unit): void {
    this.active = false;
    // Silos and launchers skip their ticks while this mark is set, so it must be cleared for them
    // to work.
    structure.setUnderConstruction(false);
    // The new execution receives only the structure and not the player who ordered it, so it also
    // suits a structure that has changed hands.
    this.game.addExecution(new structureExecutions[type](structure));
  }

  /** The execution of a bomb or warship. It checks and pays the costs itself. */
  private createUnitExecution(): Execution | null {
    const { player, constructionType, tile, rocketDirectionUp } = this;
    switch (constructionType) {
      case UnitType.AtomBomb:
      case UnitType.HydrogenBomb:
        return new NukeExecution(constructionType, player, tile, 0, rocketDirectionUp);
      case UnitType.MIRV:
        return new MirvExecution(player, tile);
      case UnitType.Warship:
        return new WarshipExecution({ owner: player, patrolTile: tile });
      default:
        // Any type without a case, such as a trade ship, ends here, and `tick` then warns.
        return null;
    }
  }
}
