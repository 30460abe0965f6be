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
  /** Whether the player owns at least one tile. */
  isAlive(): boolean;
  hasSpawned(): boolean;
  spawnTile(): TileRef | undefined;
  setSpawnTile(tile: TileRef): void;
  toUpdate(): PlayerUpdate;
  hash(): number;
  toString(): string;

  // Resources. Troop numbers are ten times the numbers that the page shows.
  troops(): number;
  setTroops(troops: number): void;
  addTroops(troops: number): void;
  /** Returns how many troops were removed: at most all. */
  removeTroops(troops: number): number;
  /** The troops that will return from retreating attacks. */
  returningTroops(): number;
  gold(): bigint;
  /** If `tile` is given, the page shows the gain at this tile. */
  addGold(amount: bigint, tile?: TileRef): void;
  /** Returns how much gold was removed: at most all. */
  removeGold(amount: bigint): bigint;

  // Land. Only the game may change the two tile sets.
  numTilesOwned(): number;
  tiles(): TileSet;
  borderTiles(): TileSet;
  /** The tick in which the player last gained or lost a tile. */
  lastTileChange(): number;
  lastTileLoss(): number;
  conquer(tile: TileRef): void;
  relinquish(tile: TileRef): void;
  sharesBorderWith(other: Player | TerraNullius): boolean;
  neighbors(): (Player | TerraNullius)[];
  /** The player's border tiles next to land of `other`. */
  frontierWith(other: Player | TerraNullius): readonly TileRef[];
  /** The box of the largest connected part of the border, where the page places the name. */
  largestClusterBoundingBox: BoundingBox | null;

  // Units, the oldest possession first. Returned lists never change.
  units(...types: UnitType[]): readonly Unit[];
  structures(): readonly Unit[];
  /** The sum of all levels, including units under construction. */
  unitCount(type: UnitType): number;
  cityLevels(): number;
  unitsOwned(type: UnitType): number;
  unitsConstructed(type: UnitType): number;
  recordUnitConstructed(type: UnitType): void;
  /** Only adds the unit to the list. `captureUnit` changes the owner. */
  addUnit(unit: Unit): void;
  /** Only removes the unit from the list. `Unit.delete` destroys it. */
  removeUnit(unit: Unit): void;

  // Construction. `TileRef | false` is the tile where the unit will appear.
  /** The price of the next unit of this type. */
  costOf(type: UnitType): bigint;
  canBuildUnitType(type: UnitType, knownCost?: bigint): boolean;
  canBuild(type: UnitType, tile: TileRef, validTiles?: readonly TileRef[]): TileRef | false;
  canSpawnUnitType(type: UnitType, tile: TileRef, validTiles?: readonly TileRef[]): TileRef | false;
  /** Whether `canSpawnUnitType` would find a tile for a structure. Faster. */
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
  /** Team mates and allies. Disconnected players only count with `countDisconnected`. */
  isFriendly(other: Player, countDisconnected?: boolean): boolean;
  incomingAllianceRequests(): readonly AllianceRequest[];
  outgoingAllianceRequests(): readonly AllianceRequest[];
  /** Answered requests, in the order of the answers. */
  readonly pastOutgoingAllianceRequests: AllianceRequest[];
  alliances(): readonly Alliance[];
  allies(): Player[];
  allianceWith(other: Player): Alliance | null;
  isAlliedWith(other: Player): boolean;
  allianceInfo(other: Player): AllianceInfo | null;
  canSendAllianceRequest(other: Player): boolean;
  /** Null if the request is a duplicate, or if it accepts the recipient's own request. */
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
  /** Relations to living players, the worst relation first. */
  allRelationsSorted(): { player: Player; relation: Relation }[];
  canTarget(other: Player): boolean;
  target(other: Player): void;
  targets(): Player[];
  canSendEmoji(recipient: Player | typeof AllPlayers): boolean;
  sendEmoji(recipient: Player | typeof AllPlayers, emoji: string): void;
  outgoingEmojis(): EmojiMessage[];
  canDonateGold(other: Player): boolean;
  canDonateTroops(other: Player): boolean;
  /** Returns how many troops the recipient got. */
  donateTroops(recipient: Player, amount: number): number;
  /** Returns how much gold the recipient got. */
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
