/*
 * Asks the service to end the session and turns refusals, network failures and timeouts into
 * false, so that callers need no error handling.
 */
import { jsonBody } from "../http/apiFetch";
import { authServerFetch } from "../http/authServerFetch";
import { readStoredRefreshToken } from "./appCredentials";

/** Returns whether the service has confirmed the end of the session. */
export async function endServiceSession(path: "/auth/logout" | "/auth/revoke"): Promise<boolean> {
  try {
    const refreshToken = await readStoredRefreshToken();
    // Without a stored token, as in browsers, the spread adds nothing and no body is sent.
    const response = await authServerFetch(path, {
      method: "POST",
      ...(refreshToken && jsonBody({ refreshToken })),
      timeoutMs: 15_000,
    });
    if (response.ok) return true;
    console.error("Logout failed", response.status);
  } catch (error) {
    console.error("Logout failed", error);
  }
  return false;
}
