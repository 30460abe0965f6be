/*
 * Grows a group of islands from four turned ellipses and noise. The coast function takes the
 * highest value of the ellipses, so overlapping ones merge into one land, while uplift shapes the
 * ground independently of them. The nations are placed on the finished world.
 */
import { Coastline } from "../craft/Coastline";
import type { Drawing } from "../craft/Drawing";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { growWorld } from "../craft/natural";
import { ellipse } from "../craft/shapes";

const nationPlans: readonly NationPlan[] = [
  ["Svalheim", "is", [560, 560]],
  ["Melfjord", "no", [700, 760]],
  ["Isgard", "frost_giant", [830, 420]],
  ["Korrvik", "fo", [420, 780]],
  ["Hvalsund", "gl", [1180, 380]],
  ["Bjornoy", "polar_bears", [1330, 560]],
  ["Nordkapp", "Sami flag", [640, 260]],
  ["Skarnes", "dk", [1240, 930]],
  ["Ravnstad", "Sweden Norway Union", [1080, 1000]],
  ["Tindur", "se", [300, 420]],
  ["Frostmark", "fi", [480, 1040]],
  ["Ulvane", "North karelia", [1420, 860]],
  ["Drageid", "ax", [900, 1120]],
  ["Vinterhavn", "sj", [1010, 700]],
];

/** Northern islands with long fjords. */
export function drawSvalmel(): Drawing {
  const shore = new Coastline("svalmel", 70, 60, 170);
  const ranges = new Noise("svalmel ranges");
  const islands = [
    [560, 560, 430, 330, 20],
    [1250, 430, 300, 210, -35],
    [1190, 960, 350, 200, 15],
    [500, 1060, 250, 130, -10],
  ] as const;
  const world = growWorld({
    width: 1700,
    height: 1300,
    seed: "svalmel",
    coast: (x, y) => {
      const [wx, wy] = shore.warped(x, y);
      const land = islands.map(([cx, cy, rx, ry, turn]) => ellipse(wx, wy, cx, cy, rx, ry, turn));
      // The 30 moves the coasts outward: a point with an ellipse value of -20 and no detail gets
      // 10 and becomes land. Without it, the islands would be smaller and the water between them
      // wider.
      return Math.max(...land) + shore.detail(x, y) + 30;
    },
    uplift: (x, y) => 0.25 + 0.9 * ranges.ridges(x / 260, y / 260, 3),
    sunkenShare: 0.2,
    levels: { plains: 0.5, highland: 0.3 },
    minIslandSize: 400,
  });
  return { world, nations: placeNations(world, nationPlans) };
}
