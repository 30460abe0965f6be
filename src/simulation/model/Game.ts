import type {
  AnyUpdate,
  EmojiMessage,
  GameUpdates,
  MessageParams,
  MotionPlan,
} from "../../protocol/match/gameUpdates";
import type { SpawnArea } from "../../protocol/match/terrain";
import type { MessageType, Team, UnitType } from "../../protocol/vocabulary";
import type { GameMap, ReadonlyGameMap, TileRef } from "../board/GameMap";
import type { UnitGrid } from "../board/UnitGrid";
import type { Config } from "../rules/Config";
import type { UnitInfo } from "../rules/UnitInfo";
import type { Alliance, AllianceRequest } from "./Alliance";
import type { Execution } from "./Execution";
import type { Player } from "./Player";
import type { Nation, PlayerInfo } from "./PlayerInfo";
import type { RailNetwork } from "./Rail";
import type { Stats } from "./Stats";
import type { TerraNullius } from "./TerraNullius";
import type { Unit } from "./Unit";
import type { WaterNavigation } from "./WaterNavigation";

type UnitQueries = Pick<UnitGrid<Unit>, "nearbyUnits" | "hasUnitNearby" | "anyUnitNearby">;

/**
 * The state of one match, including queries about the board and about units near a tile.
 *
 * Executions, computer players and path finding use the interfaces of this folder, and never import
 * `state/`, because the classes there import some of that code themselves.
 */
export interface Game extends ReadonlyGameMap, UnitQueries, WaterNavigation {
  config(): Config;
  stats(): Stats;
  map(): GameMap;
  /** The board at half the width and height. */
  miniMap(): GameMap;
  railNetwork(): RailNetwork;
  unitInfo(type: UnitType): UnitInfo;
  /** The match's only instance of a class. Executions share data through it. */
  singleton<T extends object>(kind: new (game: Game) => T): T;

  // Time.
  ticks(): number;
  inSpawnPhase(): boolean;
  isSpawnImmunityActive(): boolean;
  isNationSpawnImmunityActive(): boolean;
  executeNextTick(withPlayers?: boolean): GameUpdates;
  setPaused(paused: boolean): void;
  hash(): number;
  addExecution(...executions: Execution[]): void;
  executions(): Execution[];

  // Players.
  addPlayer(info: PlayerInfo, team?: Team | null): Player;
  hasPlayer(id: string): boolean;
  player(id: string): Player;
  playerByClientID(clientID: string): Player | null;
  playerBySmallID(smallID: number): Player | TerraNullius;
  /** Living players. */
  players(): readonly Player[];
  allPlayers(): readonly Player[];
  terraNullius(): TerraNullius;
  owner(tile: TileRef): Player | TerraNullius;
  nations(): readonly Nation[];
  teamSpawnArea(team: Team | null): SpawnArea | undefined;

  // Land.
  conquer(player: Player, tile: TileRef): void;
  relinquish(tile: TileRef): void;
  setFallout(tile: TileRef, hasFallout: boolean): void;
  /**
   * Turns the tile into water at the end of the tick. If water nukes are off, the tile gets fallout
   * at once.
   */
  queueWaterConversion(tile: TileRef): void;
  conquerPlayer(conqueror: Player, conquered: Player): void;
  /** Visits the neighbours in the order west, east, north, south. */
  forEachNeighbor(tile: TileRef, visit: (neighbor: TileRef) => void): void;

  // Units.
  units(...types: UnitType[]): Unit[];
  unitCount(type: UnitType): number;
  nextUnitID(): number;
  addUnit(unit: Unit): void;
  removeUnit(unit: Unit): void;
  onUnitMoved(unit: Unit): void;
  onUnitChanged(unit: Unit): void;

  // Diplomacy.
  /**
   * Every change creates a new array, here and in `allianceRequests`, so results can be cached by
   * array.
   */
  alliances(): readonly Alliance[];
  allianceRequests(): readonly AllianceRequest[];
  createAllianceRequest(requestor: Player, recipient: Player): AllianceRequest | null;
  acceptAllianceRequest(request: AllianceRequest): void;
  rejectAllianceRequest(request: AllianceRequest): void;
  breakAlliance(breaker: Player, alliance: Alliance): void;
  expireAlliance(alliance: Alliance): void;
  removeAlliancesByPlayerSilently(player: Player): void;
  removeAllianceRequestsInvolving(player: Player): void;
  target(player: Player, target: Player): void;
  sendEmojiUpdate(emoji: EmojiMessage): void;

  // Updates for the page.
  addUpdate(update: AnyUpdate): void;
  maybeAddUnitUpdate(unit: Unit): void;
  recordMotionPlan(plan: MotionPlan): void;
  drainPackedTileUpdates(): Uint32Array<ArrayBuffer>;
  drainPackedMotionPlans(): Uint32Array<ArrayBuffer> | null;
  /** `message` is a translation key or plain text. If `playerID` is null, all players see it. */
  displayMessage(
    message: string,
    type: MessageType,
    playerID: string | null,
    goldAmount?: bigint,
    params?: MessageParams,
  ): void;
  displayChat(
    key: string,
    category: string,
    target: string | undefined,
    playerID: string | null,
    isFrom: boolean,
    recipient: string,
  ): void;
  /** `message` is a translation key. */
  displayIncomingUnit(
    unitID: number,
    message: string,
    type: MessageType,
    playerID: string,
    params: MessageParams,
  ): void;
  setWinner(
    winner: Player | Team,
    allPlayersStats: ReturnType<Stats["stats"]>,
    gameEndTick?: number,
  ): void;
  getWinner(): Player | Team | null;
}
