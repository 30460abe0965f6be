/** Without characters that look like others, such as 0 and O. */
const ALPHABET = "123456789abcdefghijkmnopqrstuvwxyzABCDEFGHJKLMNPQRSTUVWXYZ";
const LENGTH = 8;

/** A random id for a game, client or request. It has no seed, so the simulation can't use it. */
export function generateID(): string {
  // Larger bytes are skipped, because they would make the first characters more likely.
  const end = 256 - (256 % ALPHABET.length);
  let id = "";
  while (id.length < LENGTH) {
    for (const byte of crypto.getRandomValues(new Uint8Array(LENGTH - id.length))) {
      if (byte < end) id += ALPHABET[byte % ALPHABET.length];
    }
  }
  return id;
}
