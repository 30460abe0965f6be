/** Without the characters that are easily taken for one another. */
const ALPHABET = "123456789abcdefghijkmnopqrstuvwxyzABCDEFGHJKLMNPQRSTUVWXYZ";
const LENGTH = 8;

/** A fresh id for a game, a client or a request. Never for the simulation: it is not seeded. */
export function generateID(): string {
  // A byte above the last full round of the alphabet would favour its first characters.
  const end = 256 - (256 % ALPHABET.length);
  let id = "";
  while (id.length < LENGTH) {
    for (const byte of crypto.getRandomValues(new Uint8Array(LENGTH - id.length))) {
      if (byte < end) id += ALPHABET[byte % ALPHABET.length];
    }
  }
  return id;
}
