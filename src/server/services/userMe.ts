import type { UserMeResponse } from "../../protocol/services/account";
import type { Account } from "../accounts/Accounts";
import type { Router } from "../http/Router";
import { json } from "../http/reply";
import type { Backend } from "./Backend";
import { signedInAccount } from "./signedInAccount";

export function addUserMe(router: Router, backend: Backend): void {
  router.on("GET", "/users/@me", async (request) =>
    json(userRecord(await signedInAccount(request, backend))),
  );
}

function userRecord({ publicId, phone, displayName }: Account): UserMeResponse {
  return {
    user: { phone: phone ?? undefined },
    player: { publicId, displayName: displayName ?? undefined },
  };
}
