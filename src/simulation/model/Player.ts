import type { EmojiMessage, PlayerUpdate } from "../../protocol/match/gameUpdates";
import type {
  AllianceInfo,
  BuildableUnit,
  PlayerProfile,
} from "../../protocol/match/workerMessages";
import type { AllPlayers, PlayerType, Relation, Team, UnitType } from "../../protocol/vocabulary";
import type { TileRef } from "../board/GameMap";
import type { BoundingBox } from "../board/geometry";
import type { TileSet } from "../board/TileSet";
import type { Alliance, AllianceRequest } from "./Alliance";
import type { Attack, FrontTiles } from "./Attack";
import type { PlayerInfo } from "./PlayerInfo";
import type { TerraNullius } from "./TerraNullius";
import type { Unit, UnitParams } from "./Unit";

export interface Embargo {
  createdAt: number;
  isTemporary: boolean;
  target: Player;
}

/** One participant of a match: a human, a nation or a bot. */
export interface Player {
  isPlayer(): this is Player;
  smallID(): number;
  id(): string;
  clientID(): string | null;
  name(): string;
  displayName(): string;
  type(): PlayerType;
  info(): PlayerInfo;
  team(): Team | null;
  isLobbyCreator(): boolean;
  isDisconnected(): boolean;
  markDisconnected(isDisconnected: boolean): void;
  /** Owns at least one tile. */
  isAlive(): boolean;
  hasSpawned(): boolean;
  spawnTile(): TileRef | undefined;
  setSpawnTile(tile: TileRef): void;
  toUpdate(): PlayerUpdate;
  hash(): number;
  toString(): string;

  // Resources. Troops are held at ten times the number that players see.
  troops(): number;
  setTroops(troops: number): void;
  addTroops(troops: number): void;
  /** Never takes more than is there; answers what it took. */
  removeTroops(troops: number): number;
  /** Those of attacks that were called off and are not home yet. */
  returningTroops(): number;
  gold(): bigint;
  /** With a tile, the page shows the gain there. */
  addGold(amount: bigint, tile?: TileRef): void;
  /** Never takes more than is there; answers what it took. */
  removeGold(amount: bigint): bigint;

  // Land. The two sets are written by the game alone.
  numTilesOwned(): number;
  tiles(): TileSet;
  borderTiles(): TileSet;
  /** The tick of the last gain or loss of a tile. */
  lastTileChange(): number;
  lastTileLoss(): number;
  conquer(tile: TileRef): void;
  relinquish(tile: TileRef): void;
  sharesBorderWith(other: Player | TerraNullius): boolean;
  neighbors(): (Player | TerraNullius)[];
  /** The player's tiles from which a march into the other's land can begin. */
  frontierWith(other: Player | TerraNullius): readonly TileRef[];
  /** The box of the largest connected part of the border, for the name label. */
  largestClusterBoundingBox: BoundingBox | null;

  // Units, in order of acquisition. A list taken before a removal stays as it was.
  units(...types: UnitType[]): readonly Unit[];
  structures(): readonly Unit[];
  /** Levels, those under construction included. */
  unitCount(type: UnitType): number;
  cityLevels(): number;
  unitsOwned(type: UnitType): number;
  unitsConstructed(type: UnitType): number;
  recordUnitConstructed(type: UnitType): void;
  /** For the unit alone, when it changes hands. */
  addUnit(unit: Unit): void;
  /** For the unit alone, when it changes hands or is gone. */
  removeUnit(unit: Unit): void;

