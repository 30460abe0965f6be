/*
 * Serves the wardrobe's catalog without asking who sent the request.
 */
import type { Services } from "../../http/openServices";
import type { Backend } from "../Backend";

export function addCosmetics(services: Services, { wardrobe }: Backend): void {
  services.get("/cosmetics.json", () => wardrobe.catalog);
}
