import { z } from "zod";
import { withoutNullFields } from "../fieldSchemas";
import { publicLobbyTiers } from "../lobby/tiers";
import { GameConfigSchema } from "../match/gameConfig";

export const PublicGameTypeSchema = z.enum(publicLobbyTiers);

export const ClientInfoSchema = z.object({ clientID: z.string(), username: z.string() });
export type ClientInfo = z.infer<typeof ClientInfoSchema>;

/** In milliseconds since the epoch. */
const TimeSchema = z.number();

/** A lobby before its match starts. */
export const LobbyInfoSchema = z.preprocess(
  withoutNullFields,
  z.object({
    gameID: z.string(),
    clients: z.array(ClientInfoSchema).optional(),
    lobbyCreatorClientID: z.string().optional(),
    startsAt: TimeSchema.optional(),
    /** The client corrects its clock with this time. */
    serverTime: TimeSchema,
    gameConfig: GameConfigSchema.optional(),
    publicGameType: PublicGameTypeSchema.optional(),
  }),
);
export type LobbyInfo = z.infer<typeof LobbyInfoSchema>;

/** An open lobby in the public feed. */
export const PublicLobbyInfoSchema = z.object({
  gameID: z.string(),
  numClients: z.number(),
  realNumClients: z.number().optional(),
  startsAt: TimeSchema.optional(),
  createdAt: TimeSchema.optional(),
  gameConfig: GameConfigSchema.optional(),
  publicGameType: PublicGameTypeSchema,
});
export type PublicLobbyInfo = z.infer<typeof PublicLobbyInfoSchema>;

/** `games` has every tier, also those without an open lobby. */
export const PublicLobbiesMessageSchema = z.object({
  serverTime: TimeSchema,
  games: z.record(PublicGameTypeSchema, z.array(PublicLobbyInfoSchema)),
});
export type PublicLobbiesMessage = z.infer<typeof PublicLobbiesMessageSchema>;
