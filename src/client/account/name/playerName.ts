import { usernameCharacters } from "../../../protocol/fieldSchemas";
import { clanTagOf, rawClanTagOf } from "../../../protocol/names/clanTag";
import {
  MAX_DISPLAY_NAME_LENGTH,
  MIN_DISPLAY_NAME_LENGTH,
  validateDisplayName,
} from "../../../protocol/names/validateDisplayName";
import { localNumber } from "../../foundation/text/numberTexts";
import { translate } from "../../foundation/text/translate";
import {
  MAX_USERNAME_LENGTH,
  MIN_USERNAME_LENGTH,
  validateUsername,
} from "../../foundation/text/validateUsername";

/** Where this browser keeps the name for matches. */
export const usernameKey = "username";

/** A name as it is edited: the tag of a clan, and what stands behind it. */
export interface PlayerName {
  /** Without its brackets, in capitals; empty for none. */
  clanTag: string;
  baseName: string;
}

export function splitName(name: string): PlayerName {
  const tag = rawClanTagOf(name);
  if (tag === null) return { clanTag: "", baseName: name };
  return { clanTag: clanTagOf(name) ?? "", baseName: name.replace(`[${tag}]`, "").trim() };
}

/** A single letter is a tag that is still being typed. */
export function joinName({ clanTag, baseName }: PlayerName): string {
  return clanTag.length >= 2 ? `[${clanTag}] ${baseName}` : baseName;
}

/** What is wrong with a name for a match, in the player's language. Empty for nothing. */
export function findMatchNameError(name: PlayerName): string {
  if (name.baseName.trim().length < MIN_USERNAME_LENGTH) return tooShort();
  if (name.clanTag.length === 1) return translate("username.tag_too_short");
  const check = validateUsername(joinName(name).trim());
  return check.isValid ? "" : check.error;
}

/** The same for the name of an account, which may be longer and of any characters. */
export function findDisplayNameError(name: PlayerName): string {
  if (name.baseName.trim() === "") return tooShort();
  if (name.clanTag.length === 1) return translate("username.tag_too_short");
  const check = validateDisplayName(joinName(name));
  if (check.isValid) return "";
  switch (check.error) {
    case "too_short":
      return translate("account_modal.display_name_too_short", {
        min: localNumber(MIN_DISPLAY_NAME_LENGTH),
      });
    case "too_long":
      return translate("account_modal.display_name_too_long", {
        max: localNumber(MAX_DISPLAY_NAME_LENGTH),
      });
    case "profane":
      return translate("account_modal.display_name_profane");
    default:
      return translate("account_modal.display_name_invalid");
  }
}

const tooShort = () => translate("username.too_short", { min: localNumber(MIN_USERNAME_LENGTH) });

/**
 * What a match can show of the name of an account or of a portal's user. A name that fits
 * stays as it is. Null when too little of it is left.
 */
export function toMatchName(name: string): string | null {
  const allowed = keepCharacters(name, (character) => usernameCharacters.test(character));
  // Beside its tag a name may be too short, or have no room.
  const candidates = [allowed, keepCharacters(allowed, (character) => !/[[\]]/.test(character))];
  return candidates.find((candidate) => findMatchNameError(splitName(candidate)) === "") ?? null;
}

/** As many as there is room for. A character of two halves stays whole. */
function keepCharacters(text: string, isKept: (character: string) => boolean): string {
  let kept = "";
  for (const character of text.trim()) {
    if (!isKept(character)) continue;
    if (kept.length + character.length > MAX_USERNAME_LENGTH) break;
    kept += character;
  }
  return kept.trim();
}
