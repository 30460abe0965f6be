import type { UnitUpdate } from "../../../protocol/match/gameUpdates";
import type { TileRef } from "../../../protocol/match/terrain";
import { type TrainType, UnitType } from "../../../protocol/vocabulary";
import type { GameView } from "./GameView";
import type { PlayerView } from "./PlayerView";

/** A unit of the running match, as the page knows it. */
export class UnitView {
  /** The tick of the update that first listed it. */
  private readonly firstTick: number;
  /** Where the unit was when the tick began, and every tile that it reached since. */
  private passed: TileRef[];
  private hasChanged = true;

  constructor(
    private readonly game: GameView,
    private data: UnitUpdate,
  ) {
    this.firstTick = game.ticks();
    this.passed = [data.pos];
  }

  // The game view keeps it up to date.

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

  /** A step that the page made by itself, along a planned route. */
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

  // Where it is.

  tile(): TileRef {
    return this.data.pos;
  }

  /** Where it was when the tick began. */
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

  // What it is.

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

  // How it is.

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

  /** The tick of its removal, or false. */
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
