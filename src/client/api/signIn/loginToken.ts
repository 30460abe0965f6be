import { z } from "zod";
import { isVerifiedClaims } from "../../../protocol/services/jwtClaims";
import { getApiBase } from "../config/apiBase";
import { appClientHeaders, jsonBody } from "../http/apiFetch";
import { checkSignature } from "../session/checkSignature";
import { decodeClaims } from "../session/jwt";
import { SignInReplySchema, signInWith } from "../session/refresh";

const defaultName = "your account";

const LoginReplySchema = SignInReplySchema.extend({ email: z.string().catch(defaultName) });

/** Signs in with a token from a link. Returns the name for the greeting, or null on failure. */
export async function exchangeLoginToken(token: string): Promise<string | null> {
  const { headers, body } = jsonBody({ token });
  try {
    const response = await fetch(`${getApiBase()}/auth/token-login`, {
      method: "POST",
      credentials: "include",
      headers: { ...headers, ...appClientHeaders() },
      body,
    });
    const reply = LoginReplySchema.safeParse(response.ok && (await response.json()));
    if (reply.success) {
      await signInWith(reply.data);
      return reply.data.email;
    }
  } catch (error) {
    console.warn("Token login exchange failed, falling back to direct JWT verification", error);
  }
  return (await signInDirectly(token)) ? defaultName : null;
}

/** The link may contain a session token itself. Only a valid signature proves its origin. */
async function signInDirectly(jwt: string): Promise<boolean> {
  const claims = decodeClaims(jwt);
  if (!claims || !isVerifiedClaims(claims) || (await checkSignature(jwt)) !== "valid") return false;
  await signInWith({ jwt });
  return true;
}
