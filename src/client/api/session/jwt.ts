import { decodeJwt } from "jose";
import { z } from "zod";
import { type JwtClaims, JwtClaimsSchema } from "../../../protocol/services/jwtClaims";

/** What a token says, whoever has signed it. */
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

/** What a service gives out as a token must at least be one. */
export const TokenSchema = z.string().refine((token) => decodeClaims(token) !== null);

/** Negative for a token that has expired. */
export function secondsLeft(claims: Pick<JwtClaims, "exp">): number {
  return claims.exp - Date.now() / 1000;
}
