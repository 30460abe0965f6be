/*
 * Validates what clients ask for in a match and the turns that carry these requests. IntentSchema
 * picks one object schema by its type, TurnIntentSchema adds the sender's clientID, and TurnSchema
 * lists such intents under a turn number. Parsing also rewrites: unknown fields are dropped, and
 * known ones come out in schema order, whatever the order of the input. Checksums rely on this, so
 * they need the parsed turn, not the raw one.
 */
import { z } from "zod";
import { AmountSchema, CountSchema, IdSchema, listOf, TileSchema } from "../fieldSchemas";
import { AllPlayers, emojiTable, UnitType } from "../vocabulary";
import { GameConfigSchema } from "./gameConfig";
import { quickChatKeys } from "./quickChat";

/**
 * Matches the whole text of a key, category and dot included, so a phrase becomes valid by being
 * added to the phrase list.
 */
export const QuickChatKeySchema = z.enum(quickChatKeys);

const UnitTypeSchema = z.enum(UnitType);
/**
 * Zod refuses Infinity here, which JSON text such as 1e999 would yield. Whether a unit has the id
 * is not decided by this check.
 */
const UnitIdSchema = z.number();
const SwitchSchema = z.enum(["start", "stop"]);

/**
 * All types of intents. Checksums depend on the order of their fields, so new fields are only added
 * at the end of a type.
 */
const intentSchemas = [
  z.object({
    type: z.literal("attack"),
    /** Null attacks unowned land. */
    targetID: IdSchema.nullable(),
    /** Null lets the simulation choose the number. */
    troops: AmountSchema.nullable(),
  }),
  z.object({ type: z.literal("cancel_attack"), attackID: IdSchema }),
  z.object({ type: z.literal("spawn"), tile: TileSchema }),
  z.object({
    type: z.literal("mark_disconnected"),
    clientID: IdSchema,
    isDisconnected: z.boolean(),
  }),
  z.object({ type: z.literal("boat"), troops: AmountSchema, dst: TileSchema }),
  z.object({ type: z.literal("cancel_boat"), unitID: UnitIdSchema }),
  z.object({ type: z.literal("allianceRequest"), recipient: IdSchema }),
  z.object({ type: z.literal("allianceReject"), requestor: IdSchema }),
  z.object({ type: z.literal("breakAlliance"), recipient: IdSchema }),
  z.object({ type: z.literal("targetPlayer"), target: IdSchema }),
  z.object({
    type: z.literal("emoji"),
    recipient: z.union([IdSchema, z.literal(AllPlayers)]),
    emoji: CountSchema.max(emojiTable.length - 1),
  }),
  z.object({
    type: z.literal("donate_gold"),
    recipient: IdSchema,
    gold: AmountSchema.nullable(),
  }),
  z.object({
    type: z.literal("donate_troops"),
    recipient: IdSchema,
    troops: AmountSchema.nullable(),
  }),
  z.object({
    type: z.literal("build_unit"),
    unit: UnitTypeSchema,
    tile: TileSchema,
    rocketDirectionUp: z.boolean().optional(),
  }),
  z.object({ type: z.literal("upgrade_structure"), unit: UnitTypeSchema, unitId: UnitIdSchema }),
  z.object({ type: z.literal("embargo"), targetID: IdSchema, action: SwitchSchema }),
  z.object({ type: z.literal("embargo_all"), action: SwitchSchema }),
  z.object({ type: z.literal("move_warship"), unitId: UnitIdSchema, tile: TileSchema }),
  z.object({
    type: z.literal("quick_chat"),
    recipient: IdSchema,
    quickChatKey: QuickChatKeySchema,
    /** The player whom the phrase names. */
    target: IdSchema.optional(),
  }),
  z.object({ type: z.literal("allianceExtension"), recipient: IdSchema }),
  z.object({ type: z.literal("delete_unit"), unitId: UnitIdSchema }),
  z.object({ type: z.literal("kick_player"), target: IdSchema }),
  z.object({ type: z.literal("toggle_pause"), paused: z.boolean().default(false) }),
  z.object({ type: z.literal("update_game_config"), config: GameConfigSchema.partial() }),
  z.object({ type: z.literal("assume_nation"), nationId: IdSchema }),
] as const;

/**
 * Reads type first and checks only the schema with that literal, so errors concern the intended
 * type and an unknown type fails at once. Two schemas with the same literal would make Zod throw.
 */
export const IntentSchema = z.discriminatedUnion("type", intentSchemas);
export type Intent = z.infer<typeof IntentSchema>;
export type IntentType = Intent["type"];
/**
 * Picks the member by its literal: IntentOf<"spawn"> is the one with tile.
 */
export type IntentOf<Type extends IntentType> = Extract<Intent, { type: Type }>;

/** An intent in a turn, with the id of the client that sent it. */
export const TurnIntentSchema = IntentSchema.and(z.object({ clientID: IdSchema }));
export type TurnIntent = z.infer<typeof TurnIntentSchema>;

/**
 * The order of these fields is part of the checksum too. A missing hash stays missing and null
 * stays null, so the two give different JSON and different checksums.
 */
export const TurnSchema = z.object({
  turnNumber: CountSchema,
  intents: listOf(TurnIntentSchema),
  /** The hash of the state after this turn. Only recorded games have it. */
  hash: z.number().nullable().optional(),
});
/**
 * The type says nothing about field order: an object literal can satisfy it and still hash
 * differently from a parsed turn.
 */
export type Turn = z.infer<typeof TurnSchema>;
