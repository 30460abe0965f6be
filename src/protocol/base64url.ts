/**
 * Decodes base64url text into bytes, and throws on any other character, including "=" padding.
 */
export function decodeBase64url(text: string): Uint8Array {
  if (!/^[A-Za-z0-9_-]*$/.test(text)) {
    throw new Error("The text is not base64url.");
  }
  // `atob` expects "+" and "/" in place of "-" and "_", and accepts missing padding.
  const binary = atob(text.replace(/-/g, "+").replace(/_/g, "/"));
  return Uint8Array.from(binary, (character) => character.charCodeAt(0));
}
