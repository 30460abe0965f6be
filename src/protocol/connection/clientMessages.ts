/*
 * Defines the messages that a client sends over its connection, as Zod schemas from which the
 * types are inferred, so that checks and types stay in step. Each message names its kind in a
 * literal `type`, by which `ClientMessageSchema` picks the schema to apply. A new kind of message
 * must also be added to that union, or parsing rejects it.
 */
import { z } from "zod";
import { PlayerCosmeticRefsSchema } from "../cosmetics/cosmetics";
import { CountSchema, IdSchema, TokenSchema, UsernameSchema } from "../fieldSchemas";
import { IntentSchema } from "../match/intents";
import { WinnerSchema } from "../match/winner";
import {
  ClientCapabilitiesSchema,
  ClientInfoFieldsSchema,
  SimulationCheckpointSchema,
} from "./connection";

/**
 * `turnstileToken` may be null but must be present, whereas `cosmetics` and `joinAttemptId` may be
 * left out. The client info is spread in, so its fields stand beside the others and not in a
 * nested object.
 */
export const ClientJoinMessageSchema = z.object({
  type: z.literal("join"),
  gameID: IdSchema,
  username: UsernameSchema,
  cosmetics: PlayerCosmeticRefsSchema.optional(),
  /** Null if no bot check ran. */
  turnstileToken: z.string().nullable(),
  token: TokenSchema,
  capabilities: ClientCapabilitiesSchema,
  joinAttemptId: z.string().optional(),
  ...ClientInfoFieldsSchema.shape,
});
export type ClientJoinMessage = z.infer<typeof ClientJoinMessageSchema>;

/**
 * Unlike a join, this carries no name, cosmetics or bot check, only the token, the game and how
 * far the client has got.
 */
export const ClientRejoinMessageSchema = z.object({
  type: z.literal("rejoin"),
  gameID: IdSchema,
  /** The number of turns that the client has received. */
  lastTurn: CountSchema,
  token: TokenSchema,
  capabilities: ClientCapabilitiesSchema,
  checkpoint: SimulationCheckpointSchema.optional(),
  ...ClientInfoFieldsSchema.shape,
});
export type ClientRejoinMessage = z.infer<typeof ClientRejoinMessageSchema>;

export const ClientIntentMessageSchema = z.object({
  type: z.literal("intent"),
  intent: IntentSchema,
});
export type ClientIntentMessage = z.infer<typeof ClientIntentMessageSchema>;

/**
 * `hash` may be negative or a fraction, while the turn must be a valid count.
 */
export const ClientHashMessageSchema = z.object({
  type: z.literal("hash"),
  turnNumber: CountSchema,
  hash: z.number(),
});
export type ClientHashMessage = z.infer<typeof ClientHashMessageSchema>;

/**
 * The limits apply to the message as a whole: a `reportId` of 101 characters makes it invalid,
 * even if the winner is valid. `allPlayersStats` passes with any content, so its type is unknown
 * until it is checked.
 */
export const ClientWinnerMessageSchema = z.object({
  type: z.literal("winner"),
  winner: WinnerSchema,
  /** Long, and the same from most clients. Only checked if needed, by `readAllPlayersStats`. */
  allPlayersStats: z.unknown(),
  /** Absent if a ranked duel ended because a player left. */
  gameEndTick: CountSchema.optional(),
  reportId: z.string().max(100),
  outcomeDigest: z.string(),
});
export type ClientWinnerMessage = z.infer<typeof ClientWinnerMessageSchema>;

export const ClientPingMessageSchema = z.object({ type: z.literal("ping") });
export type ClientPingMessage = z.infer<typeof ClientPingMessageSchema>;

export const ClientRejoinChunkAckMessageSchema = z.object({
  type: z.literal("rejoin_chunk_ack"),
  seq: CountSchema,
});
export type ClientRejoinChunkAckMessage = z.infer<typeof ClientRejoinChunkAckMessageSchema>;

export const ClientAssumeNationMessageSchema = z.object({
  type: z.literal("assume_nation"),
  nationId: IdSchema,
  idempotencyKey: z.string(),
});
export type ClientAssumeNationMessage = z.infer<typeof ClientAssumeNationMessageSchema>;

/**
 * Only the schema with the matching `type` is tried, so errors concern that one kind of message.
 * The literals must therefore differ from each other, and an unknown `type` fails.
 */
export const ClientMessageSchema = z.discriminatedUnion("type", [
  ClientJoinMessageSchema,
  ClientRejoinMessageSchema,
  ClientIntentMessageSchema,
  ClientHashMessageSchema,
  ClientWinnerMessageSchema,
  ClientPingMessageSchema,
  ClientRejoinChunkAckMessageSchema,
  ClientAssumeNationMessageSchema,
]);
export type ClientMessage = z.infer<typeof ClientMessageSchema>;
