/*
 * Answers two public GET requests, one with the settings for the request's origin and one with the
 * active deployment slot.
 */
import type { Router } from "../http/Router";
import { json } from "../http/reply";
import { activeSlot } from "../site/Environment";
import type { Backend } from "./Backend";

export function addEnvironment(router: Router, { environment }: Backend): void {
  router.on("GET", "/api/env", ({ origin }) => json(environment.envReply(origin)));
  router.on("GET", "/api/active-deployment-slot", () => json({ activeDeploymentSlot: activeSlot }));
}
