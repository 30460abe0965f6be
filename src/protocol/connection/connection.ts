import { z } from "zod";
import { CountSchema } from "../fieldSchemas";

/** Pages try to reconnect to a stopped server for at least this time before they give up. */
export const MIN_RECONNECT_MS = 240_000;

/** A simulation snapshot on the server, named by its digest. `src/server/` keeps none. */
export const SimulationCheckpointSchema = z.object({
  simulationVersion: z.int().min(1),
  nextTurn: CountSchema,
  sha256: z.string().min(1).max(128),
});
export type SimulationCheckpoint = z.infer<typeof SimulationCheckpointSchema>;

/** The protocol extensions that a client supports. */
export const ClientCapabilitiesSchema = z.strictObject({
  noopTurnRange: z.boolean().optional(),
  checkpointTailRejoin: z.boolean().optional(),
  serverHeartbeat: z.boolean().optional(),
  sharedLobbySnapshot: z.boolean().optional(),
  chunkedRejoin: z.boolean().optional(),
});
export type ClientCapabilities = z.infer<typeof ClientCapabilitiesSchema>;

export const CLIENT_CAPABILITIES: Readonly<Required<ClientCapabilities>> = {
  noopTurnRange: true,
  checkpointTailRejoin: true,
  serverHeartbeat: true,
  sharedLobbySnapshot: true,
  chunkedRejoin: true,
};

/** The build and platform of a client. Part of every join and rejoin message. */
export const ClientInfoFieldsSchema = z.object({
  protocolVersion: z.string(),
  clientVersion: z.string().max(80),
  platform: z.string(),
  flavor: z.string(),
  connectionAttemptId: z.string(),
});
export type ClientInfoFields = z.infer<typeof ClientInfoFieldsSchema>;
