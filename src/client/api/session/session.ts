import { isVerifiedClaims, type JwtClaims } from "../../../protocol/services/jwtClaims";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { authState, currentToken } from "./authState";
import { checkSignature } from "./checkSignature";
import { decodeClaims, secondsLeft } from "./jwt";
import { refreshAuth } from "./refresh";

/** A token that is good right now. */
export interface AuthenticatedSession {
  jwt: string;
  claims: JwtClaims;
}

/** An account's token is renewed when it has less than this left. */
const renewalSeconds = 180;

/** The session of this player, whether guest or account, renewed where that is due. */
export function isLoggedIn(refresh = true): Promise<AuthenticatedSession | false> {
  return authenticate(currentToken, refresh);
}

/** The same, but false for a guest. */
export async function getAccountSession(refresh = true): Promise<AuthenticatedSession | false> {
  return accountOnly(await isLoggedIn(refresh));
}

/** Also asks whether a guest has an account. */
export async function getVerifiedAuth(refresh = true): Promise<AuthenticatedSession | false> {
  return accountOnly(await authenticate(() => authState.verifiedToken, refresh));
}

function accountOnly(session: AuthenticatedSession | false): AuthenticatedSession | false {
  return session && isVerifiedClaims(session.claims) && session;
}

async function authenticate(
  heldToken: () => string | null,
  refresh: boolean,
): Promise<AuthenticatedSession | false> {
  const token = heldToken();
  const session = token !== null && (await verifyJwt(token));
  if (!refresh || (session && !isDueForRenewal(session))) return session;
  await refreshAuth();
  const renewed = heldToken();
  // A renewal that failed for the moment leaves a token that may still be good.
  if (renewed === token) return session;
  return renewed !== null && verifyJwt(renewed);
}

function isDueForRenewal({ claims }: AuthenticatedSession): boolean {
  return isVerifiedClaims(claims) && secondsLeft(claims) <= renewalSeconds;
}

/** False for a token that has expired, or that the services have not signed. */
export async function verifyJwt(jwt: string): Promise<AuthenticatedSession | false> {
  const claims = decodeClaims(jwt);
  if (!claims || secondsLeft(claims) <= 0) return false;
  // The phone app holds only tokens that it had from the services itself.
  if (!isAppMode() && (await checkSignature(jwt)) === "refused") {
    console.error("A sign-in token was refused");
    return false;
  }
  return { jwt, claims };
}

/** Empty for a player without a session. */
export async function getAuthHeader(): Promise<string> {
  const session = await isLoggedIn();
  return session ? `Bearer ${session.jwt}` : "";
}

export async function isAuthenticated(): Promise<boolean> {
  return (await isLoggedIn()) !== false;
}

/** Whether there is a token that has not expired, as far as one can tell without a network. */
export function hasValidLocalToken(): boolean {
  const token = currentToken();
  const claims = token && decodeClaims(token);
  return claims ? secondsLeft(claims) > 0 : false;
}

export async function getVerifiedJwt(): Promise<string | false> {
  const session = await getVerifiedAuth();
  return session ? session.jwt : false;
}
