import { withAuthLock } from "../session/authLock";
import { authState } from "../session/authState";
import { endServiceSession } from "../session/endServiceSession";
import { forgetPersistentId } from "../session/persistentId";
import { dropSession } from "../session/refresh";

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
