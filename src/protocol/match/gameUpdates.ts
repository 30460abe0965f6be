/**
 * What the simulation sends to the page after every tick. Only plain data, since it is copied
 * between threads.
 */

import type { MessageType, PlayerType, Team, TrainType, UnitType } from "../vocabulary";
import type { AllPlayersStats } from "./playerStats";
import type { TileRef } from "./terrain";
import type { Winner } from "./winner";

export enum GameUpdateType {
  /** Never sent. `packedTileUpdates` has the tile changes. */
  Tile = 0,
  Unit = 1,
  Player = 2,
  DisplayEvent = 3,
  DisplayChatEvent = 4,
  AllianceRequest = 5,
  AllianceRequestReply = 6,
  BrokeAlliance = 7,
  AllianceExpired = 8,
  AllianceExtension = 9,
  TargetPlayer = 10,
  Emoji = 11,
  Win = 12,
  Hash = 13,
  UnitIncoming = 14,
  BonusEvent = 15,
  RailroadDestructionEvent = 16,
  RailroadConstructionEvent = 17,
  RailroadSnapEvent = 18,
  ConquestEvent = 19,
  EmbargoEvent = 20,
  GamePaused = 21,
}

export interface UnitUpdate {
  type: GameUpdateType.Unit;
  unitType: UnitType;
  id: number;
  troops: number;
  ownerID: number;
  lastOwnerID?: number;
  isActive: boolean;
  reachedTarget: boolean;
  retreating: boolean;
  pos: TileRef;
  /** The tick in which the unit will be deleted, or false. */
  markedForDeletion: number | false;
  targetable: boolean;
  lastPos: TileRef;
  health?: number;
  underConstruction: boolean;
  targetUnitId?: number;
  targetTile?: TileRef;
  missileTimerQueue: number[];
  level: number;
  hasTrainStation: boolean;
  trainType?: TrainType;
  loaded?: boolean;
}

export interface AttackUpdate {
  attackerID: number;
  /** 0 for unowned land. */
  targetID: number;
  troops: number;
  id: string;
  retreating: boolean;
}

export interface AllianceView {
  id: number;
  other: string;
  createdAt: number;
  expiresAt: number;
  /** Whether the alliance can be extended now, not whether a player has asked for it. */
  hasExtensionRequest: boolean;
}

export interface EmojiMessage {
  message: string;
  senderID: number;
  /** A small id, or "AllPlayers". */
  recipientID: number | string;
  createdAt: number;
}

export interface PlayerUpdate {
  type: GameUpdateType.Player;
  clientID: string | null;
  name: string;
  displayName: string;
  id: string;
  team?: Team;
  smallID: number;
  playerType: PlayerType;
  isAlive: boolean;
  isDisconnected: boolean;
  tilesOwned: number;
  gold: bigint;
  troops: number;
  allies: number[];
  embargoes: Set<string>;
  isTraitor: boolean;
  traitorRemainingTicks: number;
  targets: number[];
  outgoingEmojis: EmojiMessage[];
  outgoingAttacks: AttackUpdate[];
  incomingAttacks: AttackUpdate[];
  outgoingAllianceRequests: string[];
  alliances: AllianceView[];
  hasSpawned: boolean;
  betrayals: number;
  lastDeleteUnitTick: number;
  isLobbyCreator: boolean;
}

export type MessageParams = Record<string, string | number>;

export interface DisplayEventUpdate {
  type: GameUpdateType.DisplayEvent;
  messageType: MessageType;
  /** A translation key or plain text. */
  message: string;
  /** Null shows the message to all players. */
  playerID: number | null;
  goldAmount?: bigint;
  params?: MessageParams;
}

export interface DisplayChatEventUpdate {
  type: GameUpdateType.DisplayChatEvent;
  key: string;
  category: string;
  target: string | undefined;
  playerID: number | null;
  isFrom: boolean;
  recipient: string;
}

export interface AllianceRequestUpdate {
  type: GameUpdateType.AllianceRequest;
  requestorID: number;
  recipientID: number;
  createdAt: number;
}

export interface AllianceRequestReplyUpdate {
  type: GameUpdateType.AllianceRequestReply;
  request: AllianceRequestUpdate;
  accepted: boolean;
}

export interface BrokeAllianceUpdate {
  type: GameUpdateType.BrokeAlliance;
  traitorID: number;
  betrayedID: number;
  allianceID: number;
}

