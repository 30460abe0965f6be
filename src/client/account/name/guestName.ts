import { validateDisplayName } from "../../../protocol/names/validateDisplayName";
import type { UserMeResponse } from "../../../protocol/services/account";
import { hasLinkedAccount } from "../../api/services/userMe";
import { localStore } from "../../foundation/storage";
import { generateAnonUsername } from "./generateAnonUsername";
import { toMatchName, usernameKey } from "./playerName";
import type { UsernameInput } from "./UsernameInput";

const findInput = (id: string) => document.getElementById(id) as UsernameInput | null;

/** Holds the name for matches, on the home screen. */
export const findGuestUsernameInput = () => findInput("guest-username-input");

/** Edits the account's name, while the account page shows it. */
export const findAccountUsernameInput = () => findInput("account-username-input");

export function findUsernameInput(): UsernameInput | null {
  return findAccountUsernameInput() ?? findGuestUsernameInput();
}

/** What stands in a field may be half a name, or one that was refused: only a saved one counts. */
export function currentGuestUsername(): string {
  return toMatchName(localStore.get(usernameKey) ?? "") ?? generateAnonUsername();
}

/** The name that a player gave to an account which outlasts this browser. */
export function linkedAccountDisplayName(userMe: UserMeResponse | false): string | null {
  if (!userMe || !hasLinkedAccount(userMe)) return null;
  const name = userMe.player.displayName?.trim() ?? "";
  return validateDisplayName(name).isValid ? name : null;
}

/** Answers with the name, if there is one. */
export function applyDisplayNameFromUserMe(userMe: UserMeResponse | false): string | null {
  const name = linkedAccountDisplayName(userMe);
  if (name === null) return null;
  // The editor gets it whole: what it shows is what the next save writes.
  findAccountUsernameInput()?.applyStoredUsername(name);
  useInMatches(name);
  return name;
}

export function storeValidUsername(name: string): void {
  if (validateDisplayName(name).isValid) useInMatches(name);
}

/** A name of which a match can show nothing leaves the last one in place. */
function useInMatches(displayName: string): void {
  const name = toMatchName(displayName);
  if (name === null) return;
  localStore.set(usernameKey, name);
  findGuestUsernameInput()?.applyStoredUsername(name);
}
