import type { UnitUpdate } from "../../protocol/match/gameUpdates";
import type { TrainType, UnitType } from "../../protocol/vocabulary";
import type { TileRef } from "../board/GameMap";
import type { UnitInfo } from "../rules/UnitInfo";
import type { Player } from "./Player";

/** One step of a bomb's flight, and whether SAM missiles can hit the bomb there. */
export interface TrajectoryPoint {
  tile: TileRef;
  targetable: boolean;
}

/** Initial values for some unit types. */
export interface UnitParams {
  targetTile?: TileRef;
  trajectory?: TrajectoryPoint[];
  troops?: number;
  lastSetSafeFromPirates?: number;
  patrolTile?: TileRef;
  targetUnit?: Unit;
  loaded?: boolean;
  trainType?: TrainType;
}

/** Anything that a player owns on the map, except land. */
export interface Unit {
  id(): number;
  type(): UnitType;
  info(): UnitInfo;
  owner(): Player;
  toUpdate(): UnitUpdate;
  hash(): number;
  toString(): string;

  tile(): TileRef;
  lastTile(): TileRef;
  move(tile: TileRef): void;
  /** Marks the unit as changed, so that the page gets it at the end of the tick. */
  touch(): void;

  troops(): number;
  setTroops(troops: number): void;
  hasHealth(): boolean;
  health(): number;
  modifyHealth(delta: number, attacker?: Player): void;

  isActive(): boolean;
  setOwner(owner: Player): void;
  delete(displayMessage?: boolean, destroyer?: Player): void;
  destroyer(): Player | undefined;
  markForDeletion(): void;
  isMarkedForDeletion(): boolean;
  isOverdueDeletion(): boolean;

  isUnderConstruction(): boolean;
  setUnderConstruction(underConstruction: boolean): void;
  level(): number;
  increaseLevel(): void;
  decreaseLevel(destroyer?: Player): void;

  /** Uses one missile slot of a silo or a SAM launcher. */
  launch(): void;
  isInCooldown(): boolean;
  /** The launch ticks of all slots that are reloading, the oldest first. */
  missileTimerQueue(): readonly number[];
  reloadMissile(): void;

  targetTile(): TileRef | undefined;
  setTargetTile(tile: TileRef | undefined): void;
  patrolTile(): TileRef | undefined;
  setPatrolTile(tile: TileRef | undefined): void;
  targetUnit(): Unit | undefined;
  setTargetUnit(unit: Unit | undefined): void;
  targetedBySAM(): boolean;
  setTargetedBySAM(targeted: boolean): void;
  reachedTarget(): boolean;
  setReachedTarget(): void;
  trajectory(): readonly TrajectoryPoint[];
  trajectoryIndex(): number;
  setTrajectoryIndex(index: number): void;
  isTargetable(): boolean;
  setTargetable(targetable: boolean): void;

  retreating(): boolean;
  orderBoatRetreat(): void;
  isSafeFromPirates(): boolean;
  setSafeFromPirates(): void;

  hasTrainStation(): boolean;
  setTrainStation(hasStation: boolean): void;
}
