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
 * A match must not lose its guest. An account is known by its refresh token and needs less,
 * but more than the hour or two by which the clocks of some phones are wrong.
 */
const secondsToLive = { guest: 24 * 3600, verified: 4 * 3600 };

/** Makes and checks the tokens by which the game and the services know their players. */
export class Tokens {
  /** Every installation signs with a key of its own, made when it first starts. */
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
    /** For everybody who wants to check a token. */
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

  /** Null for a token that is over, or that this server has not made for this issuer. */
  async check(token: string, issuer: string, secondsOver = 0): Promise<JwtClaims | null> {
    const options = {
      issuer,
      audience: this.audience,
      algorithms: ["EdDSA"],
      clockTolerance: secondsOver,
    };
    try {
      const { payload } = await jwtVerify(token, this.publicKey, options);
      return JwtClaimsSchema.parse(payload);
    } catch {
      return null;
    }
  }

  /** Who plays on as a guest after the account's session has ended is the same guest each time. */
  guestIdOf(accountId: string): string {
    const hex = createHmac("sha256", this.guestSecret).update(accountId).digest("hex");
    return hex.slice(0, 32).replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, "$1-$2-$3-$4-$5");
  }
}

function makeSigningKey(): Buffer {
  return generateKeyPairSync("ed25519").privateKey.export({ type: "pkcs8", format: "der" });
}
