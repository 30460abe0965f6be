/*
 * Gives a signed-in player their invitation code, the rewards of both sides, and a link that
 * carries the code in its "ref" parameter and starts with the origin worked out for this request.
 */
import { inviteeReward, inviterReward } from "../../accounts/Invitations";
import type { Services } from "../../http/openServices";
import { originOf } from "../../http/sender";
import type { Backend } from "../Backend";
import { signedInAccount } from "../signedInAccount";

export function addReferrals(services: Services, backend: Backend): void {
  services.get("/referrals/me", async ({ raw }) => {
    const { id } = await signedInAccount(raw, backend);
    const code = await backend.invitations.codeOf(id);
    const link = `${originOf(raw, backend.settings)}/?ref=${code}`;
    return { code, link, inviterReward, inviteeReward };
  });
}
