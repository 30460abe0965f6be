import { createRemoteJWKSet, customFetch, errors, jwtVerify } from "jose";
import { getApiBase, getJwtAudience } from "../config/apiBase";
import { nativeHttpFetch } from "../http/nativeHttpFetch";

/**
 * "unchecked" speaks neither for nor against a token: the keys could not be had, or
 * this browser cannot work with them. Pages without https have no cryptography, and
 * many browsers have one without Ed25519.
 */
export type SignatureCheck = "valid" | "refused" | "unchecked";

const refusals: readonly (new (...args: never[]) => Error)[] = [
  errors.JOSEAlgNotAllowed,
  errors.JWSInvalid,
  errors.JWSSignatureVerificationFailed,
  errors.JWTClaimValidationFailed,
  errors.JWTExpired,
  errors.JWTInvalid,
];

/** Whether the services have signed this token, for this client. */
export async function checkSignature(token: string): Promise<SignatureCheck> {
  try {
    const issuer = getApiBase();
    const options = { issuer, audience: getJwtAudience(), algorithms: ["EdDSA"] };
    await jwtVerify(token, keySetOf(issuer), options);
    return "valid";
  } catch (error) {
    if (error instanceof errors.JWKSNoMatchingKey && !knowsNoKeys()) return "refused";
    return refusals.some((refusal) => error instanceof refusal) ? "refused" : "unchecked";
  }
}

let keySet: { issuer: string; keys: ReturnType<typeof createRemoteJWKSet> } | null = null;

/** The keys of an issuer, which are fetched now and then. */
function keySetOf(issuer: string) {
  if (keySet?.issuer !== issuer) {
    const url = new URL(`${issuer}/.well-known/jwks.json`);
    const fetchKeys = (url: string, request: RequestInit) => nativeHttpFetch(url, request);
    keySet = { issuer, keys: createRemoteJWKSet(url, { [customFetch]: fetchKeys }) };
  }
  return keySet.keys;
}

/** A service that is only half up may have none to show. */
function knowsNoKeys(): boolean {
  return !keySet?.keys.jwks()?.keys.length;
}
