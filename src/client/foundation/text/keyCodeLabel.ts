import { translate } from "./translate";

/** The name of a key for the player, from its `KeyboardEvent.code`. */
export function keyCodeLabel(code: string): string {
  if (code === " " || code === "Space") return translate("user_setting.space_key");
  const character = /^(?:Digit([0-9])|Key([A-Z]))$/.exec(code);
  if (character) return character[1] ?? character[2];
  return code.charAt(0).toUpperCase() + code.slice(1);
}
