import type { Relation, UnitType } from "../vocabulary";
import type { GameStartInfo } from "./gameStart";
import type { TickErrorRecord } from "./gameUpdates";
import type { Turn } from "./intents";
import type { EncodedUpdate } from "./playerChanges";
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
  /** The relations to other players, by their small ids. */
  relations: Record<number, Relation>;
  alliances: number[];
}

/** What a player can do to the owner of a tile. The owner may be the same player. */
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
  /** Without a tile, the result has only values that don't depend on one. */
  x?: number;
  y?: number;
  units?: readonly UnitType[] | null;
}

/** The page's queries about the running match. */
interface Queries {
  player_actions: { asks: TileQuery; gets: { result: PlayerActions } };
  player_buildables: { asks: TileQuery; gets: { result: BuildableUnit[] } };
  /** `playerID` is a small id. */
  player_profile: { asks: { playerID: number }; gets: { result: PlayerProfile } };
  player_border_tiles: {
    asks: { playerID: string };
    gets: { result: { borderTiles: Set<TileRef> } };
  };
  /** `playerID` is a small id. The position is null if there is no such attack. */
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
/** Has the id of the query. Never sent if the query failed. */
export type QueryResultMessage<Type extends QueryType = QueryType> = {
  [T in Type]: { type: `${T}_result`; id: string } & Queries[T]["gets"];
}[Type];

export interface InitMessage {
  type: "init";
  id: string;
  gameStartInfo: GameStartInfo;
  mapsBaseUrl?: string;
  gameEnv?: string;
  /** If set, the worker loads no map. The page loses these bytes. */
  preloadedTerrainMapData?: PreloadedTerrainMapData;
}

export interface TurnMessage {
  type: "turn";
  turn: Turn;
}

export interface GameUpdateBatchMessage {
  type: "game_update_batch";
  /** An error ends the batch, and the match. */
  gameUpdates: (EncodedUpdate | TickErrorRecord)[];
}

export type MessageToWorker = InitMessage | TurnMessage | QueryMessage;
export type MessageFromWorker =
  | { type: "initialized"; id: string }
  | { type: "init_error"; id: string; error: string }
  | GameUpdateBatchMessage
  | QueryResultMessage;
