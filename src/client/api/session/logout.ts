import { jsonBody } from "../http/apiFetch";
import { authServerFetch } from "../http/authServerFetch";
import { readStoredRefreshToken } from "./appCredentials";
import { withAuthLock } from "./authLock";
import { authState } from "./authState";
import { forgetPersistentId } from "./persistentId";
import { dropSession } from "./refresh";

/**
 * Signs out here, whatever the service says, and tells whether it has heard of it.
 * A refresh on its way ends first: it would bring a new session after this one is gone.
 */
export function logout(revoke = false): Promise<boolean> {
  return withAuthLock(async () => {
    const heard = await endServiceSession(revoke ? "/auth/revoke" : "/auth/logout");
    await dropSession();
    authState.lastRefreshStatus = null;
    authState.unheardLogout = !heard;
    forgetPersistentId();
    return heard;
  });
}

async function endServiceSession(path: string): Promise<boolean> {
  try {
    const refreshToken = await readStoredRefreshToken();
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
