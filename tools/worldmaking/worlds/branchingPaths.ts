/*
 * Grows one branching tree of land to the right of the centre and uses fourfold symmetry for the
 * other three. `grow` runs first, since its branches and tips shape the coast, and half of the
 * tips also become nations. These are turned with the same symmetry, so that each quarter has its
 * nations in corresponding places.
 */
import type { ManifestNation } from "../../../src/protocol/match/terrain";
import { Coastline } from "../craft/Coastline";
import type { Drawing } from "../craft/Drawing";
import { Noise } from "../craft/Noise";
import { growWorld } from "../craft/natural";
import { disc, type Point, smoothUnion, stroke } from "../craft/shapes";
import { rotationalSymmetry } from "../craft/symmetry";

const size = 1500;
/**
 * The centre lies between four tiles, at 749.5. A quarter turn therefore takes tile (x, y) exactly
 * to tile (1499 - y, x).
 */
const middle = (size - 1) / 2;

interface Branch {
  from: Point;
  to: Point;
  width: number;
}

/** Creates the branches of one of the four trees, and the places where they end. */
function grow(): { branches: Branch[]; tips: Point[] } {
  const branches: Branch[] = [];
  const tips: Point[] = [];
  // Adds a branch and then calls itself for two thinner, shorter ones. Three levels of forks give
  // 15 branches and 8 tips, with the tips in order from one side of the tree to the other.
  const fork = (from: Point, heading: number, length: number, width: number, forksLeft: number) => {
    const angle = (heading * Math.PI) / 180;
    const to: Point = [from[0] + length * Math.cos(angle), from[1] + length * Math.sin(angle)];
    branches.push({ from, to, width });
    if (forksLeft === 0) {
      tips.push(to);
      return;
    }
    const spread = forksLeft === 3 ? 29 : forksLeft === 2 ? 27 : 33;
    // The two sides differ so that the tree is not its own mirror image: the first fork turns by
    // -29 and 26.1 degrees.
    fork(to, heading - spread, length * 0.9, width * 0.84, forksLeft - 1);
    fork(to, heading + spread * 0.9, length * 0.86, width * 0.8, forksLeft - 1);
  };
  fork([middle, middle], 0, 198, 46, 3);
  return { branches, tips };
}

const nationNames = [
  ["Fork", "gb"],
  ["Byway", "fr"],
  ["Detour", "it"],
  ["Shortcut", "us"],
] as const;
/**
 * In the order of `symmetry.images`, which turns clockwise from the right.
 */
const quarters = ["East", "South", "West", "North"] as const;

/** Four equal trees of land, which grow from the centre of the map. */
export function drawBranchingPaths(): Drawing {
  const symmetry = rotationalSymmetry([middle, middle], 4, 0);
  const shore = new Coastline("branching paths", 15, 15, 80);
  const ranges = new Noise("branching paths ranges");
  const { branches, tips } = grow();
  const world = growWorld({
    width: size,
    height: size,
    seed: "branching paths",
    symmetry,
    coast: (x, y) => {
      const [wx, wy] = shore.warped(x, y);
      let land = disc(wx, wy, middle, middle, 96);
      // A branch narrows to 0.82 of its width, between the 0.84 and 0.8 with which its two
      // successors start, so the joints show no clear step.
      for (const { from, to, width } of branches) {
        land = smoothUnion(land, stroke(wx, wy, from, to, width, width * 0.82), 26);
      }
      for (const [tx, ty] of tips) {
        land = smoothUnion(land, disc(wx, wy, tx, ty, 50), 20);
      }
      return land + 0.5 * shore.detail(x, y);
    },
    uplift: (x, y) => 0.06 + ranges.ridges(x / 120, y / 120, 3) ** 2,
    levels: { plains: 0.68, highland: 0.24 },
    minIslandSize: 500,
  });
  const nations = quarters.flatMap((quarter, turn) =>
    nationNames.map(([name, flag], i): ManifestNation => {
      // Every second tip, which is the first of the two at each last fork.
      const tip = tips[2 * i];
      const [x, y] = symmetry.images(Math.round(tip[0]) + 0.5, Math.round(tip[1]) + 0.5)[turn];
      return { name: `${quarter} ${name}`, flag, coordinates: [Math.floor(x), Math.floor(y)] };
    }),
  );
  return { world, nations };
}
