/*
 * Sends a new name to the service and turns the reply into a result that the page can show. The
 * reply can be one of two refusal words, a profile or nothing, and a profile counts as success
 * just when it carries the requested name.
 */
import type { UserMeResponse } from "../../../protocol/services/account";
import { updateUserDisplayName } from "../../api/services/userMe";
import type { TextKey } from "../../foundation/text/textKeys";

export type DisplayNameSave =
  { ok: true; userMe: UserMeResponse } | { ok: false; errorKey: TextKey };

/** Changes the account's name. Fails if the reply still contains the old name. */
export async function saveDisplayName(name: string): Promise<DisplayNameSave> {
  const reply = await updateUserDisplayName(name);
  if (reply === "display_name_taken" || reply === "display_name_profane") {
    // The two refusal words are also the endings of their text keys.
    return { ok: false, errorKey: `account_modal.${reply}` };
  }
  if (reply && comparable(reply.player.displayName) === comparable(name)) {
    return { ok: true, userMe: reply };
  }
  if (reply) {
    console.warn("Display name save returned a stale profile", {
      requested: name,
      returned: reply.player.displayName,
    });
  }
  return { ok: false, errorKey: "account_modal.display_name_save_failed" };
}

/**
 * Ignores outer spaces and case, so " Ana " equals "ana". A missing name counts as empty.
 */
const comparable = (name = "") => name.trim().toLowerCase();