  // Construction. A placement is the tile where the unit will appear, or false.
  /** The price of the next unit of this type. */
  costOf(type: UnitType): bigint;
  canBuildUnitType(type: UnitType, knownCost?: bigint): boolean;
  canBuild(type: UnitType, tile: TileRef, validTiles?: readonly TileRef[]): TileRef | false;
  canSpawnUnitType(type: UnitType, tile: TileRef, validTiles?: readonly TileRef[]): TileRef | false;
  /** Whether there is a placement for a structure. It is cheaper to ask this than to find it. */
  hasRoomNear(type: UnitType, tile: TileRef): boolean;
  validStructureSpawnTiles(tile: TileRef): TileRef[];
  bestTransportShipSpawn(tile: TileRef): TileRef | false;
  buildableUnits(tile: TileRef | null, types?: readonly UnitType[]): BuildableUnit[];
  buildUnit(type: UnitType, tile: TileRef, params?: UnitParams): Unit;
  captureUnit(unit: Unit): void;
  canUpgradeUnitType(type: UnitType): boolean;
  isUnitValidToUpgrade(unit: Unit): boolean;
  canUpgradeUnit(unit: Unit): boolean;
  findExistingUnitToUpgrade(type: UnitType, tile: TileRef): Unit | false;
  upgradeUnit(unit: Unit): void;
  canDeleteUnit(): boolean;
  recordDeleteUnit(): void;

  // Attacks.
  isImmune(): boolean;
  canAttackPlayer(other: Player, countDisconnected?: boolean): boolean;
  canAttack(tile: TileRef): boolean;
  outgoingAttacks(): readonly Attack[];
  incomingAttacks(): readonly Attack[];
  createAttack(
    target: Player | TerraNullius,
    troops: number,
    sourceTile: TileRef | null,
    border: FrontTiles,
  ): Attack;
  orderRetreat(attackID: string): void;
  executeRetreat(attackID: string): void;

  // Diplomacy.
  isOnSameTeam(other: Player): boolean;
  /** A disconnected player is nobody's friend, unless asked for. */
  isFriendly(other: Player, countDisconnected?: boolean): boolean;
  incomingAllianceRequests(): readonly AllianceRequest[];
  outgoingAllianceRequests(): readonly AllianceRequest[];
  /** Answered requests, in order of their answers. */
  readonly pastOutgoingAllianceRequests: AllianceRequest[];
  alliances(): readonly Alliance[];
  allies(): Player[];
  allianceWith(other: Player): Alliance | null;
  isAlliedWith(other: Player): boolean;
  allianceInfo(other: Player): AllianceInfo | null;
  canSendAllianceRequest(other: Player): boolean;
  /** Null when it repeats a request or accepted the other's own. */
  createAllianceRequest(recipient: Player): AllianceRequest | null;
  breakAlliance(alliance: Alliance): void;
  removeAllAlliances(): void;
  markTraitor(): void;
  isTraitor(): boolean;
  getTraitorRemainingTicks(): number;
  betrayals(): number;
  relation(other: Player): Relation;
  updateRelation(other: Player, delta: number): void;
  decayRelations(): void;
  /** Living players only, worst first. */
  allRelationsSorted(): { player: Player; relation: Relation }[];
  canTarget(other: Player): boolean;
  target(other: Player): void;
  targets(): Player[];
  canSendEmoji(recipient: Player | typeof AllPlayers): boolean;
  sendEmoji(recipient: Player | typeof AllPlayers, emoji: string): void;
  outgoingEmojis(): EmojiMessage[];
  canDonateGold(other: Player): boolean;
  canDonateTroops(other: Player): boolean;
  /** Answers what really changed hands. */
  donateTroops(recipient: Player, amount: number): number;
  /** Answers what really changed hands. */
  donateGold(recipient: Player, amount: bigint): bigint;
  hasEmbargoAgainst(other: Player): boolean;
  canTrade(other: Player): boolean;
  getEmbargoes(): readonly Embargo[];
  addEmbargo(other: Player, isTemporary: boolean): void;
  stopEmbargo(other: Player): void;
  endTemporaryEmbargo(other: Player): void;
  tradingPartners(): Player[];
  canEmbargoAll(): boolean;
  recordEmbargoAll(): void;
  playerProfile(): PlayerProfile;
}
