import { isVerifiedClaims } from "../../../protocol/services/jwtClaims";
import { currentGuestUsername } from "../../account/name/guestName";
import { toMatchName } from "../../account/name/playerName";
import { getUserMeCached } from "../../api/services/userMe";
import { isLoggedIn } from "../../api/session/session";

/** The name that other players see: that of the account, or else the one saved in this browser. */
export async function resolveJoinPlayerName(): Promise<string> {
  const session = await isLoggedIn();
  if (session && isVerifiedClaims(session.claims)) {
    const userMe = await getUserMeCached();
    const name = userMe && toMatchName(userMe.player.displayName ?? "");
    if (name) return name;
  }
  return currentGuestUsername();
}
