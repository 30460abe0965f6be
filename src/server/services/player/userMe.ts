/*
 * Returns the signed-in player's own record and lets them change their display name. A new name
 * passes refuseBadName before the accounts are asked to store it, and a name that is already taken
 * ends in a 409. Both routes answer with userRecord, which gathers career, ratings, flares and
 * wallet for the account.
 */
import { z } from "zod";
import {
  containsBlockedWord,
  validateDisplayName,
} from "../../../protocol/names/validateDisplayName";
import type { UserMeResponse } from "../../../protocol/services/account";
import { type Account, nameKey } from "../../accounts/Accounts";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import type { Backend } from "../Backend";
import { walletInfo } from "../shop/walletInfo";
import { signedInAccount } from "../signedInAccount";

const body = z.object({ displayName: z.string().trim() });

export function addUserMe(services: Services, backend: Backend): void {
  services.get("/users/@me", async ({ raw }) =>
    userRecord(await signedInAccount(raw, backend), backend),
  );

  services.put("/users/@me/display-name", { schema: { body } }, async (request) => {
    const account = await signedInAccount(request.raw, backend);
    const { displayName } = request.body;
    refuseBadName(displayName);
    // A falsy result means that the name belongs to somebody else. The checks above must come
    // first, since rename stores the name.
    if (!(await backend.accounts.rename(account.id, displayName))) {
      throw new HttpError(409, "display_name_taken", "Another player has this name.");
    }
    // The account was loaded before the renaming and still holds the old name, so the new one is
    // laid over it.
    return userRecord({ ...account, displayName }, backend);
  });
}

/**
 * Invisible names, control characters, halves of characters, and marks that reverse the text beside
 * the name.
 */
const isDeceptive = (name: string) =>
  nameKey(name) === "" || /[\p{Cc}\p{Cs}\u202a-\u202e\u2066-\u2069]/u.test(name);

/**
 * Throws for a name that may not be used and returns nothing otherwise. Profanity is tested before
 * the other faults, so that it gets its own error code.
 */
function refuseBadName(displayName: string): void {
  // Checks the length first: some characters stand for 18 letters, so long names take much time.
  const check = validateDisplayName(displayName);
  // The blocked words are searched in the key of the name, and only if the name has passed the
  // first check. If it has not, the error of that check already tells whether profanity was the
  // reason.
  const isProfane = check.isValid
    ? containsBlockedWord(nameKey(displayName))
    : check.error === "profane";
  if (isProfane) throw new HttpError(400, "profane_display_name", "This name is not allowed.");
  // The order matters: isDeceptive also builds the key, and an invalid name must not get that far.
  if (!check.isValid || isDeceptive(displayName)) {
    throw new HttpError(400, "invalid_display_name", "This name is not valid.");
  }
}

async function userRecord(
  { id, publicId, phone, displayName }: Account,
  backend: Backend,
): Promise<UserMeResponse> {
  const { progress, soloMedals } = await backend.careers.of(id);
  // Stays undefined for a player without duels, whereas the public profile shows 0.
  const elo = (await backend.ratings.of("1v1", id))?.rating;
  // The number of games is the sum of this rating's wins and losses, such as 3 + 2 = 5. Without a
  // rating the whole entry is undefined.
  const standing = await backend.ratings.of("public", id);
  const soloWins = soloMedals.map(({ map, difficulty }) => ({ mapName: map, difficulty }));
  // Null values become undefined, because JSON then leaves the fields out.
  return {
    user: { phone: phone ?? undefined },
    player: {
      publicId,
      displayName: displayName ?? undefined,
      flares: await backend.wardrobe.flaresOf(id),
      leaderboard: {
        oneVone: { elo },
        publicLobby: standing && { ...standing, games: standing.wins + standing.losses },
      },
      achievements: [{ type: "singleplayer-map", data: soloWins }],
      wallet: await walletInfo(id, backend),
      progress,
    },
  };
}
