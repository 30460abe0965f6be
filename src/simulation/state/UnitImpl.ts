/*
 * Holds the state of one unit from its construction to its deletion and passes changes on to the
 * game. `touch` and `move` tell the game about a change, and `toUpdate` gives the snapshot for the
 * page. Capture and deletion go through `setOwner` and `delete`, which also update the owners'
 * unit lists, the statistics, the messages and the trade counter. Health and levels lead to
 * `delete` when they reach zero, and a deleted unit can't become active again.
 */
import { GameUpdateType, type UnitUpdate } from "../../protocol/match/gameUpdates";
import { stringHash } from "../../protocol/textHash";
import { MessageType, TrainType, UnitType } from "../../protocol/vocabulary";
import { clamp } from "../basics/numbers";
import type { TileRef } from "../board/GameMap";
import type { Game } from "../model/Game";
import type { Player } from "../model/Player";
import { TradeChanges } from "../model/TradeChanges";
import type { TrajectoryPoint, Unit, UnitParams } from "../model/Unit";
import type { UnitInfo } from "../rules/UnitInfo";

export class UnitImpl implements Unit {
  /**
   * Fixed for the unit's life, so the unit's `hash` changes only with its tile.
   */
  private readonly identityHash: number;
  private active = true;
  private previousOwner: Player | null = null;
  private previousTile: TileRef;
  private destroyedBy: Player | undefined;
  private deletionTick: number | null = null;
  private hitPoints: number;
  private troopCount: number;
  private currentLevel = 1;
  private inConstruction = false;
  /** The launch ticks of all slots that are reloading, the oldest first. */
  private reloading: number[] = [];
  private isBoatRetreating = false;
  private lastSafeFromPirates: number;
  private targetTileRef: TileRef | undefined;
  private patrolTileRef: TileRef | undefined;
  private target: Unit | undefined;
  private hasReachedTarget = false;
  private isSAMTarget = false;
  private canBeTargeted = true;
  private readonly trajectoryPoints: readonly TrajectoryPoint[];
  private trajectoryPointIndex = 0;
  private isTrainStation = false;
  private readonly trainType: TrainType | undefined;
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
    this.troopCount = params.troops ?? 0;
    this.lastSafeFromPirates = params.lastSetSafeFromPirates ?? 0;
    this.targetTileRef = params.targetTile;
    this.patrolTileRef = params.patrolTile;
    this.target = params.targetUnit;
    this.trajectoryPoints = params.trajectory ?? [];
    this.trainType = params.trainType;
    this.loaded = params.loaded;
    // Creating the object is what counts as building.
    game.stats().unitBuild(currentOwner, unitType);
    this.countTradeChange();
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

