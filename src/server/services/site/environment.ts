/*
 * Tells a page about its server: the environment, built for the origin the request came to, and
 * the active deployment slot.
 */
import type { Services } from "../../http/openServices";
import { originOf } from "../../http/sender";
import { activeSlot } from "../../site/Environment";
import type { Backend } from "../Backend";

export function addEnvironment(services: Services, { environment, settings }: Backend): void {
  services.get("/api/env", ({ raw }) => environment.envReply(originOf(raw, settings)));
  services.get("/api/active-deployment-slot", () => ({ activeDeploymentSlot: activeSlot }));
}
