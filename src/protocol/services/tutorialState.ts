import { z } from "zod";
import { CountSchema } from "../fieldSchemas";

/** Changes with the tutorial, so that whoever has been through an older one is asked again. */
export const TUTORIAL_KEY = "core_v1";

export const TutorialStatusSchema = z.enum(["none", "started", "completed", "skipped"]);
export type TutorialStatus = z.infer<typeof TutorialStatusSchema>;

/** What a player's page tells of the way through. */
export const TutorialProgressSchema = z.object({
  status: TutorialStatusSchema,
  currentStep: CountSchema,
});
export type TutorialProgress = z.infer<typeof TutorialProgressSchema>;

/** How far a player has come in a tutorial. */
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

/** The tutorial is done with: who skipped it is not asked again either. */
export function isAcknowledgedStatus(status: TutorialStatus): boolean {
  return status === "completed" || status === "skipped";
}
