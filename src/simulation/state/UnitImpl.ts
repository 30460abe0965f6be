import { GameUpdateType, type UnitUpdate } from "../../protocol/match/gameUpdates";
import { stringHash } from "../../protocol/textHash";
import { MessageType, TrainType, UnitType } from "../../protocol/vocabulary";
import { clamp } from "../basics/numbers";
import type { TileRef } from "../board/GameMap";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import type { TrajectoryPoint, Unit, UnitParams } from "../model/Unit";
import type { UnitInfo } from "../rules/UnitInfo";
import { TradeNews } from "./player/TradeNews";

/**
 * The state of a unit. Its execution gives it its behaviour. Whatever the page can
 * see of a change is reported at once.
 */
export class UnitImpl implements Unit {
  private readonly identityHash: number;
  private active = true;
  private previousOwner: Player | null = null;
  private previousTile: TileRef;
  private destroyedBy: Player | undefined;
  private deletionTick: number | null = null;
  private hitPoints: number;
  private aboard: number;
  private currentLevel = 1;
  private inConstruction = false;
  /** Launch ticks of the slots that reload, oldest first. */
  private reloading: number[] = [];
  private isBoatRetreating = false;
  private lastSafeFromPirates: number;
  private targetTileRef: TileRef | undefined;
  private patrolTileRef: TileRef | undefined;
  private target: Unit | undefined;
  private hasReachedTarget = false;
  private isSAMTarget = false;
  private canBeTargeted = true;
  private readonly flight: readonly TrajectoryPoint[];
  private flightIndex = 0;
  private isStation = false;
  private readonly car: TrainType | undefined;
  private loaded: boolean | undefined;

  constructor(
    private readonly game: Game,
    private readonly unitType: UnitType,
    private readonly unitID: number,
    private currentOwner: Player,
    private currentTile: TileRef,
    params: UnitParams = {},
  ) {
    this.identityHash = stringHash(unitType) * unitID;
    this.previousTile = currentTile;
    this.hitPoints = this.maxHealth();
    this.aboard = params.troops ?? 0;
    this.lastSafeFromPirates = params.lastSetSafeFromPirates ?? 0;
    this.targetTileRef = params.targetTile;
    this.patrolTileRef = params.patrolTile;
    this.target = params.targetUnit;
    this.flight = params.trajectory ?? [];
    this.car = params.trainType;
    this.loaded = params.loaded;
    game.stats().unitBuild(currentOwner, unitType);
    this.tellTraders();
  }

  id(): number {
    return this.unitID;
  }

  type(): UnitType {
    return this.unitType;
  }

  info(): UnitInfo {
    return this.game.unitInfo(this.unitType);
  }

  owner(): Player {
    return this.currentOwner;
  }

  toUpdate(): UnitUpdate {
    return {
      type: GameUpdateType.Unit,
      unitType: this.unitType,
      id: this.unitID,
      troops: this.aboard,
      ownerID: this.currentOwner.smallID(),
      lastOwnerID: this.previousOwner?.smallID(),
      isActive: this.active,
      reachedTarget: this.hasReachedTarget,
      retreating: this.isBoatRetreating,
      pos: this.currentTile,
      markedForDeletion: this.deletionTick ?? false,
      targetable: this.canBeTargeted,
      lastPos: this.previousTile,
      health: this.hasHealth() ? this.hitPoints : undefined,
      underConstruction: this.inConstruction,
      targetUnitId: this.target?.id(),
      targetTile: this.targetTileRef,
      missileTimerQueue: [...this.reloading],
      level: this.currentLevel,
      hasTrainStation: this.isStation,
      trainType: this.car,
      loaded: this.loaded,
    };
  }

  hash(): number {
    return this.currentTile + this.identityHash;
  }

  toString(): string {
    return `Unit:${this.unitType},owner:${this.currentOwner.name()}`;
  }

  // Position.

  tile(): TileRef {
    return this.currentTile;
  }

  lastTile(): TileRef {
    return this.previousTile;
  }

  move(tile: TileRef): void {
    if (tile === null || tile === undefined) throw new Error("tile cannot be null");
    this.previousTile = this.currentTile;
    this.currentTile = tile;
    this.game.onUnitMoved(this);
  }

  touch(): void {
    this.game.onUnitChanged(this);
  }

  // Troops and health.

  troops(): number {
    return this.aboard;
  }

  setTroops(troops: number): void {
    this.aboard = Math.max(0, troops);
    this.touch();
  }

  hasHealth(): boolean {
    return this.info().maxHealth !== undefined;
  }

  private maxHealth(): number {
    return this.info().maxHealth ?? 1;
  }

  health(): number {
    return this.hitPoints;
  }

  modifyHealth(delta: number, attacker?: Player): void {
    const before = this.hitPoints;
    this.hitPoints = clamp(before + Math.floor(delta), 0, this.maxHealth());
    if (this.hitPoints !== before) this.touch();
    if (this.hitPoints === 0) this.delete(true, attacker);
  }

  // Ownership and deletion.

  isActive(): boolean {
    return this.active;
  }

  setOwner(owner: Player): void {
    const loser = this.currentOwner;
    this.deletionTick = null;
    this.game.stats().unitCapture(owner, this.unitType);
    this.game.stats().unitLose(loser, this.unitType);

    loser.removeUnit(this);
    this.previousOwner = loser;
    this.currentOwner = owner;
    owner.addUnit(this);
    this.touch();
    this.tellTraders();

    this.game.displayMessage(
      "events_display.unit_captured_by_enemy",
      MessageType.UNIT_CAPTURED_BY_ENEMY,
      loser.id(),
      undefined,
      { unit: this.unitType, name: owner.displayName() },
    );
    this.game.displayMessage(
      "events_display.captured_enemy_unit",
      MessageType.CAPTURED_ENEMY_UNIT,
      owner.id(),
      undefined,
      { unit: this.unitType, name: loser.displayName() },
    );
  }