  /**
   * Copies the missile queue, because the live list can change after the snapshot was made.
   */
  toUpdate(): UnitUpdate {
    return {
      type: GameUpdateType.Unit,
      unitType: this.unitType,
      id: this.unitID,
      troops: this.troopCount,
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
      hasTrainStation: this.isTrainStation,
      trainType: this.trainType,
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
    // Compares with null and undefined, because 0 is a valid tile.
    if (tile === null || tile === undefined) throw new Error("tile cannot be null");
    // Saved before the tile is replaced. The game is told last, when both tiles are set.
    this.previousTile = this.currentTile;
    this.currentTile = tile;
    this.game.onUnitMoved(this);
  }

  touch(): void {
    this.game.onUnitChanged(this);
  }

  // Troops and health.

  troops(): number {
    return this.troopCount;
  }

  setTroops(troops: number): void {
    this.troopCount = Math.max(0, troops);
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

  /**
   * Rounds down, so -0.3 costs a whole point and 0.9 heals nothing. The result stays between 0 and
   * the maximum, and at 0 the unit is deleted with `attacker` as its destroyer. Damage after that
   * reaches `delete` again, which throws.
   */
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
    // The old owner's deletion mark ends with the capture.
    this.deletionTick = null;
    this.game.stats().unitCapture(owner, this.unitType);
    this.game.stats().unitLose(loser, this.unitType);

    // The unit leaves the old list while `owner` still gives the loser, and joins the new one when
    // it gives the winner. Keep this order, so that both players see themselves as the owner
    // during their call.
    loser.removeUnit(this);
    this.previousOwner = loser;
    this.currentOwner = owner;
    owner.addUnit(this);
    this.touch();
    this.countTradeChange();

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

  /**
   * Ends the unit once; a second call throws. The owner stays set, because the message and the
   * statistics below still need it.
   */
  delete(displayMessage = true, destroyer?: Player): void {
    if (!this.active) throw new Error(`cannot delete ${this} not active`);
    this.destroyedBy = destroyer;
    this.currentOwner.removeUnit(this);
    this.active = false;
    this.touch();
    this.countTradeChange();
    this.game.removeUnit(this);
    if (displayMessage) this.displayMessageOnDeleted();
    // Without a destroyer nothing is recorded, so a unit that ends this way doesn't count as lost.
    if (destroyer) this.recordDestruction(destroyer);
  }

  /**
   * Counts changes and not structures, so it also goes up at a capture or deletion. A reader can
   * compare two counts to see whether ports or factories changed.
   */
  private countTradeChange(): void {
    const affectsTrade = this.unitType === UnitType.Port || this.unitType === UnitType.Factory;
    if (affectsTrade) this.game.singleton(TradeChanges).count++;
  }

  private displayMessageOnDeleted(): void {
    if (this.unitType === UnitType.MIRVWarhead) return;
    // All cars of a train are units, but the owner gets one message only.
    if (this.unitType === UnitType.Train && this.trainType !== TrainType.Engine) return;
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
    // Ships of these two types count as boats of the destroyer, and no loss is recorded for their
    // owner.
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
    // Another call starts the time again from the current tick.
    this.deletionTick = this.game.ticks() + this.game.config().deletionMarkDuration();
    this.touch();
  }

  isMarkedForDeletion(): boolean {
    return this.deletionTick !== null;
  }

  isOverdueDeletion(): boolean {
    // The unit isn't overdue in the deletion tick itself.
    return this.active && this.deletionTick !== null && this.game.ticks() > this.deletionTick;
  }

  // Construction and levels.

  isUnderConstruction(): boolean {
    return this.inConstruction;
  }

  setUnderConstruction(underConstruction: boolean): void {
    // Without this, an equal value would count as a trade change.
    if (this.inConstruction === underConstruction) return;
    this.inConstruction = underConstruction;
    this.touch();
    this.countTradeChange();
  }

  level(): number {
    return this.currentLevel;
  }

  increaseLevel(): void {
    this.currentLevel++;
    // The new slot starts out reloading, as if it had just fired.
    if (this.hasMissileSlots()) this.reloading.push(this.game.ticks());
    this.touch();
  }

  decreaseLevel(destroyer?: Player): void {
    this.currentLevel--;
    // Drops the newest load. At level 2 with one slot reloading, the unit keeps one slot that is
    // ready. If no slot is reloading, `pop` does nothing.
    if (this.hasMissileSlots()) this.reloading.pop();
    if (this.currentLevel <= 0) this.delete(true, destroyer);
    else this.touch();
  }

  // Missile slots. A unit has one for each level.

  private hasMissileSlots(): boolean {
    return this.unitType === UnitType.MissileSilo || this.unitType === UnitType.SAMLauncher;
  }

  /**
   * Needs a free slot: `isInCooldown` tests for as many entries as levels, and one more would no
   * longer match.
   */
  launch(): void {
    this.reloading.push(this.game.ticks());
    this.touch();
  }

  isInCooldown(): boolean {
    return this.reloading.length === this.currentLevel;
  }

  /**
   * Gives the live list, so a caller who wants to keep it must copy it.
   */
  missileTimerQueue(): readonly number[] {
    return this.reloading;
  }

  reloadMissile(): void {
    // The list is in order of launch, so the first slot to fire is the first to be ready.
    this.reloading.shift();
    this.touch();
  }

  // Targets and flight.

  targetTile(): TileRef | undefined {
    return this.targetTileRef;
  }

  /**
   * Doesn't notify the game, so the page gets the new tile with the unit's next report.
   */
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
    return this.trajectoryPoints;
  }

  trajectoryIndex(): number {
    return this.trajectoryPointIndex;
  }

  setTrajectoryIndex(index: number): void {
    // The lower limit comes last: an empty trajectory gives -1 as its last index, which becomes 0.
    this.trajectoryPointIndex = Math.max(0, Math.min(index, this.trajectoryPoints.length - 1));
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

  /**
   * A retreat can't be taken back, and a second order changes nothing.
   */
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
    // With a limit of 10 and a start at tick 100, the ship is safe up to tick 109.
    return this.game.ticks() - this.lastSafeFromPirates < safeFor;
  }

  setSafeFromPirates(): void {
    // Needs no `touch`, because the value isn't part of `toUpdate`.
    this.lastSafeFromPirates = this.game.ticks();
  }

  // Trains.

  hasTrainStation(): boolean {
    return this.isTrainStation;
  }

  setTrainStation(hasStation: boolean): void {
    this.isTrainStation = hasStation;
    this.touch();
  }
}
