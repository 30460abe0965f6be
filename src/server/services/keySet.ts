/*
 * Publishes the public key with which others can verify the tokens' signatures.
 */
import type { Router } from "../http/Router";
import { json } from "../http/reply";
import type { Backend } from "./Backend";

export function addKeySet(router: Router, { tokens }: Backend): void {
  router.on("GET", "/.well-known/jwks.json", () => json({ keys: [tokens.publicKey] }));
}
