/*
 * Checks the replies about duels: a single challenge, the inbox that groups challenges, the
 * player's current commitment and the state of a rematch. The challenge schema is the common part,
 * reused by the inbox lists and extended for syncing. A field added to it as required must
 * therefore be present in every challenge of an inbox, or the whole inbox is rejected.
 */
import { z } from "zod";
import { UuidSchema, withoutNullFields } from "../fieldSchemas";
import { DeploymentSlotSchema } from "../site/serverEnv";

/**
 * A closed list: a status that is not named here fails the parse of the challenge or commitment
 * that holds it.
 */
export const DuelChallengeStatusSchema = z.enum([
  "pending",
  "declined",
  "expired",
  "accepted",
  "negotiating",
  "starting",
  "in_game",
  "completed",
  "forfeited",
  "aborted",
]);
export type DuelChallengeStatus = z.infer<typeof DuelChallengeStatusSchema>;

/**
 * `elo` may be a number, null or missing, so test for both null and undefined before using it.
 */
export const DuelParticipantSchema = z.object({
  publicId: z.string(),
  displayName: z.string(),
  elo: z.number().nullish(),
});
export type DuelParticipant = z.infer<typeof DuelParticipantSchema>;

/**
 * Fields with `nullish` accept null, while `phase`, `deploymentSlot` and `revision` may only be
 * missing. The times are plain strings whose format is not checked.
 */
export const DuelChallengeSchema = z.object({
  id: UuidSchema,
  challengerPersistentId: UuidSchema,
  challengeePersistentId: UuidSchema,
  status: DuelChallengeStatusSchema,
  phase: z.string().optional(),
  stakeCoins: z.number(),
  challengerNotNowCount: z.number(),
  challengeeNotNowCount: z.number(),
  gameId: z.string().nullish(),
  deploymentSlot: DeploymentSlotSchema.optional(),
  revision: z.number().optional(),
  expiresAt: z.string(),
  acceptedAt: z.string().nullish(),
  startingAt: z.string().nullish(),
  terminalReason: z.string().nullish(),
  createdAt: z.string(),
  updatedAt: z.string(),
  challenger: DuelParticipantSchema,
  challengee: DuelParticipantSchema,
  role: z.string().nullish(),
});
export type DuelChallenge = z.infer<typeof DuelChallengeSchema>;

/**
 * Adds `promptReady` as a required field, so a plain challenge without it does not pass as a sync
 * reply.
 */
export const DuelChallengeSyncSchema = DuelChallengeSchema.extend({ promptReady: z.boolean() });
export type DuelChallengeSync = z.infer<typeof DuelChallengeSyncSchema>;

/**
 * Null fields must be removed before the object is checked, because `default([])` replaces only
 * undefined. Without that step, `incoming: null` would fail; with it, the field is missing by then
 * and becomes an empty list, and `active: null` becomes a missing field.
 */
export const DuelInboxSchema = z.preprocess(
  withoutNullFields,
  z.object({
    incoming: z.array(DuelChallengeSchema).default([]),
    outgoing: z.array(DuelChallengeSchema).default([]),
    acceptedWaiting: z.array(DuelChallengeSchema).default([]),
    active: DuelChallengeSchema.optional(),
    activeGame: DuelChallengeSchema.optional(),
    readyNow: DuelChallengeSchema.optional(),
    otherOpenCount: z.number().optional(),
  }),
);
export type DuelInbox = z.infer<typeof DuelInboxSchema>;

/**
 * Only `active` is required. Even when it is true, the schema does not guarantee a `challengeId`
 * or `gameId`, so callers have to test for them.
 */
export const DuelActiveCommitmentSchema = z.object({
  active: z.boolean(),
  blocksMatchmaking: z.boolean().optional(),
  phase: z.string().optional(),
  challengeId: UuidSchema.optional(),
  status: DuelChallengeStatusSchema.optional(),
  opponentDisplayName: z.string().optional(),
  gameId: z.string().optional(),
  deploymentSlot: DeploymentSlotSchema.optional(),
});
export type DuelActiveCommitment = z.infer<typeof DuelActiveCommitmentSchema>;

/**
 * The status does not decide which fields are present: "starting" without a `gameId` is still
 * valid.
 */
export const DuelRematchStatusSchema = z.object({
  status: z.enum(["idle", "waiting", "starting"]),
  challengeId: z.string().optional(),
  gameId: z.string().optional(),
});
export type DuelRematchStatus = z.infer<typeof DuelRematchStatusSchema>;
