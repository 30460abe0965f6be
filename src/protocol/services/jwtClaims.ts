/*
 * Reads the claims of a decoded token and turns its subject into a dashed UUID. Parsing checks the
 * shape of the claims; it does not compare `exp` with the clock.
 */
import { z } from "zod";
import { decodeBase64url } from "../base64url";

/** A token's subject is the player's UUID: its sixteen bytes as base64url. */
export function jwtSubjectToUuid(subject: string): string | null {
  let bytes: Uint8Array;
  try {
    bytes = decodeBase64url(subject);
  } catch {
    return null;
  }
  // A UUID has exactly 16 bytes. Other lengths would not fit the pattern below, and `replace`
  // would then return the plain hex text unchanged.
  if (bytes.length !== 16) return null;
  // The padding keeps two digits per byte: 10 becomes "0a", not "a", so the text is 32 digits
  // long.
  const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, "0")).join("");
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, "$1-$2-$3-$4-$5");
}

export const JwtClaimsSchema = z.object({
  jti: z.string(),
  sub: z.string().transform((subject, context) => {
    const uuid = jwtSubjectToUuid(subject);
    if (uuid === null) {
      context.addIssue({ code: "custom", message: "Invalid base64-encoded UUID" });
      // The issue added above makes the parse fail; `z.NEVER` only satisfies the return type.
      return z.NEVER;
    }
    return uuid;
  }),
  iat: z.number(),
  iss: z.string(),
  aud: z.union([z.string(), z.array(z.string()).transform((audiences) => audiences[0] ?? "")]),
  /** In seconds since the epoch. */
  exp: z.number(),
  auth_level: z.enum(["guest", "verified"]).default("verified"),
});
export type JwtClaims = z.infer<typeof JwtClaimsSchema>;

/**
 * A missing `auth_level` counts as verified, matching the default in the schema, so partial claims
 * that were never parsed give the same answer.
 */
export function isVerifiedClaims(claims: Pick<Partial<JwtClaims>, "auth_level">): boolean {
  return (claims.auth_level ?? "verified") === "verified";
}
