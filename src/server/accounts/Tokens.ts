import {
  createHmac,
  createPrivateKey,
  createPublicKey,
  generateKeyPairSync,
  type KeyObject,
  randomBytes,
  randomUUID,
} from "node:crypto";
import { calculateJwkThumbprint, exportJWK, type JWK, jwtVerify, SignJWT } from "jose";
import { type JwtClaims, JwtClaimsSchema } from "../../protocol/services/jwtClaims";
import type { Database } from "../data/openDatabase";
import { sharedSecret } from "../data/sharedSecret";

/**
 * A guest's token has to last for a match. Accounts can renew theirs, but the clocks of some phones
 * are wrong by an hour or two.
 */
const secondsToLive = { guest: 24 * 3600, verified: 4 * 3600 };

/** Creates and checks the signed tokens that identify players. */
export class Tokens {
  /** Each installation creates its own signing key at the first start. */
  static async open(database: Database, audience: string): Promise<Tokens> {
    const der = await sharedSecret(database, "signing key", makeSigningKey);
    const guestSecret = await sharedSecret(database, "guest ids", () => randomBytes(32));
    const privateKey = createPrivateKey({ key: der, format: "der", type: "pkcs8" });
    const publicKey = createPublicKey(privateKey);
    const { kty, crv, x } = await exportJWK(publicKey);
    const kid = await calculateJwkThumbprint({ kty, crv, x });
    const jwk = { kty, crv, x, kid, alg: "EdDSA", use: "sig" };
    return new Tokens(privateKey, publicKey, jwk, guestSecret, audience);
  }

  private constructor(
    private readonly privateKey: KeyObject,
    private readonly publicKey: KeyObject,
    /** Published, so that other programs can check tokens. */
    readonly publicJwk: JWK,
    private readonly guestSecret: Buffer,
    private readonly audience: string,
  ) {}

  mint(playerId: string, level: JwtClaims["auth_level"], issuer: string): Promise<string> {
    return new SignJWT({ auth_level: level })
      .setProtectedHeader({ alg: "EdDSA", kid: this.publicJwk.kid })
      .setJti(randomUUID())
      .setSubject(Buffer.from(playerId.replaceAll("-", ""), "hex").toString("base64url"))
      .setIssuedAt()
      .setExpirationTime(`${secondsToLive[level]} s`)
      .setIssuer(issuer)
      .setAudience(this.audience)
      .sign(this.privateKey);
  }

  /** Null for an expired token, or one that this server has not made for this issuer. */
  async check(token: string, issuer: string, clockTolerance = 0): Promise<JwtClaims | null> {
    const options = {
      issuer,
      audience: this.audience,
      algorithms: ["EdDSA"],
      clockTolerance,
    };
    try {
      const { payload } = await jwtVerify(token, this.publicKey, options);
      return JwtClaimsSchema.parse(payload);
    } catch {
      return null;
    }
  }

  /** The guest id of an account's owner who is signed out. Always the same for an account. */
  guestIdOf(accountId: string): string {
    const hex = createHmac("sha256", this.guestSecret).update(accountId).digest("hex");
    return hex.slice(0, 32).replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, "$1-$2-$3-$4-$5");
  }
}

function makeSigningKey(): Buffer {
  return generateKeyPairSync("ed25519").privateKey.export({ type: "pkcs8", format: "der" });
}
