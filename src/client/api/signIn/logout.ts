import { withAuthLock } from "../session/authLock";
import { authState } from "../session/authState";
import { endServiceSession } from "../session/endServiceSession";
import { forgetPersistentId, hasPlayerChanged } from "../session/persistentId";
import { dropSession } from "../session/refresh";

/**
 * Always signs out on this page, and returns whether the service has confirmed the logout. The lock
 * makes it wait for a running refresh, which would otherwise create a new session afterwards.
 */
export function logout(revoke = false): Promise<boolean> {
  return withAuthLock(async () => {
    if (hasPlayerChanged()) {
      // The service would end the session of the player who has signed in in another tab.
      await dropSession();
      return true;
    }
    const isConfirmed = await endServiceSession(revoke ? "/auth/revoke" : "/auth/logout");
    await dropSession();
    authState.lastRefreshStatus = null;
    authState.isLogoutPending = !isConfirmed;
    forgetPersistentId();
    return isConfirmed;
  });
}
