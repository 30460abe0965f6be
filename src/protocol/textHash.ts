/** The hash for random seeds and for the choice of a worker: a whole number from 0 to 2^31. */
export function stringHash(text: string): number {
  return Math.abs(signedHash(text));
}

/** The same hash as a short text, with its sign. A changed hash means a changed text. */
export function hashString36(text: string): string {
  return signedHash(text).toString(36);
}

function signedHash(text: string): number {
  let hash = 0;
  for (let i = 0; i < text.length; i++) {
    hash = (Math.imul(31, hash) + text.charCodeAt(i)) | 0;
  }
  return hash;
}

/** FNV-1a over the 16-bit units of the text, as an unsigned 32-bit number. */
export function fnv1a(text: string): number {
  let hash = 0x811c9dc5;
  for (let i = 0; i < text.length; i++) {
    hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193);
  }
  return hash >>> 0;
}
