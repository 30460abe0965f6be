import {
  createPrivateKey,
  createPublicKey,
  generateKeyPairSync,
  type KeyObject,
  randomUUID,
} from "node:crypto";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { calculateJwkThumbprint, exportJWK, type JWK, jwtVerify, SignJWT } from "jose";
import { type JwtClaims, JwtClaimsSchema } from "../../protocol/services/jwtClaims";

/**
 * A match must not lose its guest. An account is known by its refresh token and needs less,
 * but more than the hour or two by which the clocks of some phones are wrong.
 */
const secondsToLive = { guest: 24 * 3600, verified: 4 * 3600 };

/** Makes and checks the tokens by which the game and the services know their players. */
export class Tokens {
  static async open(folder: string, audience: string): Promise<Tokens> {
    const privateKey = openSigningKey(folder);
    const { kty, crv, x } = await exportJWK(createPublicKey(privateKey));
    const kid = await calculateJwkThumbprint({ kty, crv, x });
    return new Tokens(privateKey, { kty, crv, x, kid, alg: "EdDSA", use: "sig" }, audience);
  }

  private constructor(
    private readonly privateKey: KeyObject,
    /** For everybody who wants to check a token. */
    readonly publicKey: JWK,
    private readonly audience: string,
  ) {}

  mint(playerId: string, level: JwtClaims["auth_level"], issuer: string): Promise<string> {
    return new SignJWT({ auth_level: level })
      .setProtectedHeader({ alg: "EdDSA", kid: this.publicKey.kid })
      .setJti(randomUUID())
      .setSubject(Buffer.from(playerId.replaceAll("-", ""), "hex").toString("base64url"))
      .setIssuedAt()
      .setExpirationTime(`${secondsToLive[level]} s`)
      .setIssuer(issuer)
      .setAudience(this.audience)
      .sign(this.privateKey);
  }

  /** Null for a token that is over, or that this server has not made for this issuer. */
  async check(token: string, issuer: string): Promise<JwtClaims | null> {
    const options = { issuer, audience: this.audience, algorithms: ["EdDSA"] };
    try {
      const { payload } = await jwtVerify(token, createPublicKey(this.privateKey), options);
      return JwtClaimsSchema.parse(payload);
    } catch {
      return null;
    }
  }
}

/** Every installation signs with a key of its own, made when it first starts. */
function openSigningKey(folder: string): KeyObject {
  const file = join(folder, "signing-key.pem");
  if (!existsSync(file)) {
    const { privateKey } = generateKeyPairSync("ed25519");
    const pem = privateKey.export({ type: "pkcs8", format: "pem" });
    writeFileSync(file, pem, { mode: 0o600, flag: "wx" });
  }
  return createPrivateKey(readFileSync(file));
}
