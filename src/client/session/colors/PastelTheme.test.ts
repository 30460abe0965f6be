/*
 * Checks the theme from outside, through its public methods and with real palettes. The tests for
 * players without a team depend on the order in which colours are requested, because each
 * assignment affects the next. For players in a team, the order must have no effect. The terrain
 * tests compare exact codes, and the icon test goes through both palettes for humans.
 */
import { describe, expect, it } from "vitest";
import { stringHash } from "../../../protocol/textHash";
import { PlayerType, TeamName } from "../../../protocol/vocabulary";
import { SeededRandom } from "../../../simulation/basics/SeededRandom";
import { drawnMap } from "../../../simulation/testing/drawnMaps";
import type { Color } from "./Color";
import { createThemes, PastelTheme, PastelThemeDark } from "./PastelTheme";
import { fallbackPalette, humanPalette, nationPalette } from "./playerPalettes";

const playerOf = (id: string, team: string | null = null, type = PlayerType.Human) => ({
  id: () => id,
  team: () => team,
  type: () => type,
});
/**
 * Hex codes let `sort` and `Set` compare colours by value instead of by object.
 */
const codes = (colors: readonly Color[]) => colors.map((color) => color.toHex());

describe("players without a team", () => {
  const colorsOf = (count: number, type = PlayerType.Human) => {
    // Every call needs a new theme, or colours assigned earlier would change the result.
    const theme = new PastelTheme();
    return Array.from({ length: count }, (_, i) =>
      theme.territoryColor(playerOf(`player${i}`, null, type)),
    );
  };

  it("get a random colour first, then the one that differs most from all others", () => {
    const [first, second, third] = colorsOf(3);
    // The seed is the hash of the first player's id, so the random choice can be repeated here.
    // `humanPalette` has 63 colours.
    const randomIndex = new SeededRandom(stringHash("player0")).nextInt(0, 63);
    expect(first).toBe(humanPalette[randomIndex]);

    const mostDifferentFrom = (used: Color[]) => {
      // Rates each colour by its distance to the nearest used one. A used colour has distance 0 to
      // itself, so it can't win while another differs, and `indexOf` takes the first of equal
      // ratings.
      const differences = humanPalette.map((color) =>
        Math.min(...used.map((other) => color.delta(other))),
      );
      return humanPalette[differences.indexOf(Math.max(...differences))];
    };
    expect(second).toBe(mostDifferentFrom([first]));
    expect(third).toBe(mostDifferentFrom([first, second]));
  });

  it("share no colour before all colours of the palette are used", () => {
    expect(codes(colorsOf(63)).sort()).toEqual(codes(humanPalette).sort());
    // These are more players than both palettes have entries, so every distinct code has to turn
    // up. A code that occurs more than once counts once on both sides.
    expect(new Set(codes(colorsOf(63 + 368))).size).toBe(
      new Set(codes([...humanPalette, ...fallbackPalette])).size,
    );
    // All 49 colours of the nations are used. None is better than another, so the first wins.
    expect(colorsOf(50, PlayerType.Nation)[49]).toBe(nationPalette[0]);
  });

  it("have the same colour in both themes", () => {
    const { lightTheme, darkTheme } = createThemes();
    const ann = lightTheme.territoryColor(playerOf("ann"));
    const bob = darkTheme.territoryColor(playerOf("bob"));
    // Ann was assigned in one theme and Bob in the other. With separate allocators, Bob wouldn't
    // have to avoid Ann's colour.
    expect(bob).not.toBe(ann);
    expect(darkTheme.territoryColor(playerOf("ann"))).toBe(ann);
    expect(lightTheme.territoryColor(playerOf("bob"))).toBe(bob);
  });
});

describe("teams", () => {
  const theme = new PastelTheme();

  it("give all their players colours of a similar hue", () => {
    const hueOf = (color: Color) => color.toLch().h;
    const teal = theme.teamColor(TeamName.Teal);
    expect(teal.toRgbString()).toBe("rgb(43, 212, 189)");
    const mates = Array.from({ length: 40 }, (_, i) =>
      theme.territoryColor(playerOf(`mate${i}`, TeamName.Teal)),
    );
    // Team mates may share a colour, so fewer than 40 distinct ones are fine. The variants lie
    // within 12 degrees of the team's hue, and the limit of 16 below leaves room for the shift.
    expect(new Set(codes(mates)).size).toBeGreaterThan(20);
    // Screens can't show some of the bright variants, which changes their hue slightly.
    for (const mate of mates) expect(Math.abs(hueOf(mate) - hueOf(teal))).toBeLessThan(16);
  });

  it("give a player the same colour regardless of the order of all players", () => {
    const other = new PastelTheme();
    // Ann is the second player of her team here, but the first in `theme`. Both get the same
    // object, because the variants are created once for all themes.
    other.territoryColor(playerOf("somebody", TeamName.Humans));
    const ann = playerOf("ann", TeamName.Humans);
    expect(other.territoryColor(ann)).toBe(theme.territoryColor(ann));
    expect(theme.teamColor(TeamName.Humans)).toBe(theme.teamColor(TeamName.Blue));
  });

  it("have one colour for all players if they only have numbers", () => {
    // These names have no entry in `teamPalettes`, so there are no variants to choose from.
    const [ann, bob, eve] = ["Team 1", "Team 1", "Team 2"].map((team, i) =>
      theme.territoryColor(playerOf(`numbered${i}`, team)),
    );
    expect(ann).toBe(bob);
    expect(ann).toBe(theme.teamColor("Team 1"));
    expect(eve).not.toBe(ann);
  });
});

it("colours land by its height and water by its depth", () => {
  const map = drawnMap("~~~.....", "~~~.....", "~~~..+^.");
  const tiles = [map.ref(0, 0), map.ref(2, 0), map.ref(3, 0), map.ref(5, 0)];
  const heights = [map.ref(5, 2), map.ref(6, 2)];
  const deep = map.ref(0, 2);
  // A depth of 12 exceeds the maximum of both themes. In the light one, 70 + 1 - 10 gives 61,
  // which is 3d. In the dark one, 14 + 9 - 9 stays 14, which is 0e.
  map.setMagnitude(deep, 12);

  const paint = (theme: PastelTheme) =>
    codes([...tiles, ...heights, deep].map((tile) => theme.terrainColor(map, tile)));
  // The order is open water, water at the shoreline, shore, plains, highland, mountain and deep
  // water.
  expect(paint(new PastelTheme())).toEqual([
    "#4684b4",
    "#648fff",
    "#cccb9e",
    "#bedc8a",
    "#dccb9e",
    "#f0f0f0",
    "#3d7bab",
  ]);
  expect(paint(new PastelThemeDark())).toEqual([
    "#161326",
    "#323232",
    "#868558",
    "#8caa58",
    "#aa996c",
    "#bebebe",
    "#0e0b1e",
  ]);
});

it("keeps the icons of buildings readable", () => {
  const theme = new PastelTheme();
  for (const territory of [...humanPalette, ...fallbackPalette]) {
    const { light, dark } = theme.structureColors(territory);
    expect(light.delta(dark)).toBeGreaterThan(37);
    expect(light.a).toBeCloseTo(150 / 255);
    expect(dark.toLab().l).toBeLessThan(light.toLab().l);
  }
});
