/*
 * Grows a world in which a winding strait joins an ocean in the west to one in the east. The coast
 * function first builds the water out of strait, oceans and islands and then negates it, because
 * growWorld expects land to be positive. The uplift function raises a mountain range on either
 * side of the strait, and the nations are placed on the finished world.
 */
import { Coastline } from "../craft/Coastline";
import type { Drawing } from "../craft/Drawing";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { growWorld } from "../craft/natural";
import { clamp, curve, disc, type Point, path, smoothStep } from "../craft/shapes";

const nationPlans: readonly NationPlan[] = [
  ["Westgate", "gb", [330, 330]],
  ["Eastgate", "tr", [1520, 700]],
  ["Narrowhold", "gi", [930, 480]],
  ["Tollmark", "dk", [880, 760]],
  ["Pilotage", "nl", [640, 340]],
  ["Lanternhead", "eg", [1190, 380]],
  ["Northmarch", "ru", [800, 150]],
  ["Ropewalk", "pt", [560, 800]],
  ["Gullhaven", "ie", [300, 900]],
  ["Tidewater", "Virginia", [1240, 900]],
  ["Highcairn", "gb-sct", [1260, 130]],
  ["Southmoor", "za", [780, 1030]],
  ["Saltmeadow", "fr", [1510, 320]],
  ["Ebbridge", "be", [480, 130]],
  ["Brasswind", "pa", [1080, 1050]],
  ["Farreach", "nz", [1500, 980]],
];

const channel = curve(
  [
    [100, 640],
    [330, 610],
    [520, 540],
    [690, 610],
    [800, 640],
    [940, 610],
    [1010, 680],
    [1130, 600],
    [1290, 500],
    [1460, 520],
    [1700, 540],
  ],
  6,
);

/** Two oceans, which are connected by one winding strait. */
export function drawPassage(): Drawing {
  const shore = new Coastline("passage", 28, 34, 130);
  const ranges = new Noise("passage ranges");
  const world = growWorld({
    width: 1800,
    height: 1200,
    seed: "passage",
    coast: (x, y) => {
      const [wx, wy] = shore.warped(x, y);
      const detail = shore.detail(x, y);
      // The path's radius is 20 within 160 tiles of x = 900 and widens to 95 at 700 tiles, so the
      // strait is narrowest halfway.
      const narrows = 20 + 75 * smoothStep(Math.abs(x - 900), 160, 700);
      // Both centres lie outside the map, so only the rims of the discs show, up to about x = 170
      // and from x = 1620.
      const oceans = Math.max(disc(wx, wy, -420, 620, 590), disc(wx, wy, 2210, 560, 590));
      const isles = Math.max(
        disc(wx, wy, 440, 575, 46),
        disc(wx, wy, 1385, 508, 50),
        disc(wx, wy, 170, 600, 60),
        disc(wx, wy, 1680, 580, 58),
      );
      // Positive on water. The minimum cuts the islands out of strait and oceans alike.
      const water = Math.min(
        Math.max(path(wx, wy, channel, narrows), oceans - detail),
        -isles - 0.5 * detail,
      );
      // The shore's detail fades to nothing within 60 tiles of x = 900, where it could otherwise
      // block the narrows.
      return detail * smoothStep(Math.abs(x - 900), 60, 500) * 0.6 - water;
    },
    uplift: (x, y) => {
      // 1 on the line of a range, falling to 0 at 150 tiles from its border.
      const crest = (points: readonly Point[]) => smoothStep(path(x, y, points, 10), -150, 0);
      const north = crest([
        [500, 260],
        [900, 330],
        [1330, 210],
      ]);
      const south = crest([
        [560, 930],
        [880, 900],
        [1290, 770],
      ]);
      return (
        0.05 +
        Math.max(north, south) * (0.1 + 1.2 * ranges.ridges(x / 200, y / 200, 3)) +
        0.4 * clamp(ranges.layers(x / 150, y / 150, 3), 0, 1)
      );
    },
    rivers: 4,
  });
  return { world, nations: placeNations(world, nationPlans) };
}
