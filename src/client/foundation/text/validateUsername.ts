/*
 * Checks a player name against the shared schema and reduces a failure to one translated text.
 * `validateUsername` gathers the codes of all issues into a set, and `errorText` picks the text by
 * its own fixed order.
 */
import { UsernameSchema } from "../../../protocol/fieldSchemas";
import { localNumber } from "./numberTexts";
import { translate } from "./translate";

export const MIN_USERNAME_LENGTH = UsernameSchema.minLength!;
export const MAX_USERNAME_LENGTH = UsernameSchema.maxLength!;

export type UsernameCheck = { isValid: true } | { isValid: false; error: string };

/** `error` is a text for the player about the first problem of the name. */
export function validateUsername(name: unknown): UsernameCheck {
  const check = UsernameSchema.safeParse(name);
  if (check.success) return { isValid: true };
  const issueCodes = new Set(check.error.issues.map((issue) => issue.code));
  return { isValid: false, error: errorText(issueCodes) };
}

function errorText(issueCodes: ReadonlySet<string | undefined>): string {
  // A name can break several rules at once. The empty name is also too short, but gives
  // "username.invalid_chars", because the format is tested before the length.
  if (issueCodes.has("invalid_type")) return translate("username.not_string");
  if (issueCodes.has("invalid_format")) return translate("username.invalid_chars");
  if (issueCodes.has("too_small"))
    return translate("username.too_short", { min: localNumber(MIN_USERNAME_LENGTH) });
  // Codes without a branch above also end here.
  return translate("username.too_long", { max: localNumber(MAX_USERNAME_LENGTH) });
}
