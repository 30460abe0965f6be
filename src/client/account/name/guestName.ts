import { validateDisplayName } from "../../../protocol/names/validateDisplayName";
import type { UserMeResponse } from "../../../protocol/services/account";
import { hasLinkedAccount } from "../../api/services/userMe";
import { localStore } from "../../foundation/storage";
import { generateAnonUsername } from "./generateAnonUsername";
import { toMatchName, usernameKey } from "./playerName";
import type { UsernameInput } from "./UsernameInput";

const findInput = (id: string) => document.getElementById(id) as UsernameInput | null;

/** The input for the name in matches, on the home screen. */
export const findGuestUsernameInput = () => findInput("guest-username-input");

/** The input for the account's name. Null unless the account page shows it. */
export const findAccountUsernameInput = () => findInput("account-username-input");

export function findUsernameInput(): UsernameInput | null {
  return findAccountUsernameInput() ?? findGuestUsernameInput();
}

/** Uses the saved name, because the text in the input may be unfinished or invalid. */
export function currentGuestUsername(): string {
  return toMatchName(localStore.get(usernameKey) ?? "") ?? generateAnonUsername();
}

/** The name of a linked account. Null for guests, and without a valid name. */
export function linkedAccountDisplayName(userMe: UserMeResponse | false): string | null {
  if (!userMe || !hasLinkedAccount(userMe)) return null;
  const name = userMe.player.displayName?.trim() ?? "";
  return validateDisplayName(name).isValid ? name : null;
}

/** Shows the account's name in both inputs and returns it. Null if the account has none. */
export function applyDisplayNameFromUserMe(userMe: UserMeResponse | false): string | null {
  const name = linkedAccountDisplayName(userMe);
  if (name === null) return null;
  // Not shortened for matches, because the next save stores the text of this input.
  findAccountUsernameInput()?.applyStoredUsername(name);
  storeMatchName(name);
  return name;
}

export function storeValidUsername(name: string): void {
  if (validateDisplayName(name).isValid) storeMatchName(name);
}

/** Keeps the last name if a match can't show the new one. */
function storeMatchName(displayName: string): void {
  const name = toMatchName(displayName);
  if (name === null) return;
  localStore.set(usernameKey, name);
  findGuestUsernameInput()?.applyStoredUsername(name);
}
