/*
 * Walks through everything that can be reached from the match's renderer, with a list of waiting
 * items instead of recursion, and adds up the bytes. `seen` ends cycles and makes shared buffers
 * count once.
 */
import type { MatchPreview } from "./MatchPreview";

/** The bytes of all canvases and buffers that a match holds on the page, its map among them. */
export function sizeOfPicture({ renderer }: MatchPreview): number {
  const seen = new Set<unknown>();
  const waiting: unknown[] = [renderer];
  let bytes = 0;
  while (waiting.length > 0) {
    const item = waiting.pop();
    if (typeof item !== "object" || item === null || seen.has(item)) continue;
    seen.add(item);
    // Four bytes for each pixel. Images, contexts and typed arrays add nothing themselves, but
    // lead to their buffer or canvas.
    if (item instanceof HTMLCanvasElement) bytes += 4 * item.width * item.height;
    else if (item instanceof ImageData) waiting.push(item.data);
    else if (item instanceof CanvasRenderingContext2D) waiting.push(item.canvas);
    else if (ArrayBuffer.isView(item)) waiting.push(item.buffer);
    else if (item instanceof ArrayBuffer || item instanceof SharedArrayBuffer) {
      bytes += item.byteLength;
    } else if (item instanceof Map) waiting.push(...item.keys(), ...item.values());
    else if (item instanceof Set) waiting.push(...item);
    else if (!(item instanceof Node)) waiting.push(...Object.values(item));
  }
  return bytes;
}
