import { z } from "zod";
import { CountSchema } from "../fieldSchemas";

export const TutorialStatusSchema = z.enum(["none", "started", "completed", "skipped"]);
export type TutorialStatus = z.infer<typeof TutorialStatusSchema>;

/** How far an account has come in a tutorial. */
export const ServerTutorialStateSchema = z.object({
  tutorialKey: z.string(),
  status: TutorialStatusSchema,
  currentStep: CountSchema,
  acknowledged: z.boolean(),
  startedAt: z.string().optional(),
  updatedAt: z.string().optional(),
  completedAt: z.string().nullish(),
  skippedAt: z.string().nullish(),
});
export type ServerTutorialState = z.infer<typeof ServerTutorialStateSchema>;
