import { isVerifiedClaims, type JwtClaims } from "../../../protocol/services/jwtClaims";
import { isAppMode } from "../../foundation/page/runtimeConfig";
import { authState, currentToken } from "./authState";
import { checkSignature } from "./checkSignature";
import { decodeClaims, secondsLeft } from "./jwt";
import { refreshAuth } from "./refresh";

/** A token that is valid now. */
export interface AuthenticatedSession {
  jwt: string;
  claims: JwtClaims;
}

/** An account's token is renewed if it expires in less than this time. */
const renewalSeconds = 180;

/** The session of an account or a guest. By default, an old token is renewed first. */
export function isLoggedIn(refresh = true): Promise<AuthenticatedSession | false> {
  return authenticate(currentToken, refresh);
}

/** Like `isLoggedIn`, but false for a guest. */
export async function getAccountSession(refresh = true): Promise<AuthenticatedSession | false> {
  return accountOnly(await isLoggedIn(refresh));
}

/** Like `getAccountSession`, but a guest who may have an account is signed in to it. */
export async function getVerifiedAuth(refresh = true): Promise<AuthenticatedSession | false> {
  return accountOnly(await authenticate(() => authState.verifiedToken, refresh));
}

function accountOnly(session: AuthenticatedSession | false): AuthenticatedSession | false {
  return session && isVerifiedClaims(session.claims) && session;
}

async function authenticate(
  readToken: () => string | null,
  refresh: boolean,
): Promise<AuthenticatedSession | false> {
  const token = readToken();
  const session = token !== null && (await verifyJwt(token));
  if (!refresh || (session && !isDueForRenewal(session))) return session;
  await refreshAuth();
  const renewed = readToken();
  // The renewal may have failed, but the old token may still be valid.
  if (renewed === token) return session;
  return renewed !== null && verifyJwt(renewed);
}

function isDueForRenewal({ claims }: AuthenticatedSession): boolean {
  return isVerifiedClaims(claims) && secondsLeft(claims) <= renewalSeconds;
}

/** Returns false if the token has expired, or if the services haven't signed it. */
export async function verifyJwt(jwt: string): Promise<AuthenticatedSession | false> {
  const claims = decodeClaims(jwt);
  if (!claims || secondsLeft(claims) <= 0) return false;
  // The phone app receives its tokens directly from the services, and has no others.
  if (!isAppMode() && (await checkSignature(jwt)) === "refused") {
    console.error("A sign-in token was refused");
    return false;
  }
  return { jwt, claims };
}

/** Returns an empty string for a player without a session. */
export async function getAuthHeader(): Promise<string> {
  const session = await isLoggedIn();
  return session ? `Bearer ${session.jwt}` : "";
}

export async function isAuthenticated(): Promise<boolean> {
  return (await isLoggedIn()) !== false;
}

/** Only checks that a token exists and hasn't expired, because this must work without a network. */
export function hasValidLocalToken(): boolean {
  const token = currentToken();
  const claims = token && decodeClaims(token);
  return claims ? secondsLeft(claims) > 0 : false;
}

export async function getVerifiedJwt(): Promise<string | false> {
  const session = await getVerifiedAuth();
  return session ? session.jwt : false;
}
