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

/** The key in localStorage for the player's name in matches. */
export const usernameKey = "username";

/** A name in two parts, for editing. */
export interface PlayerName {
  /** In capitals, without brackets. Empty if the name has no tag. */
  clanTag: string;
  baseName: string;
}

export function splitName(name: string): PlayerName {
  const tag = rawClanTagOf(name);
  if (tag === null) return { clanTag: "", baseName: name };
  return { clanTag: clanTagOf(name) ?? "", baseName: name.replace(`[${tag}]`, "").trim() };
}

/** Omits a tag of a single letter, which the player is still typing. */
export function joinName({ clanTag, baseName }: PlayerName): string {
  return clanTag.length >= 2 ? `[${clanTag}] ${baseName}` : baseName;
}

/** The translated error message for a name in matches. Empty if the name is valid. */
export function findMatchNameError(name: PlayerName): string {
  if (name.baseName.trim().length < MIN_USERNAME_LENGTH) return tooShort();
  if (name.clanTag.length === 1) return translate("username.tag_too_short");
  const check = validateUsername(joinName(name).trim());
  return check.isValid ? "" : check.error;
}

/** The same for an account's name, which may be longer and contain any characters. */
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
 * Removes everything that a match can't show from the name of an account or of a portal's user. A
 * valid name stays the same. Null if too little is left.
 */
export function toMatchName(name: string): string | null {
  const allowed = keepCharacters(name, (character) => usernameCharacters.test(character));
  // Beside a tag, the rest of the name may be too short or too long. Then the brackets are removed.
  const candidates = [allowed, keepCharacters(allowed, (character) => !/[[\]]/.test(character))];
  return candidates.find((candidate) => findMatchNameError(splitName(candidate)) === "") ?? null;
}

/** Keeps at most `MAX_USERNAME_LENGTH` code units, and never half a character. */
function keepCharacters(text: string, isKept: (character: string) => boolean): string {
  let kept = "";
  for (const character of text.trim()) {
    if (!isKept(character)) continue;
    if (kept.length + character.length > MAX_USERNAME_LENGTH) break;
    kept += character;
  }
  return kept.trim();
}
