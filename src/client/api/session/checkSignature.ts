import { createRemoteJWKSet, customFetch, errors, jwtVerify } from "jose";
import { getApiBase, getJwtAudience } from "../config/apiBase";
import { nativeHttpFetch } from "../http/nativeHttpFetch";

/**
 * "unchecked" means that the keys couldn't be loaded, or that the browser can't use them: pages
 * without https have no `crypto.subtle`, and many browsers don't support Ed25519.
 */
export type SignatureCheck = "valid" | "refused" | "unchecked";

const refusalErrors: readonly (new (...args: never[]) => Error)[] = [
  errors.JOSEAlgNotAllowed,
  errors.JWSInvalid,
  errors.JWSSignatureVerificationFailed,
  errors.JWTClaimValidationFailed,
  errors.JWTExpired,
  errors.JWTInvalid,
];

/** Checks whether the services have signed the token for this site. */
export async function checkSignature(token: string): Promise<SignatureCheck> {
  try {
    const issuer = getApiBase();
    const options = { issuer, audience: getJwtAudience(), algorithms: ["EdDSA"] };
    await jwtVerify(token, keySetOf(issuer), options);
    return "valid";
  } catch (error) {
    if (error instanceof errors.JWKSNoMatchingKey && !isKeySetEmpty()) return "refused";
    return refusalErrors.some((type) => error instanceof type) ? "refused" : "unchecked";
  }
}

let keySet: { issuer: string; keys: ReturnType<typeof createRemoteJWKSet> } | null = null;

/** The key set loads and caches the issuer's public keys, so it is created only once. */
function keySetOf(issuer: string) {
  if (keySet?.issuer !== issuer) {
    const url = new URL(`${issuer}/.well-known/jwks.json`);
    const fetchKeys = (url: string, request: RequestInit) => nativeHttpFetch(url, request);
    keySet = { issuer, keys: createRemoteJWKSet(url, { [customFetch]: fetchKeys }) };
  }
  return keySet.keys;
}

/** A service that is still starting may have no keys yet. */
function isKeySetEmpty(): boolean {
  return !keySet?.keys.jwks()?.keys.length;
}
