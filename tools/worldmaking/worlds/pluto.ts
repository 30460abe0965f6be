/*
 * Builds two round islands, Pluto and Charon, from signed distances that are positive on land, and
 * joins them by taking the larger one. The outline comes first, then the fossae are flooded and
 * the shape is cleaned up. The heights are drawn separately into `ground`, which gets its craters
 * before setMagnitudes applies it to the world. Nations and most features on Pluto are given
 * through `on`, while Charon uses plain tile positions.
 */
import { lakeTile } from "../../maps/terrainColors";
import { Coastline } from "../craft/Coastline";
import { addCrater, addCraters } from "../craft/craters";
import type { Drawing } from "../craft/Drawing";
import { Field } from "../craft/Field";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { disc, type Point, path, smoothStep, smoothUnion } from "../craft/shapes";
import { World } from "../craft/World";

const width = 1700;
const height = 1240;
const pluto = { x: 610, y: 620, radius: 585 };
const charon = { x: 1440, y: 930, radius: 235 };

/** A place on the visible side of Pluto, with 0 in the middle and 1 at the edge. */
function on(east: number, north: number): Point {
  // Rows count downwards, so north is subtracted. on(0.2, 0.72) is 117 tiles right of the middle
  // and 421 above it.
  return [pluto.x + east * pluto.radius, pluto.y - north * pluto.radius];
}

const nationPlans: readonly NationPlan[] = [
  ["Burney", "gb-eng", on(-0.12, 0.55)],
  ["Lowell", "us", on(0.2, 0.72)],
  ["Tombaugh", "Illinois", on(0.62, 0.32)],
  ["Cthulhu", "Cthulhu Republic", on(-0.6, -0.32)],
  ["Hillary", "nz", on(-0.3, -0.12)],
  ["Tenzing", "np", on(-0.15, -0.5)],
  ["Al-Idrisi", "ma", on(-0.28, 0.28)],
  ["Wright", "Ohio", on(0.12, -0.8)],
  ["Piccard", "ch", on(0.4, -0.74)],
  ["Venera", "ussr", on(-0.62, 0.3)],
  ["Voyager", "California", on(-0.45, 0.62)],
  ["Hayabusa", "jp", on(0.52, 0.62)],
  ["Zheng He", "cn", on(-0.86, 0.02)],
  ["Virgil", "SPQR", on(-0.42, -0.66)],
  ["Kiladze", "ge", on(0.8, 0.08)],
  ["Oort", "nl", on(0.8, -0.3)],
  ["Mordor", "frost_giant", [1430, 770]],
  ["Vulcan", "West Roman Empire", [1460, 1060]],
  ["Oz", "Kansas", [1310, 960]],
];

const fossae: readonly Point[][] = [
  [on(-0.78, -0.2), on(-0.55, -0.17), on(-0.38, -0.25)],
  [on(-0.62, -0.52), on(-0.45, -0.5), on(-0.27, -0.6)],
  [on(0.62, 0.5), on(0.72, 0.3), on(0.74, 0.16)],
];

/** Pluto and its moon Charon. Pluto's heart-shaped plain is a sea. */
export function drawPluto(): Drawing {
  const shore = new Coastline("pluto", 16, 17, 75);
  const hills = new Noise("pluto hills");
  const pits = new Noise("pluto pits");

  // Two tapering lobes start side by side and shrink to a radius of 12 at a shared tip. The result
  // is positive inside the heart, in tiles.
  const heart = (x: number, y: number) => {
    const lobe = (from: Point, to: Point, radius: number) => path(x, y, [from, to], radius, 12);
    const tip = on(0.2, -0.63);
    return smoothUnion(
      lobe(on(0.0, 0.02), tip, 0.255 * pluto.radius),
      lobe(on(0.44, 0.0), tip, 0.235 * pluto.radius),
      30,
    );
  };
  const planet = (x: number, y: number) => {
    const [wx, wy] = shore.warped(x, y);
    const sea = heart(wx, wy) + 0.8 * shore.detail(x, y);
    const isles = 62 * pits.layers(x / 52, y / 52, 2) - 8;
    // True from about x = 788, halfway between the two bounds. The heart's western part stays open
    // water.
    const eastern = smoothStep(x, on(0.25, 0)[0], on(0.36, 0)[0]) > 0.5;
    return Math.min(
      disc(x, y, pluto.x, pluto.y, pluto.radius),
      eastern ? Math.max(-sea, Math.min(isles, sea - 10)) : -sea,
    );
  };
  const chasm: Point[] = [
    [1190, 850],
    [1330, 880],
    [1450, 860],
    [1560, 905],
    [1690, 900],
  ];
  // The chasm runs from x = 1190 to 1690, past both edges of the moon at 1205 and 1675, and so
  // cuts it from side to side.
  const moon = (x: number, y: number) =>
    Math.min(
      disc(x, y, charon.x, charon.y, charon.radius),
      -path(x, y, chasm, 13) - 0.7 * shore.detail(x, y),
    );

  const world = World.raise(width, height, (x, y) => Math.max(planet(x, y), moon(x, y)))
    .flood((x, y) => {
      const [wx, wy] = shore.warped(x, y);
      return Math.max(...fossae.map((fossa) => path(wx, wy, fossa, 4)));
    }, lakeTile)
    .smoothed()
    .withoutSpecks(180, 250);

  const ground = Field.draw(width, height, (x, y) => {
    const [east, north] = [(x - pluto.x) / pluto.radius, (pluto.y - y) / pluto.radius];
    // A dark band in the southwest, at full strength from -0.55 to -0.28 north and up to -0.15
    // east. Each factor fades one side, so the product has no hard edge.
    const cthulhu =
      smoothStep(north, -0.72, -0.55) *
      (1 - smoothStep(north, -0.28, -0.1)) *
      (1 - smoothStep(east, -0.15, 0.1));
    const icebergs =
      (1 - smoothStep(Math.abs(heart(x, y) + 34), 0, 46)) * (1 - smoothStep(east, -0.02, 0.06));
    // The condition on x keeps this rise on Charon. It is 1.2 within 40 tiles of its centre and 0
    // from 150 tiles.
    const mordor = x > 1200 ? 1.2 * (1 - smoothStep(Math.hypot(x - 1430, y - 740), 40, 150)) : 0;
    return (
      1.3 * hills.layers(x / 150, y / 150, 4) +
      0.9 * cthulhu +
      1.9 * icebergs * hills.ridges(x / 60, y / 60, 2) +
      mordor
    );
  });
  // The small craters come first, so that the large ones below are laid over them.
  addCraters(ground, "pluto craters", 420, 6, 34, 0.8);
  for (const [place, radius] of [
    [on(-0.12, 0.6), 62],
    [on(-0.7, -0.4), 40],
    [on(-0.52, 0.14), 34],
    [on(0.82, 0.2), 34],
    [on(0.1, -0.78), 44],
    [on(0.36, -0.82), 44],
    [[1500, 1020], 26],
  ] as const) {
    addCrater(ground, place[0], place[1], radius, 1.4);
  }
  // Has to follow the craters, which change only `ground` and would otherwise not show in the
  // tiles.
  world.setMagnitudes(ground);
  return { world, nations: placeNations(world, nationPlans) };
}
