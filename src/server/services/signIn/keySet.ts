/*
 * Publishes the public key with which a client can check the server's JWTs.
 */
import type { Services } from "../../http/openServices";
import type { Backend } from "../Backend";

export function addKeySet(services: Services, { tokens }: Backend): void {
  services.get("/.well-known/jwks.json", () => ({ keys: [tokens.publicJwk] }));
}
