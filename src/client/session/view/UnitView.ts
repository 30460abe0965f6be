import type { UnitUpdate } from "../../../protocol/match/gameUpdates";
import type { TileRef } from "../../../protocol/match/terrain";
import { type TrainType, UnitType } from "../../../protocol/vocabulary";
import type { GameView } from "./GameView";
import type { PlayerView } from "./PlayerView";

/** The page's mirror of a unit in the running match. */
export class UnitView {
  /** The tick of the first update that contained the unit. */
  private readonly firstTick: number;
  /** The unit's tile at the beginning of the tick, and every tile that it has reached since. */
  private passed: TileRef[];
  private hasChanged = true;

  constructor(
    private readonly game: GameView,
    private data: UnitUpdate,
  ) {
    this.firstTick = game.ticks();
    this.passed = [data.pos];
  }

  // Updates by `GameView`.

  beginTick(): void {
    if (!this.hasChanged) return;
    this.hasChanged = false;
    if (this.passed.length > 1) this.passed = this.passed.slice(-1);
  }

  update(data: UnitUpdate): void {
    this.passed.push(data.pos);
    this.hasChanged = true;
    this.data = data;
  }

  /** Moves the unit along its planned route, without an update from the simulation. */
  applyDerivedPosition(tile: TileRef): void {
    this.passed.push(tile);
    this.hasChanged = true;
    this.data = { ...this.data, lastPos: this.data.pos, pos: tile };
  }

  createdAt(): number {
    return this.firstTick;
  }

  wasUpdated(): boolean {
    return this.hasChanged;
  }

  // Position.

  tile(): TileRef {
    return this.data.pos;
  }

  /** The unit's tile at the beginning of the tick. */
  lastTile(): TileRef {
    return this.passed[0] ?? this.data.pos;
  }

  lastTiles(): readonly TileRef[] {
    return this.passed;
  }

  targetTile(): TileRef | undefined {
    return this.data.targetTile;
  }

  targetUnitId(): number | undefined {
    return this.data.targetUnitId;
  }

  // Identity.

  id(): number {
    return this.data.id;
  }

  type(): UnitType {
    return this.data.unitType;
  }

  level(): number {
    return this.data.level;
  }

  trainType(): TrainType | undefined {
    return this.data.trainType;
  }

  ownerID(): number {
    return this.data.ownerID;
  }

  lastOwnerID(): number | undefined {
    return this.data.lastOwnerID;
  }

  owner(): PlayerView {
    const owner = this.game.playerBySmallID(this.data.ownerID);
    if (owner.isPlayer()) return owner;
    throw new Error(`unit ${this.data.id} has no owner`);
  }

  // Current state.

  isActive(): boolean {
    return this.data.isActive;
  }

  isUnderConstruction(): boolean {
    return this.data.underConstruction === true;
  }

  hasHealth(): boolean {
    return this.data.health !== undefined;
  }

  health(): number {
    return this.data.health ?? 0;
  }

  troops(): number {
    return this.data.troops;
  }

  isLoaded(): boolean | undefined {
    return this.data.loaded;
  }

  hasTrainStation(): boolean {
    return this.data.hasTrainStation;
  }

  targetable(): boolean {
    return this.data.targetable;
  }

  reachedTarget(): boolean {
    return this.data.reachedTarget;
  }

  retreating(): boolean {
    if (this.data.unitType !== UnitType.TransportShip) throw new Error("Must be a transport ship");
    return this.data.retreating;
  }

  /** The tick in which the unit will be removed, or false. */
  markedForDeletion(): number | false {
    return this.data.markedForDeletion;
  }

  /** From 0 to 1: how much of a silo or launcher is ready to fire. */
  missileReadinesss(): number {
    const { level, missileTimerQueue: launches, unitType } = this.data;
    const ready = level - launches.length;
    if (launches.length === 0) return 1;
    if (ready === 0 && level > 1) return 0;
    const rules = this.game.config();
    const cooldown = unitType === UnitType.SAMLauncher ? rules.SAMCooldown() : rules.SiloCooldown();
    const reloaded = launches.reduce(
      (sum, launch) => sum + (this.game.ticks() - launch) / cooldown,
      0,
    );
    return (ready + reloaded) / level;
  }
}
