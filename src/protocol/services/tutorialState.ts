import { z } from "zod";
import { CountSchema } from "../fieldSchemas";

/** Changes with the tutorial, so that players who know an older one are asked again. */
export const TUTORIAL_KEY = "core_v1";

export const TutorialStatusSchema = z.enum(["none", "started", "completed", "skipped"]);
export type TutorialStatus = z.infer<typeof TutorialStatusSchema>;

/** The tutorial progress that the page reports. */
export const TutorialProgressSchema = z.object({
  status: TutorialStatusSchema,
  currentStep: CountSchema,
});
export type TutorialProgress = z.infer<typeof TutorialProgressSchema>;

/** The tutorial progress of a player on the server. */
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

/** Whether the tutorial is over, so that the player is not asked again. */
export function isAcknowledgedStatus(status: TutorialStatus): boolean {
  return status === "completed" || status === "skipped";
}
