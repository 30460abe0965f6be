import { structureTypes, UnitType } from "../../../protocol/vocabulary";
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

/**
 * Carries out an order to build. A structure stands at once, but works only when its
 * construction is over; bombs and warships make their own way.
 */
export class ConstructionExecution implements Execution {
  private active = true;
  private game!: Game;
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
    if (!structureTypes.has(this.constructionType)) {
      this.active = false;
      const departure = this.departure();
      if (departure) this.game.addExecution(departure);
      else console.warn(`unit type ${this.constructionType} cannot be constructed`);
    } else if (this.structure === null) {
      this.placeStructure();
    } else if (!this.structure.isActive()) {
      this.active = false;
    } else if (this.ticksUntilComplete === 0) {
      this.completeConstruction(this.structure);
    } else {
      this.ticksUntilComplete--;
    }
  }

  isActive(): boolean {
    return this.active;
  }

  private placeStructure(): void {
    const { game, player, constructionType } = this;
    const place = player.canBuild(constructionType, this.tile);
    if (place === false) {
      verboseLog(`cannot build ${constructionType}`);
      this.active = false;
      return;
    }
    this.structure = player.buildUnit(constructionType, place);
    this.ticksUntilComplete = game.unitInfo(constructionType).constructionDuration ?? 0;
    if (this.ticksUntilComplete > 0) this.structure.setUnderConstruction(true);
    else this.completeConstruction(this.structure);
  }

  private completeConstruction(structure: Unit): void {
    this.active = false;
    structure.setUnderConstruction(false);
    const operation = operationOf(structure);
    if (operation) this.game.addExecution(operation);
  }

  /** What is no building makes its own checks and pays for itself. */
  private departure(): Execution | null {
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
        return null;
    }
  }
}

/** Runs a finished structure, whoever owns it by then. */
function operationOf(structure: Unit): Execution | null {
  switch (structure.type()) {
    case UnitType.Port:
      return new PortExecution(structure);
    case UnitType.MissileSilo:
      return new MissileSiloExecution(structure);
    case UnitType.DefensePost:
      return new DefensePostExecution(structure);
    case UnitType.SAMLauncher:
      return new SAMLauncherExecution(structure);
    case UnitType.City:
      return new CityExecution(structure);
    case UnitType.Factory:
      return new FactoryExecution(structure);
    default:
      return null;
  }
}
