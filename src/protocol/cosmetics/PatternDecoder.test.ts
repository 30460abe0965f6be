/*
 * Checks the bit layout of patterns by building their bytes by hand and painting the decoded tiles
 * as text. The error cases follow the order of the decoder's checks: header length, version, then
 * the number of cells.
 */
import { expect, test } from "vitest";
import { decodePatternData, defaultPattern, PatternDecoder } from "./PatternDecoder";

const encode = (...bytes: number[]) => Buffer.from(bytes).toString("base64url");

/** The pattern's first tiles, one text per row. "#" is the secondary colour. */
function paint(patternData: string, width: number, height: number): string[] {
  const decoder = new PatternDecoder({ patternData });
  return Array.from({ length: height }, (_, y) =>
    Array.from({ length: width }, (_, x) => (decoder.isPrimary(x, y) ? "." : "#")).join(""),
  );
}

test("cells are stored row by row from the lowest bit, and the pattern repeats", () => {
  // 3 by 3 cells. Only bits 6 and 8 are set. Bit 8 is in the second byte.
  const corners = encode(0, 1 << 3, 1 << 2, 0b0100_0000, 0b1);
  // Bits 6 and 8 are columns 0 and 2 of row 2, as 2 * 3 + 0 = 6 and 2 * 3 + 2 = 8. The 6 by 6 area
  // shows the pattern twice in each direction.
  expect(paint(corners, 6, 6)).toEqual([
    "......",
    "......",
    "#.##.#",
    "......",
    "......",
    "#.##.#",
  ]);
  expect(paint(defaultPattern.patternData, 2, 2)).toEqual(["..", ".."]);
});

test("the scale sets how many tiles a cell covers", () => {
  const checkerboard = new PatternDecoder({ patternData: "ABMIpaU" });
  expect([checkerboard.scaledWidth(), checkerboard.scaledHeight()]).toEqual([32, 32]);
  expect(checkerboard.isPrimary(7, 7)).toBe(checkerboard.isPrimary(0, 0));
  // The colour flips between x = 7 and x = 8, and flips back once y crosses the same border, so a
  // cell is 8 tiles wide and high.
  expect(checkerboard.isPrimary(8, 7)).toBe(!checkerboard.isPrimary(0, 0));
  expect(checkerboard.isPrimary(8, 8)).toBe(checkerboard.isPrimary(0, 0));
});

test("the largest pattern fits the header", () => {
  // 129 * 65 is 8385 cells, which need 1049 bytes. With the header that makes 1052 bytes, or 1403
  // characters.
  const largest = encode(0, 0xff, 0xff, ...new Array(1049).fill(0));
  expect(decodePatternData(largest)).toMatchObject({ width: 129, height: 65, scale: 7 });
  expect(() => decodePatternData(largest.slice(0, -1))).toThrow("for the specified dimensions.");
});

test.each([
  ["", "Pattern data is too short to contain required metadata."],
  ["AAAA", "Pattern data is too short for the specified dimensions."],
  [encode(255, 0, 0, 0), "Unrecognized pattern version 255."],
  ["AAAA+/AA", "not base64url"],
])("%j is refused", (text, message) => {
  expect(() => decodePatternData(text)).toThrow(message);
});
