/*
 * Grows a map of islands whose coasts follow the borders between the cells of scattered points.
 * The points are picked once. For each position, the coast function then measures how far the
 * border of its cell is and keeps a strip of sea along it. The plans of the nations name no places
 * here.
 */
import { Random } from "../../Random";
import { Coastline } from "../craft/Coastline";
import type { Drawing } from "../craft/Drawing";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { growWorld } from "../craft/natural";
import { clamp, ellipse, type Point } from "../craft/shapes";

const width = 1700;
const height = 1200;

const nationPlans: readonly NationPlan[] = [
  ["Cinnamon Isles", "lk"],
  ["Silk Harbour", "cn"],
  ["Amber Bay", "lt"],
  ["Saffron Coast", "Persia"],
  ["Port Indigo", "in"],
  ["Spicewind", "Dutch East India Company"],
  ["Merchant League", "venice"],
  ["Pepper Sound", "id"],
  ["Ivory Quay", "ci"],
  ["Tea Roads", "gb"],
  ["Cardamom", "Siam"],
  ["Vanilla Reach", "mg"],
  ["Pearl Banks", "bh"],
  ["Coral Exchange", "mv"],
  ["Sandalwood", "tl"],
  ["Golden Scales", "Carthage"],
  ["Free Anchorage", "Republic of Pirates"],
  ["Sugar Cays", "bb"],
  ["Jade Market", "Burma"],
  ["Clove Islands", "Sicily"],
];

/** Many islands, close to each other. */
export function drawTradersDream(): Drawing {
  const shore = new Coastline("traders dream", 34, 26, 100);
  const ranges = new Noise("traders dream ranges");
  const islands = scatter();
  const openWaters: Point[] = [
    [530, 400],
    [1160, 760],
  ];
  const world = growWorld({
    width,
    height,
    seed: "traders dream",
    coast: (x, y) => {
      const [wx, wy] = shore.warped(x, y);
      const edge = Math.min(x, y, width - x, height - y);
      const open = Math.max(...openWaters.map(([rx, ry]) => ellipse(wx, wy, rx, ry, 230, 150)));
      // Taking away 20 on each side leaves channels at least 40 wide before the coast is
      // roughened. At the map's edge 60 more is taken away, and nothing more from 60 tiles
      // inwards, so land is rarer along the edge.
      const channels = channelDistance(islands, wx, wy) - 20 - clamp(60 - edge, 0, 60);
      return Math.min(channels, -open) + shore.detail(x, y);
    },
    uplift: (x, y) => 0.05 + ranges.ridges(x / 170, y / 170, 3) ** 2,
    levels: { plains: 0.7, highland: 0.22 },
    minIslandSize: 300,
  });
  return { world, nations: placeNations(world, nationPlans) };
}

/** The centres of the islands: random places, but evenly spread. */
function scatter(): Point[] {
  const random = new Random("traders dream islands");
  const points: Point[] = [];
  for (let i = 0; i < 56; i++) {
    let best: Point = [0, 0];
    let bestRoom = -1;
    // Of 14 candidates, the one farthest from its nearest neighbour wins, which spreads the
    // islands.
    for (let attempt = 0; attempt < 14; attempt++) {
      const place: Point = [random.between(0, width), random.between(0, height)];
      // Without any points the minimum is 1e9, so the first island takes its first candidate: the
      // later ones are only equal.
      const room = Math.min(1e9, ...points.map(([x, y]) => Math.hypot(x - place[0], y - place[1])));
      if (room > bestRoom) {
        bestRoom = room;
        best = place;
      }
    }
    points.push(best);
  }
  return points;
}

/** The distance to the middle of the channel between the two nearest islands. */
function channelDistance(islands: readonly Point[], x: number, y: number): number {
  let first = Infinity;
  let second = Infinity;
  for (const [ix, iy] of islands) {
    const distance = Math.hypot(ix - x, iy - y);
    if (distance < first) {
      // The former nearest island must become the second before it is overwritten.
      second = first;
      first = distance;
    } else if (distance < second) {
      second = distance;
    }
  }
  // Distances of 100 and 180 give 40. Equal distances give 0, the middle of the channel.
  return (second - first) / 2;
}
