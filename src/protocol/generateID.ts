/** Without the characters that are easily taken for one another. */
const alphabet = "123456789abcdefghijkmnopqrstuvwxyzABCDEFGHJKLMNPQRSTUVWXYZ";
const length = 8;

/** A fresh id for a game, a client or a request. Never for the simulation: it is not seeded. */
export function generateID(): string {
  // A byte above the last full round of the alphabet would favour its first characters.
  const end = 256 - (256 % alphabet.length);
  let id = "";
  while (id.length < length) {
    for (const byte of crypto.getRandomValues(new Uint8Array(length - id.length))) {
      if (byte < end) id += alphabet[byte % alphabet.length];
    }
  }
  return id;
}
