import { withAuthLock } from "../session/authLock";
import { authState } from "../session/authState";
import { endServiceSession } from "../session/endServiceSession";
import { forgetPersistentId, hasPlayerChanged } from "../session/persistentId";
import { dropSession } from "../session/refresh";

/**
 * Signs out here, whatever the service says, and tells whether it has heard of it.
 * A refresh on its way ends first: it would bring a new session after this one is gone.
 */
export function logout(revoke = false): Promise<boolean> {
  return withAuthLock(async () => {
    if (hasPlayerChanged()) {
      // The session that the service would end is no longer this player's.
      await dropSession();
      return true;
    }
    const heard = await endServiceSession(revoke ? "/auth/revoke" : "/auth/logout");
    await dropSession();
    authState.lastRefreshStatus = null;
    authState.unheardLogout = !heard;
    forgetPersistentId();
    return heard;
  });
}
