import { dispatchDocumentEvent } from "../foundation/page/pageEvents";
import { hasParityCapability } from "../foundation/page/runtimeConfig";
import "./competitiveEvents";

/** Shows who stands behind a name, where players have profiles. */
export function openPlayerProfile(publicId: string): void {
  if (!publicId || !hasParityCapability("achievements")) return;
  dispatchDocumentEvent("open-player-profile", { publicId });
}
