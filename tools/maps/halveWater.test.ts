/*
 * Draws small maps as text, halves their water and compares the result with a second drawing. The
 * cases cover the two opposite risks of halving: closing a narrow strait, and opening a thin strip
 * of land.
 */
import { describe, expect, it } from "vitest";
import { halveWater } from "./halveWater";
import { seaTile } from "./terrainColors";
import type { TerrainPicture } from "./terrainPicture";

function picture(rows: string[]): TerrainPicture {
  // Joining without a separator makes the position of a sign its tile number. All rows must be as
  // long as the first, which gives the width.
  const tiles = Uint8Array.from(rows.join(""), (sign) => (sign === "~" ? seaTile : 5));
  return { width: rows[0].length, height: rows.length, tiles };
}

describe("The water of a map at half its size", () => {
  it.each([
    {
      what: "keeps a strait of one tile open",
      full: [
        "~~~~~~~~",
        "~~~~~~~~",
        "...~....",
        "...~....",
        "...~....",
        "...~....",
        "~~~~~~~~",
        "~~~~~~~~",
      ],
      half: ["~~~~", ".~..", ".~..", "~~~~"],
    },
    {
      what: "separates two seas by a single row of land",
      full: [
        "~~~~~~~~",
        "~~~~~~~~",
        "~~~~~~~~",
        "........",
        "~~~~~~~~",
        "~~~~~~~~",
        "~~~~~~~~",
        "~~~~~~~~",
      ],
      half: ["~~~~", "....", "~~~~", "~~~~"],
    },
    {
      what: "separates two seas by land tiles that touch only at their corners",
      full: [
        ".~~~~~~~",
        "~.~~~~~~",
        "~~.~~~~~",
        "~~~.~~~~",
        "~~~~.~~~",
        "~~~~~.~~",
        "~~~~~~.~",
        "~~~~~~~.",
      ],
      half: [".~~~", "~.~~", "~~.~", "~~~."],
    },
  ])("$what", ({ full, half }) => {
    const { water, conflicts } = halveWater(picture(full));
    const signs = Array.from(water, (isWater) => (isWater ? "~" : ".")).join("");
    // Each full map is 8 tiles wide, so groups of four signs are the rows of the half map.
    expect(signs.match(/.{4}/g)).toEqual(half);
    // No conflicts means that the caller needn't fill any channel.
    expect(conflicts).toEqual([]);
  });
});
