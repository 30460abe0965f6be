/*
 * Defines the shape of everything a client can receive from the server, with one Zod object for
 * each kind of message and a type inferred from it. The literal in `type` tells the kinds apart,
 * and the union at the end uses it to choose the schema for an incoming value. Turns, lobbies,
 * checkpoints and IDs come from shared schemas, so a change to one of those reaches several
 * messages. Unknown fields are stripped, not refused.
 */
import { z } from "zod";
import { CountSchema, IdSchema } from "../fieldSchemas";
import { GameMapType } from "../maps";
import { GameStartInfoSchema } from "../match/gameStart";
import { TurnSchema } from "../match/intents";
import { GameMapSize } from "../vocabulary";
import { SimulationCheckpointSchema } from "./connection";
import { LobbyInfoSchema } from "./lobby";

/**
 * Counted in UTF-16 units: 1 to 128 pass, while an empty text or 129 units fail.
 */
const ShortTextSchema = z.string().min(1).max(128);

/**
 * The checkpoint may be missing, but an invalid one makes the whole heartbeat fail, for example
 * one with simulation version 0.
 */
export const ServerHeartbeatMessageSchema = z.object({
  type: z.literal("heartbeat"),
  ts: CountSchema,
  checkpoint: SimulationCheckpointSchema.optional(),
});
export type ServerHeartbeatMessage = z.infer<typeof ServerHeartbeatMessageSchema>;

/**
 * Has the same lobby as `lobby_info`, but doesn't tell the client its ID.
 */
export const ServerLobbySnapshotMessageSchema = z.object({
  type: z.literal("lobby_snapshot"),
  lobby: LobbyInfoSchema,
});
export type ServerLobbySnapshotMessage = z.infer<typeof ServerLobbySnapshotMessageSchema>;

/**
 * IdSchema does more than ask for text: it refuses "me" and accepts "client01".
 */
export const ServerLobbyIdentityMessageSchema = z.object({
  type: z.literal("lobby_identity"),
  myClientID: IdSchema,
});
export type ServerLobbyIdentityMessage = z.infer<typeof ServerLobbyIdentityMessageSchema>;

/** Some of the turns that a returning client has missed. */
export const ServerRejoinChunkMessageSchema = z.object({
  type: z.literal("rejoin_chunk"),
  seq: CountSchema,
  last: z.boolean(),
  checksum: ShortTextSchema,
  turns: z.array(TurnSchema),
  nextTurn: CountSchema,
});
/**
 * Each chunk is checked by itself. The schema can't tell whether `seq` follows the previous chunk
 * or whether `checksum` fits the turns; that is left to the receiver.
 */
export type ServerRejoinChunkMessage = z.infer<typeof ServerRejoinChunkMessageSchema>;

/**
 * The reason must not be empty, whereas the message is free text without a limit and may be
 * missing.
 */
export const ServerUpdateRequiredMessageSchema = z.object({
  type: z.literal("update_required"),
  reason: ShortTextSchema,
  message: z.string().optional(),
});
export type ServerUpdateRequiredMessage = z.infer<typeof ServerUpdateRequiredMessageSchema>;

/** Turns without intents, including both ends. `src/server/` never sends this. */
export const ServerNoopTurnRangeMessageSchema = z.object({
  type: z.literal("noop_turn_range"),
  startTurn: CountSchema,
  endTurn: CountSchema,
});
/**
 * As both ends count, 5 to 7 stands for three turns and 5 to 5 for one.
 */
export type ServerNoopTurnRangeMessage = z.infer<typeof ServerNoopTurnRangeMessageSchema>;

export const ServerPingMessageSchema = z.object({ type: z.literal("ping") });
export type ServerPingMessage = z.infer<typeof ServerPingMessageSchema>;

/**
 * Uses the same turn schema as the rejoin chunk and the start message, so live and replayed turns
 * have one format.
 */
export const ServerTurnMessageSchema = z.object({ type: z.literal("turn"), turn: TurnSchema });
export type ServerTurnMessage = z.infer<typeof ServerTurnMessageSchema>;

