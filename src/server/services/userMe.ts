/*
 * Shows signed-in players their own record and lets them change their display name. Both routes
 * call signedInAccount first, so guests and disabled accounts are refused before a body is read.
 */
import { z } from "zod";
import { validateDisplayName } from "../../protocol/names/validateDisplayName";
import type { UserMeResponse } from "../../protocol/services/account";
import type { Account } from "../accounts/Accounts";
import { Refusal } from "../http/Refusal";
import type { Router } from "../http/Router";
import { json } from "../http/reply";
import type { Backend } from "./Backend";
import { signedInAccount } from "./signedInAccount";

/**
 * Trims before the checks, so " Red Fox " is judged as "Red Fox".
 */
const DisplayNameRequestSchema = z.object({ displayName: z.string().trim() });

export function addUserMe(router: Router, backend: Backend): void {
  router.on("GET", "/users/@me", async (request) =>
    json(userRecord(await signedInAccount(request, backend))),
  );

  router.on("PUT", "/users/@me/display-name", async (request) => {
    const account = await signedInAccount(request, backend);
    const { displayName } = await request.json(DisplayNameRequestSchema);
    refuseBadName(displayName);
    if (!backend.accounts.rename(account.id, displayName)) {
      throw new Refusal(409, "display_name_taken", "Somebody else has this name.");
    }
    // The account was read before the change, so the new name is laid over it.
    return json(userRecord({ ...account, displayName }));
  });
}

/** Nothing to see, or a sign that would turn round the text beside the name. */
const isDeceptive = (name: string) =>
  /^[\s\p{Cf}]*$/u.test(name) || /[\p{Cc}\u202a-\u202e\u2066-\u2069]/u.test(name);

function refuseBadName(displayName: string): void {
  const check = validateDisplayName(displayName);
  if (!check.isValid && check.error === "profane") {
    throw new Refusal(400, "profane_display_name", "This name is not allowed.");
  }
  if (!check.isValid || isDeceptive(displayName)) {
    throw new Refusal(400, "invalid_display_name", "This cannot be a name.");
  }
}

/**
 * Leaves out the internal id. A null becomes undefined, so JSON omits the field.
 */
function userRecord({ publicId, phone, displayName }: Account): UserMeResponse {
  return {
    user: { phone: phone ?? undefined },
    player: { publicId, displayName: displayName ?? undefined },
  };
}
