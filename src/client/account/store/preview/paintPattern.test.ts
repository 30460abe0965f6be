/*
 * Checks how preview sizes are rounded to whole repetitions and how very large patterns are scaled
 * down.
 */
import { expect, test } from "vitest";
import { PatternDecoder } from "../../../../protocol/cosmetics/PatternDecoder";
import { previewCanvasSize } from "./paintPattern";

/** A pattern of one colour. */
function decoderOf(width: number, height: number, scale: number): PatternDecoder {
  // Packs the scale into three bits, then width and height, each less 2. For 129 by 65 at scale 7,
  // both packed bytes are 255.
  const header = [0, scale | (((width - 2) & 31) << 3), ((width - 2) >> 5) | ((height - 2) << 2)];
  const bytes = Buffer.alloc(3 + Math.ceil((width * height) / 8));
  bytes.set(header);
  return new PatternDecoder({ patternData: bytes.toString("base64url") });
}

// In the last case, 129 cells at scale 7 take 16512 pixels. Four halvings bring that to 1032,
// below the limit of 2048.
test.each([
  ["whole repetitions", [4, 4, 3], [150, 150], { width: 128, height: 128 }],
  ["at least one repetition", [4, 4, 3], [20, 20], { width: 32, height: 32 }],
  ["one repetition if no size is requested", [4, 6, 1], [], { width: 8, height: 12 }],
  ["a very large pattern at a lower scale", [129, 65, 7], [150, 150], { width: 1032, height: 520 }],
] as const)("previews show %s", (_, [width, height, scale], requested, size) => {
  expect(previewCanvasSize(decoderOf(width, height, scale), ...requested)).toEqual(size);
});
