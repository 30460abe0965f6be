/** What a player calls a key, from its physical code. */
export function keyCodeLabel(code: string): string {
  if (code === " ") return "Space";
  const character = /^(?:Digit([0-9])|Key([A-Z]))$/.exec(code);
  if (character) return character[1] ?? character[2];
  return code.charAt(0).toUpperCase() + code.slice(1);
}
