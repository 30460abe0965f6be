import { z } from "zod";
import { IdSchema, SafeTextSchema } from "../fieldSchemas";
import { MAX_PLAYERS } from "./gameConfig";

/**
 * A client id, or the name of a nation or team, followed by the client ids of all others who won.
 */
export const WinnerSchema = z
  .array(z.unknown())
  .max(MAX_PLAYERS)
  .pipe(
    z.union([
      z.tuple([z.literal("player"), IdSchema], IdSchema),
      z.tuple([z.literal("nation"), SafeTextSchema], IdSchema),
      z.tuple([z.literal("team"), SafeTextSchema], IdSchema),
    ]),
  );
export type Winner = z.infer<typeof WinnerSchema>;
