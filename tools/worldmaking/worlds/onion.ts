/*
 * Paints an onion in cross-section, with rings of water between its skins, and places nations on
 * it. layerAt turns a position into a share of the way to the surface; drawOnion multiplies it by
 * the number of skins, so that the whole part names the skin and the fraction tells how far
 * through that skin the tile lies. Roots and shoots show only outside the surface.
 */
import { seaTile } from "../../maps/terrainColors";
import type { Drawing } from "../craft/Drawing";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { type Point, path, smoothStep, stroke } from "../craft/shapes";
import { World } from "../craft/World";

const width = 1320;
const height = 1480;
const middle: Point = [660, 860];
const skins = 8;
const largest = 545;

/** The distance from the middle of the onion, which has a tip at its top. 1 is the surface. */
function layerAt(x: number, y: number): number {
  const [dx, dy] = [(x - middle[0]) / 1.06, y - middle[1]];
  const reach = Math.hypot(dx, dy);
  const fromTop = Math.abs(Math.atan2(dx, -dy));
  // Straight up, where fromTop is 0, the factor is 1.41 and the surface lies about 768 tiles above
  // the middle instead of 545. Both terms fade out towards the sides.
  const tip = 1 + 0.36 * Math.exp(-fromTop / 0.16) + 0.05 * Math.exp(-((fromTop / 0.7) ** 2));
  const base = 1 - 0.07 * smoothStep(fromTop, 2.5, Math.PI);
  return reach / (largest * tip * base);
}

const nationPlans: readonly NationPlan[] = [
  ["Heart", "fr", [660, 850]],
  ["Shallot", "brittany", [660, 1000]],
  ["Leek", "gb-wls", [470, 760]],
  ["Chive", "se", [850, 760]],
  ["Garlic", "provence", [390, 1090]],
  ["Scallion", "cn", [930, 1090]],
  ["Vidalia", "Georgia_US", [250, 700]],
  ["Tropea", "it", [1070, 700]],
  ["Cebolla", "es", [200, 980]],
  ["Soup", "paris", [1120, 980]],
  ["Tears", "is", [430, 500]],
  ["Bhaji", "in", [890, 500]],
  ["Zwiebel", "de", [560, 1310]],
  ["Luk", "ru", [760, 1310]],
];

/** An onion with eight layers, which are connected at the root. */
export function drawOnion(): Drawing {
  const fibres = new Noise("onion fibres");
  const roots = Array.from({ length: 9 }, (_, i): Point[] => {
    const side = i - 4;
    return [
      [660 + side * 12, 1330],
      [660 + side * 30, 1395],
      [660 + side * 46, 1440 + (i % 2) * 16],
    ];
  });
  const shoots: Point[][] = [
    [
      [655, 130],
      [630, 60],
      [570, 16],
    ],
    [
      [665, 130],
      [690, 60],
      [745, 22],
    ],
  ];
  const world = World.paint(width, height, (x, y) => {
    const layer = layerAt(x, y) * skins;
    const beard = Math.max(...roots.map((root) => path(x, y, root, 11, 5)));
    const shoot = Math.max(...shoots.map((leaf) => path(x, y, leaf, 20, 8)));
    if (layer > skins) {
      return Math.max(beard, shoot) > 0 ? 12 : seaTile;
    }
    const skin = Math.floor(layer);
    const within = layer - skin;
    // A wedge around the vertical axis, 40 tiles to each side at the middle and one more for every
    // ten rows down. Below the middle it stays land and ties the skins together.
    const plate = 40 + (y - middle[1]) * 0.1 - Math.abs(x - middle[0]);
    const isRoot = y > middle[1] && plate > 0;
    const cut = stroke(x, y, [660, 0], [660, 740], 7);
    // Skin 0 has no gap and no cut, so the heart stays whole. In the others, the inner 17 percent
    // is water, and the cut links these rings of water at the top.
    if (!isRoot && skin > 0 && (within < 0.17 || cut > 0)) {
      return seaTile;
    }
    const angle = Math.atan2(y - middle[1], x - middle[0]);
    // Sampling on a circle avoids a seam where the angle jumps from pi to -pi. The shift by skin
    // gives each one its own fibres.
    const fibre = 1.6 * fibres.at(28 * Math.cos(angle) + 9 * skin, 28 * Math.sin(angle));
    if (skin === skins - 1) {
      return Math.round(13 + 4 * within + fibre);
    }
    // 0 at both edges of a skin and 1 halfway, so the shade goes from 6 down to 1 and back, before
    // the fibres are added.
    const bow = 4 * within * (1 - within);
    return Math.round(Math.max(0, (isRoot ? 7 : 6 - 5 * bow) + (skin === 0 ? 5 : 0) + fibre));
  });
  world.smoothed(1).withoutSpecks(200, 200);
  return { world, nations: placeNations(world, nationPlans) };
}
