/*
 * Checks the messages between a client and the matchmaking service, and a separate status record
 * for an assignment. `type` selects the schema in both directions: a client joins with a token or
 * accepts an assignment, and the server answers with a queue notice, an offer, an assignment or an
 * error. Three of the server messages share a set of optional fields and then override those that
 * they treat differently.
 */
import { z } from "zod";
import { CountSchema } from "../fieldSchemas";
import { DeploymentSlotSchema } from "../site/serverEnv";

/**
 * The schemas here do not compare a message with this number: they accept any positive integer as
 * `protocolVersion`.
 */
export const MATCHMAKING_PROTOCOL_VERSION = 2;

/**
 * A join without `protocolVersion` or `capabilities` is valid, so the reader must handle both
 * being undefined. A version of 0 or 1.5 is rejected.
 */
export const MatchmakingJoinMessageSchema = z.object({
  type: z.literal("join"),
  jwt: z.string(),
  protocolVersion: z.int().positive().optional(),
  capabilities: z.array(z.string()).optional(),
});
export type MatchmakingJoinMessage = z.infer<typeof MatchmakingJoinMessageSchema>;

export const MatchmakingAcceptAssignmentMessageSchema = z.object({
  type: z.literal("accept-assignment"),
  assignmentId: z.string(),
});
export type MatchmakingAcceptAssignmentMessage = z.infer<
  typeof MatchmakingAcceptAssignmentMessageSchema
>;

/**
 * The union looks at `type` first and then checks just the matching schema. A message with an
 * unknown `type` fails.
 */
export const MatchmakingClientMessageSchema = z.discriminatedUnion("type", [
  MatchmakingJoinMessageSchema,
  MatchmakingAcceptAssignmentMessageSchema,
]);
export type MatchmakingClientMessage = z.infer<typeof MatchmakingClientMessageSchema>;

/**
 * Everything is optional here because the messages need different parts. They spread `.shape` to
 * copy the fields, so a field added here appears in the queue, offer and assignment messages.
 */
export const MatchmakingAssignmentFieldsSchema = z.object({
  gameId: z.string().optional(),
  assignmentId: z.string().optional(),
  deploymentSlot: DeploymentSlotSchema.optional(),
  workerId: CountSchema.optional(),
  offerExpiresAt: z.string().optional(),
  protocolVersion: z.int().positive().optional(),
});
export type MatchmakingAssignmentFields = z.infer<typeof MatchmakingAssignmentFieldsSchema>;

/**
 * `gameId` must come after the spread, since the later key wins. Placed before it, the string
 * check would return and `gameId: 7` would fail the message.
 */
export const MatchmakingQueueJoinedMessageSchema = z.object({
  type: z.literal("queue-joined"),
  ...MatchmakingAssignmentFieldsSchema.shape,
  /** Not checked, because clients ignore it before there is a game. */
  gameId: z.unknown().optional(),
});
export type MatchmakingQueueJoinedMessage = z.infer<typeof MatchmakingQueueJoinedMessageSchema>;

/**
 * The two fields after the spread replace their optional versions, so an offer that lacks
 * `offerExpiresAt` is invalid. Its value may be any string.
 */
export const MatchmakingMatchOfferMessageSchema = z.object({
  type: z.literal("match-offer"),
  ...MatchmakingAssignmentFieldsSchema.shape,
  assignmentId: z.string(),
  offerExpiresAt: z.string(),
});
export type MatchmakingMatchOfferMessage = z.infer<typeof MatchmakingMatchOfferMessageSchema>;

/**
 * Requires the `gameId` that is optional in the shared fields; again the order after the spread
 * matters.
 */
export const MatchmakingMatchAssignmentMessageSchema = z.object({
  type: z.literal("match-assignment"),
  ...MatchmakingAssignmentFieldsSchema.shape,
  gameId: z.string(),
});
export type MatchmakingMatchAssignmentMessage = z.infer<
  typeof MatchmakingMatchAssignmentMessageSchema
>;

/**
 * `as const` keeps the literal texts, from which the union type below is built. Without it, that
 * type would be just `string`.
 */
export const matchmakingErrorCodes = [
  "replaced",
  "queue_timeout",
  "duel_committed",
  "offer_expired",
  "opponent_left",
  "assignment_failed",
  "service_unavailable",
  "unauthorized",
  "malformed",
  "guest_forbidden",
  "rate_limited",
  "ranked_not_matched",
  "upgrade_required",
  "player_busy",
] as const;
export type MatchmakingErrorCode = (typeof matchmakingErrorCodes)[number];

export const MatchmakingErrorMessageSchema = z.object({
  type: z.literal("error"),
  /** A `MatchmakingErrorCode`, or another code from a newer service. */
  code: z.string(),
  error: z.string().optional(),
  gameId: z.string().optional(),
  assignmentId: z.string().optional(),
});
export type MatchmakingErrorMessage = z.infer<typeof MatchmakingErrorMessageSchema>;

/**
 * A new server message needs its own `type` literal and an entry here; until then, parsing rejects
 * it.
 */
export const MatchmakingServerMessageSchema = z.discriminatedUnion("type", [
  MatchmakingQueueJoinedMessageSchema,
  MatchmakingMatchOfferMessageSchema,
  MatchmakingMatchAssignmentMessageSchema,
  MatchmakingErrorMessageSchema,
]);
export type MatchmakingServerMessage = z.infer<typeof MatchmakingServerMessageSchema>;

/**
 * Unlike the `code` of an error message, `status` is a closed list, so an unlisted value fails the
 * parse. No status makes `gameId` or `assignmentId` mandatory.
 */
export const MatchmakingAssignmentStatusSchema = z.object({
  status: z.enum([
    "queued",
    "offered",
    "accepted",
    "assigned",
    "creating",
    "created",
    "aborted",
    "expired",
    "cancelled",
    "failed",
  ]),
  gameId: z.string().optional(),
  assignmentId: z.string().optional(),
  deploymentSlot: DeploymentSlotSchema.optional(),
  workerId: CountSchema.optional(),
  reason: z.string().optional(),
  challengeId: z.string().optional(),
});
export type MatchmakingAssignmentStatus = z.infer<typeof MatchmakingAssignmentStatusSchema>;
