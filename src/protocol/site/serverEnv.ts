import { z } from "zod";
import { withoutNullFields } from "../fieldSchemas";

/** The two copies of the site. One can be updated while the other serves the players. */
export const DeploymentSlotSchema = z.enum(["blue", "green"]);
export type DeploymentSlot = z.infer<typeof DeploymentSlotSchema>;

/** The response of "/api/env". */
export const ServerEnvResponseSchema = z.preprocess(
  withoutNullFields,
  z.object({
    game_env: z.string().optional(),
    num_workers: z.number().optional(),
    auth_issuer: z.string().optional(),
    auth_audience: z.string().optional(),
    self_host_auth: z.boolean().optional(),
    /** Features by name, on or off. */
    parity_capabilities: z
      .preprocess(withoutNullFields, z.record(z.string(), z.boolean()))
      .optional(),
  }),
);
export type ServerEnvResponse = z.infer<typeof ServerEnvResponseSchema>;
