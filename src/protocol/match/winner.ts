import { z } from "zod";
import { IdSchema, SafeTextSchema } from "../fieldSchemas";
import { MAX_PLAYERS } from "./gameConfig";

/** Who won: a client, or the name of a nation or a team, followed by the clients that share in it. */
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
