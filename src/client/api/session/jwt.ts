import { decodeJwt } from "jose";
import { z } from "zod";
import { type JwtClaims, JwtClaimsSchema } from "../../../protocol/services/jwtClaims";

/** The claims of a token, whose signature is not checked. Null if the token is invalid. */
export function decodeClaims(token: string): JwtClaims | null {
  let payload: unknown;
  try {
    payload = decodeJwt(token);
  } catch {
    return null;
  }
  const claims = JwtClaimsSchema.safeParse(payload);
  if (claims.success) return claims.data;
  console.error("Invalid payload", z.prettifyError(claims.error));
  return null;
}

/** A token in a service's response. Its signature is not checked. */
export const TokenSchema = z.string().refine((token) => decodeClaims(token) !== null);

/** Negative for a token that has expired. */
export function secondsLeft(claims: Pick<JwtClaims, "exp">): number {
  return claims.exp - Date.now() / 1000;
}