export interface AllianceExpiredUpdate {
  type: GameUpdateType.AllianceExpired;
  player1ID: number;
  player2ID: number;
}

export interface AllianceExtensionUpdate {
  type: GameUpdateType.AllianceExtension;
  playerID: number;
  allianceID: number;
}

export interface TargetPlayerUpdate {
  type: GameUpdateType.TargetPlayer;
  playerID: number;
  targetID: number;
}

export interface EmojiUpdate {
  type: GameUpdateType.Emoji;
  emoji: EmojiMessage;
}

export interface WinUpdate {
  type: GameUpdateType.Win;
  winner: Winner;
  allPlayersStats: AllPlayersStats;
  gameEndTick?: number;
}

export interface HashUpdate {
  type: GameUpdateType.Hash;
  tick: number;
  hash: number;
}

export interface UnitIncomingUpdate {
  type: GameUpdateType.UnitIncoming;
  unitID: number;
  /** A translation key. */
  message: string;
  params: MessageParams;
  messageType: MessageType;
  playerID: number;
}

export interface BonusEventUpdate {
  type: GameUpdateType.BonusEvent;
  player: string;
  tile: TileRef;
  gold: number;
  troops: number;
}

export interface RailroadDestructionEventUpdate {
  type: GameUpdateType.RailroadDestructionEvent;
  id: number;
}

export interface RailroadConstructionEventUpdate {
  type: GameUpdateType.RailroadConstructionEvent;
  id: number;
  tiles: TileRef[];
}

/** A new station has split a railroad into two. */
export interface RailroadSnapEventUpdate {
  type: GameUpdateType.RailroadSnapEvent;
  originalId: number;
  newId1: number;
  newId2: number;
  tiles1: TileRef[];
  tiles2: TileRef[];
}

export interface ConquestEventUpdate {
  type: GameUpdateType.ConquestEvent;
  conquerorId: string;
  conqueredId: string;
  gold: bigint;
}

export interface EmbargoEventUpdate {
  type: GameUpdateType.EmbargoEvent;
  event: "start" | "stop";
  playerID: number;
  embargoedID: number;
}

export interface GamePausedUpdate {
  type: GameUpdateType.GamePaused;
  paused: boolean;
}

export type AnyUpdate =
  | UnitUpdate
  | PlayerUpdate
  | DisplayEventUpdate
  | DisplayChatEventUpdate
  | AllianceRequestUpdate
  | AllianceRequestReplyUpdate
  | BrokeAllianceUpdate
  | AllianceExpiredUpdate
  | AllianceExtensionUpdate
  | TargetPlayerUpdate
  | EmojiUpdate
  | WinUpdate
  | HashUpdate
  | UnitIncomingUpdate
  | BonusEventUpdate
  | RailroadDestructionEventUpdate
  | RailroadConstructionEventUpdate
  | RailroadSnapEventUpdate
  | ConquestEventUpdate
  | EmbargoEventUpdate
  | GamePausedUpdate;

export type UpdateOf<T extends GameUpdateType> = Extract<AnyUpdate, { type: T }>;

/** The updates of one tick, by type and in the order of their creation. */
export type GameUpdates = { [T in GameUpdateType]: UpdateOf<T>[] };

/** A player's name on the map. */
export interface NameViewData {
  x: number;
  y: number;
  size: number;
}

export interface GameUpdate {
  /** The number of ticks so far, including this one. */
  tick: number;
  /** Pairs of words: the tile, then its state (bits 0-15) and terrain byte (bits 16-23). */
  packedTileUpdates: Uint32Array<ArrayBuffer>;
  /** Absent if the tick has no motion plans. */
  packedMotionPlans?: Uint32Array<ArrayBuffer>;
  updates: GameUpdates;
  playerNameViewData: Record<string, NameViewData>;
  tickExecutionDuration: number;
  pendingTurns: number;
}

/** Sent instead of an update if a tick failed. */
export interface TickErrorRecord {
  errMsg: string;
  stack?: string;
}

/** A route along which the page moves a unit without further updates. */
export type MotionPlan =
  | {
      kind: "grid";
      unitId: number;
      planId: number;
      startTick: number;
      ticksPerStep: number;
      path: readonly TileRef[] | Uint32Array;
    }
  | {
      kind: "train";
      engineUnitId: number;
      carUnitIds: readonly number[];
      planId: number;
      startTick: number;
      speed: number;
      spacing: number;
      path: readonly TileRef[] | Uint32Array;
    };