  delete(displayMessage = true, destroyer?: Player): void {
    if (!this.active) throw new Error(`cannot delete ${this} not active`);
    this.destroyedBy = destroyer;
    this.currentOwner.removeUnit(this);
    this.active = false;
    this.touch();
    this.tellTraders();
    this.game.removeUnit(this);
    if (displayMessage) this.displayMessageOnDeleted();
    if (destroyer) this.recordDestruction(destroyer);
  }

  private tellTraders(): void {
    const isOfInterest = this.unitType === UnitType.Port || this.unitType === UnitType.Factory;
    if (isOfInterest) this.game.companion(TradeNews).count++;
  }

  private displayMessageOnDeleted(): void {
    if (this.unitType === UnitType.MIRVWarhead) return;
    // A train is lost once, however many cars it has.
    if (this.unitType === UnitType.Train && this.car !== TrainType.Engine) return;
    this.game.displayMessage(
      "events_display.unit_destroyed",
      MessageType.UNIT_DESTROYED,
      this.currentOwner.id(),
      undefined,
      { unit: this.unitType },
    );
  }

  private recordDestruction(destroyer: Player): void {
    const stats = this.game.stats();
    if (this.unitType === UnitType.TransportShip) {
      stats.boatDestroyTroops(destroyer);
    } else if (this.unitType === UnitType.TradeShip) {
      stats.boatDestroyTrade(destroyer);
    } else {
      stats.unitDestroy(destroyer, this.unitType);
      stats.unitLose(this.currentOwner, this.unitType);
    }
  }

  destroyer(): Player | undefined {
    return this.destroyedBy;
  }

  markForDeletion(): void {
    if (!this.active) return;
    this.deletionTick = this.game.ticks() + this.game.config().deletionMarkDuration();
    this.touch();
  }

  isMarkedForDeletion(): boolean {
    return this.deletionTick !== null;
  }

  isOverdueDeletion(): boolean {
    return this.active && this.deletionTick !== null && this.game.ticks() > this.deletionTick;
  }

  // Construction and levels.

  isUnderConstruction(): boolean {
    return this.inConstruction;
  }

  setUnderConstruction(underConstruction: boolean): void {
    if (this.inConstruction === underConstruction) return;
    this.inConstruction = underConstruction;
    this.touch();
    this.tellTraders();
  }

  level(): number {
    return this.currentLevel;
  }

  increaseLevel(): void {
    this.currentLevel++;
    if (this.hasMissileSlots()) this.reloading.push(this.game.ticks());
    this.touch();
  }

  decreaseLevel(destroyer?: Player): void {
    this.currentLevel--;
    if (this.hasMissileSlots()) this.reloading.pop();
    if (this.currentLevel <= 0) this.delete(true, destroyer);
    else this.touch();
  }

  // Missile slots: one for every level.

  private hasMissileSlots(): boolean {
    return this.unitType === UnitType.MissileSilo || this.unitType === UnitType.SAMLauncher;
  }

  launch(): void {
    this.reloading.push(this.game.ticks());
    this.touch();
  }

  isInCooldown(): boolean {
    return this.reloading.length === this.currentLevel;
  }

  missileTimerQueue(): readonly number[] {
    return this.reloading;
  }

  reloadMissile(): void {
    this.reloading.shift();
    this.touch();
  }

  // Targets and flight.

  targetTile(): TileRef | undefined {
    return this.targetTileRef;
  }

  setTargetTile(tile: TileRef | undefined): void {
    this.targetTileRef = tile;
  }

  patrolTile(): TileRef | undefined {
    return this.patrolTileRef;
  }

  setPatrolTile(tile: TileRef | undefined): void {
    this.patrolTileRef = tile;
  }

  targetUnit(): Unit | undefined {
    return this.target;
  }

  setTargetUnit(unit: Unit | undefined): void {
    this.target = unit;
  }

  targetedBySAM(): boolean {
    return this.isSAMTarget;
  }

  setTargetedBySAM(targeted: boolean): void {
    this.isSAMTarget = targeted;
  }

  reachedTarget(): boolean {
    return this.hasReachedTarget;
  }

  setReachedTarget(): void {
    this.hasReachedTarget = true;
  }

  trajectory(): readonly TrajectoryPoint[] {
    return this.flight;
  }

  trajectoryIndex(): number {
    return this.flightIndex;
  }

  setTrajectoryIndex(index: number): void {
    this.flightIndex = Math.max(0, Math.min(index, this.flight.length - 1));
  }

  isTargetable(): boolean {
    return this.canBeTargeted;
  }

  setTargetable(targetable: boolean): void {
    if (this.canBeTargeted === targetable) return;
    this.canBeTargeted = targetable;
    this.touch();
  }

  // Ships.

  retreating(): boolean {
    return this.isBoatRetreating;
  }

  orderBoatRetreat(): void {
    if (this.unitType !== UnitType.TransportShip) {
      throw new Error(`Cannot retreat ${this.unitType}`);
    }
    if (this.isBoatRetreating) return;
    this.isBoatRetreating = true;
    this.touch();
  }

  isSafeFromPirates(): boolean {
    const safeFor = this.game.config().safeFromPiratesCooldownMax();
    return this.game.ticks() - this.lastSafeFromPirates < safeFor;
  }

  setSafeFromPirates(): void {
    this.lastSafeFromPirates = this.game.ticks();
  }

  // Trains.

  hasTrainStation(): boolean {
    return this.isStation;
  }

  setTrainStation(hasStation: boolean): void {
    this.isStation = hasStation;
    this.touch();
  }
}
