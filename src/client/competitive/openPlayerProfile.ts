import { dispatchDocumentEvent } from "../foundation/page/pageEvents";
import { hasParityCapability } from "../foundation/page/runtimeConfig";
import "./competitiveEvents";

/** Shows a player's public profile. Does nothing on a site without profiles. */
export function openPlayerProfile(publicId: string): void {
  if (!publicId || !hasParityCapability("achievements")) return;
  dispatchDocumentEvent("open-player-profile", { publicId });
}
