/*
 * Describes the water instead of the land: the water function is positive in the lakes and the
 * strait, and coast returns its negative. The mountains follow two lines, one above the lakes and
 * one below them. The nations are placed on the finished world.
 */
import { Coastline } from "../craft/Coastline";
import type { Drawing } from "../craft/Drawing";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { growWorld } from "../craft/natural";
import {
  clamp,
  curve,
  disc,
  ellipse,
  type Point,
  path,
  smoothStep,
  smoothUnion,
} from "../craft/shapes";

const nationPlans: readonly NationPlan[] = [
  ["Upper Lake", "ch", [330, 180]],
  ["Lower Lake", "at", [1270, 1010]],
  ["The Narrows", "li", [800, 480]],
  ["Reedmoor", "nl", [160, 560]],
  ["Birkfeld", "fi", [580, 800]],
  ["Sundal", "no", [900, 180]],
  ["Heronsby", "dk", [400, 980]],
  ["Altmark", "de", [1150, 260]],
  ["Vallorme", "fr", [130, 900]],
  ["Grauhorn", "Habsburg Austria", [860, 990]],
  ["Castellaro", "it", [1460, 430]],
  ["Zelenka", "si", [1480, 800]],
  ["Morava", "cz", [1380, 130]],
  ["Sankt Velten", "lu", [620, 130]],
];

const strait = curve([
  [560, 520],
  [690, 600],
  [800, 580],
  [900, 650],
  [1020, 660],
]);

/** Mountains with two large lakes, which are connected by a narrow strait. */
export function drawTwoLakes(): Drawing {
  const shore = new Coastline("two lakes", 45, 42, 130);
  const ranges = new Noise("two lakes ranges");
  const water = (x: number, y: number) => {
    const [wx, wy] = shore.warped(x, y);
    const lakes = smoothUnion(
      ellipse(wx, wy, 430, 470, 245, 165, 24),
      ellipse(wx, wy, 1140, 690, 270, 175, -20),
      10,
    );
    const isles = Math.max(disc(wx, wy, 400, 440, 44), disc(wx, wy, 1190, 700, 50));
    // The strait is joined without warp or detail, so noise cannot close its half width of 9. The
    // minimum comes last, which lets the isles win over the lakes.
    return Math.min(
      Math.max(lakes + 0.75 * shore.detail(x, y), path(x, y, strait, 9)),
      -isles - 0.3 * shore.detail(x, y),
    );
  };
  const rim: Point[] = [
    [0, 250],
    [420, 40],
    [800, 330],
    [1200, 60],
    [1600, 300],
  ];
  const divide: Point[] = [
    [0, 760],
    [420, 850],
    [760, 850],
    [1000, 1120],
    [1600, 1110],
  ];
  const world = growWorld({
    width: 1600,
    height: 1160,
    seed: "two lakes",
    coast: (x, y) => -water(x, y),
    // The mountains are strongest along the two lines and fade out about 180 tiles away, the half
    // width of 10 plus 170. Positive noise adds low hills of up to 0.3, also far from the lines.
    uplift: (x, y) =>
      0.05 +
      smoothStep(Math.max(path(x, y, rim, 10), path(x, y, divide, 10)), -170, 0) *
        (0.1 + 1.2 * ranges.ridges(x / 200, y / 200, 3)) +
      0.3 * clamp(ranges.layers(x / 150, y / 150, 3), 0, 1),
    rivers: 6,
  });
  return { world, nations: placeNations(world, nationPlans) };
}
