import type { Relation, UnitType } from "../vocabulary";
import type { GameStartInfo } from "./gameStart";
import type { TickErrorRecord } from "./gameUpdates";
import type { Turn } from "./intents";
import type { TravellingUpdate } from "./playerNews";
import type { PreloadedTerrainMapData, TileRef } from "./terrain";

export interface BuildableUnit {
  type: UnitType;
  /** The tile where the unit would appear. */
  canBuild: TileRef | false;
  /** The id of the unit that would be upgraded instead. */
  canUpgrade: number | false;
  cost: bigint;
  overlappingRailroads: number[];
  ghostRailPaths: TileRef[][];
}

export interface AllianceInfo {
  expiresAt: number;
  inExtensionWindow: boolean;
  myPlayerAgreedToExtend: boolean;
  otherAgreedToExtend: boolean;
  canExtend: boolean;
}

export interface PlayerProfile {
  /** By small id. */
  relations: Record<number, Relation>;
  alliances: number[];
}

/** What a player can do to the owner of a tile, who may be the player. */
export interface PlayerInteraction {
  sharedBorder: boolean;
  canSendEmoji: boolean;
  canTarget: boolean;
  canSendAllianceRequest: boolean;
  canBreakAlliance: boolean;
  canDonateGold: boolean;
  canDonateTroops: boolean;
  canEmbargo: boolean;
  allianceInfo?: AllianceInfo;
}

export interface PlayerActions {
  canAttack: boolean;
  buildableUnits: BuildableUnit[];
  canSendEmojiAllPlayers: boolean;
  canEmbargoAll: boolean;
  /** Only for a tile that has an owner. */
  interaction?: PlayerInteraction;
}

interface TileQuery {
  playerID: string;
  /** Without a tile, the answer holds what depends on none. */
  x?: number;
  y?: number;
  units?: readonly UnitType[] | null;
}

/** What the page can ask about the running match. */
interface Queries {
  player_actions: { asks: TileQuery; gets: { result: PlayerActions } };
  player_buildables: { asks: TileQuery; gets: { result: BuildableUnit[] } };
  /** By small id. */
  player_profile: { asks: { playerID: number }; gets: { result: PlayerProfile } };
  player_border_tiles: {
    asks: { playerID: string };
    gets: { result: { borderTiles: Set<TileRef> } };
  };
  /** By small id. Null without such an attack. */
  attack_average_position: {
    asks: { playerID: number; attackID: string };
    gets: { x: number | null; y: number | null };
  };
  transport_ship_spawn: {
    asks: { playerID: string; targetTile: TileRef };
    gets: { result: TileRef | false };
  };
}

export type QueryType = keyof Queries;
export type QueryMessage<Type extends QueryType = QueryType> = {
  [T in Type]: { type: T; id: string } & Queries[T]["asks"];
}[Type];
/** Comes under the id of the query, or never if the query failed. */
export type QueryResultMessage<Type extends QueryType = QueryType> = {
  [T in Type]: { type: `${T}_result`; id: string } & Queries[T]["gets"];
}[Type];

export interface InitMessage {
  type: "init";
  id: string;
  gameStartInfo: GameStartInfo;
  mapsBaseUrl?: string;
  gameEnv?: string;
  /** The worker takes over its bytes and loads no map. */
  preloadedTerrainMapData?: PreloadedTerrainMapData;
}

export interface TurnMessage {
  type: "turn";
  turn: Turn;
}

export interface GameUpdateBatchMessage {
  type: "game_update_batch";
  /** An error ends the batch, and the match. */
  gameUpdates: (TravellingUpdate | TickErrorRecord)[];
}

export type MessageToWorker = InitMessage | TurnMessage | QueryMessage;
export type MessageFromWorker =
  | { type: "initialized"; id: string }
  | { type: "init_error"; id: string; error: string }
  | GameUpdateBatchMessage
  | QueryResultMessage;
