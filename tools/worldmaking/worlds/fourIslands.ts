import { Coastline } from "../craft/Coastline";
import type { Drawing } from "../craft/Drawing";
import { Noise } from "../craft/Noise";
import { type Settler, settle } from "../craft/nations";
import { growWorld } from "../craft/natural";
import { disc, ellipse, joined, path, without } from "../craft/shapes";

const islanders: readonly Settler[] = [
  ["Hornbay", "pt", [250, 330]],
  ["Emberholm", "is", [420, 180]],
  ["Cinderlee", "Hawaii", [560, 420]],
  ["Ashcombe", "nz", [200, 560]],
  ["Fjordmark", "no", [1200, 250]],
  ["Skerrivore", "gb-sct", [1020, 200]],
  ["Norrin", "fo", [1270, 540]],
  ["Tarnwick", "gb-wls", [1050, 430]],
  ["Mereland", "fi", [1030, 970]],
  ["Lakeside", "ca", [1260, 960]],
  ["Orchard", "fr", [1240, 1230]],
  ["Barleyford", "pl", [980, 1220]],
  ["Twinpeak", "ch", [240, 1010]],
  ["Longbarrow", "ie", [480, 1010]],
  ["Saddleback", "np", [420, 1250]],
  ["Palmshore", "fj", [200, 1250]],
];

/** The four have nothing in common but their size: a drowned volcano, fjords, lakes, two peaks. */
export function drawFourIslands(): Drawing {
  const shore = new Coastline("four islands", 36, 38, 130);
  const ranges = new Noise("four islands ranges");
  const volcano = (x: number, y: number) =>
    without(
      disc(x, y, 370, 370, 268),
      Math.max(
        disc(x, y, 395, 400, 92),
        path(
          x,
          y,
          [
            [395, 400],
            [700, 640],
          ],
          26,
          70,
        ),
      ),
    );
  const fjords = (x: number, y: number) =>
    without(
      ellipse(x, y, 1130, 360, 260, 240, 30),
      Math.max(
        path(
          x,
          y,
          [
            [800, 300],
            [1130, 330],
          ],
          34,
          10,
        ),
        path(
          x,
          y,
          [
            [1130, 700],
            [1160, 400],
          ],
          36,
          10,
        ),
        path(
          x,
          y,
          [
            [1450, 340],
            [1230, 320],
          ],
          34,
          10,
        ),
      ),
    );
  const lakeland = (x: number, y: number) => ellipse(x, y, 1120, 1100, 262, 220, -24);
  const peaks = (x: number, y: number) =>
    joined(disc(x, y, 270, 1100, 178), ellipse(x, y, 480, 1150, 160, 190, 25), 40);

  const world = growWorld({
    width: 1500,
    height: 1460,
    seed: "four islands",
    coast: (x, y) => {
      const [bx, by] = shore.bent(x, y);
      return (
        Math.max(volcano(bx, by), fjords(bx, by), lakeland(bx, by), peaks(bx, by)) +
        0.7 * shore.frayed(x, y)
      );
    },
    lakes: (x, y) => {
      const [bx, by] = shore.bent(1.4 * x, 1.4 * y);
      const [lx, ly] = [bx / 1.4, by / 1.4];
      return Math.max(
        ellipse(lx, ly, 1130, 1090, 62, 34, 30),
        ellipse(lx, ly, 1010, 1090, 30, 22, 80),
        ellipse(lx, ly, 1200, 1160, 34, 20, -20),
      );
    },
    uplift: (x, y) => {
      const crater = 1 - Math.min(1, Math.abs(Math.hypot(x - 395, y - 400) - 130) / 90);
      const twins = Math.max(disc(x, y, 270, 1110, 110), disc(x, y, 480, 1150, 110), 0) / 80;
      const north = y < 730 && x > 750 ? 0.7 : 0;
      return 0.05 + 1.3 * crater + twins + (0.35 + north) * ranges.ridges(x / 170, y / 170, 3) ** 2;
    },
  });
  return { world, nations: settle(world, islanders) };
}
