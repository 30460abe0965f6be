import { z } from "zod";
import { isVerifiedClaims } from "../../../protocol/services/jwtClaims";
import { getApiBase } from "../config/apiBase";
import { appClientHeaders, jsonBody } from "../http/apiFetch";
import { checkSignature } from "../session/checkSignature";
import { decodeClaims } from "../session/jwt";
import { SignInReplySchema, signInWith } from "../session/refresh";

const nameless = "your account";

const LoginReplySchema = SignInReplySchema.extend({ email: z.string().catch(nameless) });

/** Signs in with a token from a link. Gives back the name to greet with, or none. */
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
  return (await signInDirectly(token)) ? nameless : null;
}

/** The link may carry a session token itself. A stranger could have made it, so it has to prove itself. */
async function signInDirectly(jwt: string): Promise<boolean> {
  const claims = decodeClaims(jwt);
  if (!claims || !isVerifiedClaims(claims) || (await checkSignature(jwt)) !== "valid") return false;
  await signInWith({ jwt });
  return true;
}
