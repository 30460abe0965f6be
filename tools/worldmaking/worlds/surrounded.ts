/*
 * Builds a world from two functions that growWorld receives: coast, where positive values are
 * land, and uplift, which raises the mountains. A Coastline bends and roughens the outlines.
 * placeNations takes the finished world, so it has to run last.
 */
import { Coastline } from "../craft/Coastline";
import type { Drawing } from "../craft/Drawing";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { growWorld } from "../craft/natural";
import { disc, ellipse } from "../craft/shapes";

const nationPlans: readonly NationPlan[] = [
  ["The Heart", "va", [750, 700]],
  ["Last Stand", "Sparta", [650, 600]],
  ["Bulwark", "mt", [860, 800]],
  ["North Watch", "no", [750, 110]],
  ["South Watch", "za", [750, 1290]],
  ["West Watch", "pt", [110, 700]],
  ["East Watch", "jp", [1390, 700]],
  ["Harrow", "gb-eng", [250, 230]],
  ["Palisade", "us", [1250, 230]],
  ["Siegeworks", "fr", [250, 1170]],
  ["Ringfort", "ie", [1250, 1170]],
  ["Noose", "Republic of Pirates", [480, 130]],
  ["Girdle", "in", [1020, 1270]],
  ["Gauntlet", "de", [1380, 460]],
  ["Cordon", "be", [120, 940]],
];

/** An island in a ring of sea, with a mainland all around it. */
export function drawSurrounded(): Drawing {
  const shore = new Coastline("surrounded", 75, 62, 150);
  const ranges = new Noise("surrounded ranges");
  const world = growWorld({
    width: 1500,
    height: 1400,
    seed: "surrounded",
    coast: (x, y) => {
      const [wx, wy] = shore.warped(x, y);
      const island = disc(wx, wy, 750, 700, 260);
      const islets = Math.max(
        disc(wx, wy, 395, 560, 44),
        disc(wx, wy, 1090, 860, 50),
        disc(wx, wy, 830, 1105, 40),
        disc(wx, wy, 760, 290, 36),
      );
      // The sign is turned, so land begins outside the ellipse. Before warping, the sea east of
      // the island reaches from 750 + 260 = 1010 to 750 + 540 = 1290.
      const mainland = -ellipse(wx, wy, 750, 700, 540, 490);
      return Math.max(island, islets, mainland) + 0.8 * shore.detail(x, y);
    },
    uplift: (x, y) => {
      // The factor of the ridges grows from 0.55 in the middle to 0.9 at 700 tiles from it, which
      // gives the mainland higher mountains than the island.
      const outward = Math.hypot(x - 750, y - 700) / 700;
      return 0.05 + (0.55 + 0.35 * outward) * ranges.ridges(x / 230, y / 230, 4) ** 2;
    },
    rivers: 5,
  });
  return { world, nations: placeNations(world, nationPlans) };
}