/** Sent before the start message, so that the client can load the map. */
export const ServerPrestartMessageSchema = z.object({
  type: z.literal("prestart"),
  gameMap: z.enum(GameMapType),
  gameMapSize: z.enum(GameMapSize),
});
export type ServerPrestartMessage = z.infer<typeof ServerPrestartMessageSchema>;

/**
 * `lobbyCreatedAt` may be negative or a fraction, unlike the counts elsewhere. Leaving out
 * `myClientID` is valid, but an ID that is present must pass IdSchema.
 */
export const ServerStartMessageSchema = z.object({
  type: z.literal("start"),
  /** All turns before this message. */
  turns: z.array(TurnSchema),
  gameStartInfo: GameStartInfoSchema,
  lobbyCreatedAt: z.number(),
  /** Absent for spectators. */
  myClientID: IdSchema.optional(),
  checkpoint: SimulationCheckpointSchema.optional(),
});
export type ServerStartMessage = z.infer<typeof ServerStartMessageSchema>;

/**
 * The client's ID is required here, while the start message can omit it.
 */
export const ServerLobbyInfoMessageSchema = z.object({
  type: z.literal("lobby_info"),
  lobby: LobbyInfoSchema,
  myClientID: IdSchema,
});
export type ServerLobbyInfoMessage = z.infer<typeof ServerLobbyInfoMessageSchema>;

/** Tells a client that its state differs from that of the majority. */
export const ServerDesyncMessageSchema = z.object({
  type: z.literal("desync"),
  turn: z.number(),
  correctHash: z.number(),
  clientsWithCorrectHash: z.number(),
  totalActiveClients: z.number(),
  yourHash: z.number(),
  recoverable: z.boolean().optional(),
});
export type ServerDesyncMessage = z.infer<typeof ServerDesyncMessageSchema>;

export const ServerErrorMessageSchema = z.object({
  type: z.literal("error"),
  /** A reason code, a text or a translation key. */
  error: z.string(),
  message: z.string().optional(),
});
export type ServerErrorMessage = z.infer<typeof ServerErrorMessageSchema>;

/**
 * The four states are a closed list, so a new one must be added here before clients can parse it.
 * `matchStatus` takes any text.
 */
export const ServerWinnerAckMessageSchema = z.object({
  type: z.literal("winner_ack"),
  reportId: z.string(),
  state: z.enum(["pending", "received", "confirmed", "rejected"]),
  matchStatus: z.string().optional(),
});
export type ServerWinnerAckMessage = z.infer<typeof ServerWinnerAckMessageSchema>;

/**
 * The match has moved to a site where the client must rejoin from `nextTurn` on. `src/server/`
 * never sends this.
 */
export const ServerSiteFailoverMessageSchema = z.object({
  type: z.literal("site_failover"),
  gameID: z.string(),
  epoch: z.number(),
  siteId: z.string(),
  nextTurn: CountSchema,
});
export type ServerSiteFailoverMessage = z.infer<typeof ServerSiteFailoverMessageSchema>;

/**
 * Zod looks at `type` first and then runs just the schema that has this literal, so errors concern
 * that one kind. A new message must be listed here, or it is refused like the unknown "farewell".
 * Two entries can't share a literal.
 */
export const ServerMessageSchema = z.discriminatedUnion("type", [
  ServerHeartbeatMessageSchema,
  ServerLobbySnapshotMessageSchema,
  ServerLobbyIdentityMessageSchema,
  ServerRejoinChunkMessageSchema,
  ServerUpdateRequiredMessageSchema,
  ServerNoopTurnRangeMessageSchema,
  ServerPingMessageSchema,
  ServerTurnMessageSchema,
  ServerPrestartMessageSchema,
  ServerStartMessageSchema,
  ServerLobbyInfoMessageSchema,
  ServerDesyncMessageSchema,
  ServerErrorMessageSchema,
  ServerWinnerAckMessageSchema,
  ServerSiteFailoverMessageSchema,
]);
/**
 * Comparing `type` narrows this union to a single message.
 */
export type ServerMessage = z.infer<typeof ServerMessageSchema>;
