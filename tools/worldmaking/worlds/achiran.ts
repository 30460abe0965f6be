/*
 * Draws land around a gulf by adding and removing simple shapes, then lets `growWorld` turn this
 * coast and an uplift into terrain. Both are functions of the tile, and noise with fixed seeds
 * makes them irregular. The nations come last, because they are placed on the finished world.
 */
import { Coastline } from "../craft/Coastline";
import type { Drawing } from "../craft/Drawing";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { growWorld } from "../craft/natural";
import {
  clamp,
  disc,
  ellipse,
  type Point,
  path,
  smoothStep,
  smoothUnion,
  subtract,
} from "../craft/shapes";

const nationPlans: readonly NationPlan[] = [
  ["Achir", "Carthage", [980, 790]],
  ["Ostrane", "Athens", [640, 640]],
  ["Velmora", "venice", [720, 840]],
  ["Tharnis", "Sparta", [870, 540]],
  ["Kelubar", "Lydia", [1130, 520]],
  ["Sarrowen", "1_Gwynedd", [1330, 640]],
  ["Merathi", "Saba kingdom", [1400, 800]],
  ["Dunhollow", "1_Mercia", [480, 960]],
  ["Iskar", "Phrygia", [700, 1090]],
  ["Orvanna", "burgundy", [960, 1130]],
  ["Halvik", "1_Northumbria", [380, 380]],
  ["Brennos", "1_Franks", [250, 620]],
  ["Quessia", "Colchis", [620, 200]],
  ["Yaldrin", "Hyrcania", [900, 170]],
  ["Nomar", "Elam", [1180, 230]],
  ["Zephane", "Assyria", [1440, 480]],
  ["Caldrith", "1_Powys", [300, 860]],
  ["Eremai", "Kush", [520, 480]],
];

const spine: readonly Point[] = [
  [330, 900],
  [370, 560],
  [620, 330],
  [960, 290],
  [1290, 400],
];

/** A crescent of land around a gulf, with an island in its middle. */
export function drawAchiran(): Drawing {
  const shore = new Coastline("achiran", 60, 55);
  const ranges = new Noise("achiran ranges");
  // Starts inside the gulf and ends beyond the right edge of the map, so that the gulf opens to
  // the outer sea.
  const strait: Point[] = [
    [1100, 840],
    [1420, 1000],
    [1720, 1120],
  ];
  const world = growWorld({
    width: 1700,
    height: 1300,
    seed: "achiran",
    // Positive values are land. The island has to follow both subtractions, as it lies within the
    // gulf and would be cut away with it.
    coast: (x, y) => {
      const [wx, wy] = shore.warped(x, y);
      let land = ellipse(wx, wy, 830, 650, 720, 540);
      land = subtract(land, ellipse(wx, wy, 1010, 800, 340, 230, -14));
      land = subtract(land, path(wx, wy, strait, 80, 150));
      land = smoothUnion(land, disc(wx, wy, 1000, 800, 100), 20);
      return land + shore.detail(x, y);
    },
    // The mountains have full strength up to 20 tiles from the spine and end at 190. At 105 tiles,
    // `path` gives -85, which is halfway, so the factor is 0.5.
    uplift: (x, y) =>
      0.06 +
      smoothStep(path(x, y, spine, 20), -170, 0) *
        (0.1 + 1.3 * ranges.ridges(x / 210, y / 210, 3)) +
      0.5 * clamp(ranges.layers(x / 150, y / 150, 3), 0, 1),
    rivers: 6,
  });
  return { world, nations: placeNations(world, nationPlans) };
}
