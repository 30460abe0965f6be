/*
 * Builds maps on which the teams have equal terrain. The drawing functions describe the land of
 * the first team, and the symmetry given to growWorld repeats it for the others. The same symmetry
 * object also turns the homes and the spawn areas, so terrain, nations and areas stay in step.
 * Teams, homes and areas are matched by the index of the image, so the teams must be listed in the
 * order of the symmetry's images.
 */
import type { ManifestNation, SpawnArea } from "../../../src/protocol/match/terrain";
import { Coastline } from "../craft/Coastline";
import type { Drawing } from "../craft/Drawing";
import { Noise } from "../craft/Noise";
import { growWorld } from "../craft/natural";
import {
  box,
  disc,
  ellipse,
  type Point,
  path,
  smoothUnion,
  stroke,
  subtract,
} from "../craft/shapes";
import { mirrorSymmetry, rotationalSymmetry, type Symmetry } from "../craft/symmetry";

type Team = readonly [name: string, flag: string];

/** Gives every team the same nations at corresponding places, so that no team has an advantage. */
function placeTeams(
  symmetry: Symmetry,
  teams: readonly Team[],
  homes: readonly (readonly [name: string, place: Point])[],
): ManifestNation[] {
  return teams.flatMap(([team, flag], i) =>
    homes.map(([home, place]): ManifestNation => {
      // Team i takes image i of the first team's home. There must be an image for each team, since
      // a missing one would make this line throw.
      const [x, y] = symmetry.images(...place)[i];
      return { name: `${team} ${home}`, flag, coordinates: [Math.round(x), Math.round(y)] };
    }),
  );
}

/** The spawn areas of all teams. `area` is that of the first team. */
function areas(symmetry: Symmetry, area: SpawnArea): SpawnArea[] {
  // This is the last tile inside the area, not the first one beyond it, so both corners turn like
  // tiles.
  const far = symmetry.images(area.x + area.width - 1, area.y + area.height - 1);
  return symmetry.images(area.x, area.y).map(([ax, ay], i) => {
    const [wx, wy] = far[i];
    // Turning can swap the corners, hence the minimum. For two teams, x from 40 to 599 becomes
    // 1459 to 900, so the area starts at 900 and is 559 + 1 = 560 wide. This works for mirroring
    // and quarter turns, which keep the sides parallel to the axes, but not for the turns of three
    // teams.
    return {
      x: Math.round(Math.min(ax, wx)),
      y: Math.round(Math.min(ay, wy)),
      width: Math.round(Math.abs(ax - wx)) + 1,
      height: Math.round(Math.abs(ay - wy)) + 1,
    };
  });
}

/** Two equal lands on both sides of a narrow sea, connected by an island in the middle. */
export function drawTwoTeams(): Drawing {
  const [width, height] = [1500, 1000];
  // The middle lies between two tiles, so columns 0 and 1499 change places. The 180 matches the
  // direction of the first land, which is in the west.
  const symmetry = rotationalSymmetry([(width - 1) / 2, (height - 1) / 2], 2, 180);
  const shore = new Coastline("tourney two", 34, 36, 130);
  const ranges = new Noise("tourney two ranges");
  const world = growWorld({
    width,
    height,
    seed: "tourney two",
    symmetry,
    coast: (x, y) => {
      const [wx, wy] = shore.warped(x, y);
      const realm = box(wx, wy, 366, 500, 284, 405, 170);
      // Runs from inside the realm into the isle. Without it, sea would separate them, as the box
      // ends at x = 650 and the isle starts at 684.
      const bridge = stroke(wx, wy, [560, 580], [750, 500], 40, 34);
      const isle = disc(wx, wy, 750, 500, 66);
      return smoothUnion(Math.max(realm, isle), bridge, 20) + 0.7 * shore.detail(x, y);
    },
    uplift: (x, y) => {
      // About 1 on the line and 0 at 60 tiles from it. With the 0.6 added below, the hills fade
      // out at 96 tiles.
      const crest =
        path(
          x,
          y,
          [
            [560, 420],
            [520, 640],
            [380, 780],
          ],
          60,
        ) / 60;
      return 0.05 + Math.max(0, crest + 0.6) * 0.6 + ranges.ridges(x / 190, y / 190, 3) ** 2;
    },
    rivers: 6,
  });
  return {
    world,
    nations: placeTeams(
      symmetry,
      [
        ["West", "Carthage"],
        ["East", "SPQR"],
      ],
      [
        ["Crown", [300, 470]],
        ["Harbour", [200, 250]],
        ["March", [250, 720]],
        ["Vale", [440, 260]],
      ],
    ),
    teamGameSpawnAreas: { 2: areas(symmetry, { x: 40, y: 60, width: 560, height: 880 }) },
  };
}

/** Three equal round lands, each with a bridge to the island in the middle. */
export function drawThreeTeams(): Drawing {
  const [width, height] = [1340, 1232];
  // The middle is below half the height, 616, since one land lies above it and two below: the
  // first reaches 455 + 230 = 685 tiles up, the others 227.5 + 230 = 457.5 down.
  const [cx, cy] = [669.5, 732];
  const symmetry = rotationalSymmetry([cx, cy], 3, -90);
  const shore = new Coastline("tourney three", 26, 28, 120);
  const ranges = new Noise("tourney three ranges");
  const world = growWorld({
    width,
    height,
    seed: "tourney three",
    symmetry,
    coast: (x, y) => {
      const [wx, wy] = shore.warped(x, y);
      const realm = disc(wx, wy, cx, cy - 455, 230);
      const heart = subtract(disc(wx, wy, cx, cy, 128), disc(x, y, cx, cy, 44));
      const bridge = path(
        wx,
        wy,
        [
          [cx, cy - 90],
          [cx, cy - 300],
        ],
        34,
      );
      return smoothUnion(Math.max(realm, heart), bridge, 16) + 0.6 * shore.detail(x, y);
    },
    uplift: (x, y) => {
      // A ring of hills around the centre of the land: crown is 1 at 135 tiles from it and 0
      // within 75 or beyond 195.
      const crown = 1 - Math.min(1, Math.abs(Math.hypot(x - cx, y - cy + 455) - 135) / 60);
      return 0.05 + 0.5 * crown + ranges.ridges(x / 170, y / 170, 3) ** 2;
    },
  });
  return {
    world,
    nations: placeTeams(
      symmetry,
      [
        ["Northern", "no"],
        ["Eastern", "jp"],
        ["Western", "pt"],
      ],
      [
        ["Crown", [cx, cy - 460]],
        ["Harbour", [cx - 130, cy - 510]],
        ["March", [cx + 110, cy - 370]],
      ],
    ),
    teamGameSpawnAreas: {
      3: symmetry.images(cx, cy - 455).map(([x, y]) => {
        // All areas contain the same part of a bridge, whatever its direction is.
        const shore = 193 * Math.abs((x - cx) / 455);
        // The side towards the middle cuts the bridge 193 tiles from it. For the right land, x -
        // cx is about 394, so shore is 167 and left is 837. The first land has its x at cx and
        // keeps the full width of 524. Its lower side does the cutting, at 277 + 262 = 539, which
        // is also 193 from the middle.
        const left = x > cx + 1 ? cx + shore : x - 262;
        const right = x < cx - 1 ? cx - shore : x + 262;
        return {
          x: Math.round(left),
          y: Math.round(y) - 262,
          width: Math.round(right - left),
          height: 524,
        };
      }),
    },
  };
}

/** Four equal lands, which are arranged like the sails of a windmill. */
export function drawFourTeams(): Drawing {
  const size = 1400;
  const middle = (size - 1) / 2;
  const symmetry = rotationalSymmetry([middle, middle], 4, -135);
  const shore = new Coastline("tourney four", 30, 32, 120);
  const ranges = new Noise("tourney four ranges");
  const world = growWorld({
    width: size,
    height: size,
    seed: "tourney four",
    symmetry,
    coast: (x, y) => {
      const [wx, wy] = shore.warped(x, y);
      const realm = ellipse(wx, wy, 345, 345, 290, 235, -28);
      const sail = path(
        wx,
        wy,
        [
          [420, 420],
          [560, 560],
          [middle, middle],
        ],
        70,
        40,
      );
      // The hook bends to one side, and quarter turns keep that direction for every team, as
      // mirroring would not.
      const hook = path(
        wx,
        wy,
        [
          [440, 240],
          [610, 190],
          [690, 250],
        ],
        62,
        34,
      );
      return smoothUnion(smoothUnion(realm, sail, 30), hook, 30) + 0.65 * shore.detail(x, y);
    },
    uplift: (x, y) => {
      const crest =
        path(
          x,
          y,
          [
            [200, 470],
            [400, 440],
            [520, 330],
          ],
          55,
        ) / 55;
      return 0.05 + Math.max(0, crest + 0.7) * 0.5 + ranges.ridges(x / 180, y / 180, 3) ** 2;
    },
    rivers: 8,
  });
  return {
    world,
    nations: placeTeams(
      symmetry,
      [
        ["Red", "ch"],
        ["Blue", "fi"],
        ["Gold", "es"],
        ["Green", "ie"],
      ],
      [
        ["Crown", [300, 300]],
        ["Harbour", [190, 330]],
        ["March", [420, 250]],
      ],
    ),
    teamGameSpawnAreas: { 4: areas(symmetry, { x: 30, y: 30, width: 560, height: 560 }) },
  };
}

/** Eight equal lands around a round sea, connected by a strip of land along the outer coast. */
export function drawEightTeams(): Drawing {
  const size = 1480;
  const symmetry = mirrorSymmetry(size);
  const shore = new Coastline("tourney eight", 22, 26, 110);
  const ranges = new Noise("tourney eight ranges");
  const middle = (size - 1) / 2;
  const home: Point = [middle + 505, middle + 209];
  const world = growWorld({
    width: size,
    height: size,
    seed: "tourney eight",
    symmetry,
    coast: (x, y) => {
      const [wx, wy] = shore.warped(x, y);
      const realm = ellipse(wx, wy, home[0], home[1], 192, 148, 22);
      const road = 26 - Math.abs(Math.hypot(wx - middle, wy - middle) - 592);
      const cape = path(wx, wy, [home, [middle + 232, middle + 96]], 90, 30);
      const heart = disc(wx, wy, middle, middle, 122);
      return smoothUnion(Math.max(realm, road, heart), cape, 24) + 0.55 * shore.detail(x, y);
    },
    uplift: (x, y) => {
      const crest = path(
        x,
        y,
        [
          [middle + 370, middle + 152],
          [middle + 482, middle + 148],
        ],
        40,
      );
      return 0.05 + Math.max(0, crest / 40 + 0.8) * 0.5 + ranges.ridges(x / 160, y / 160, 3) ** 2;
    },
  });
  const directions: readonly Team[] = [
    ["Ostland", "ee"],
    ["Sudmark", "au"],
    ["Sudreach", "nz"],
    ["Westland", "ie"],
    ["Westmark", "pt"],
    ["Nordreach", "se"],
    ["Nordmark", "no"],
    ["Ostreach", "lv"],
  ];
  // Seen from the middle, the x of the first area starts at 336.5 and its y runs from 28.5 to
  // 333.5. It stays between the horizontal axis and the diagonal, so its mirror images do not
  // overlap it.
  return {
    world,
    nations: placeTeams(symmetry, directions, [
      ["Crown", [Math.round(home[0]) + 50.5, Math.round(home[1]) + 20.5]],
      ["March", [Math.round(home[0]) - 60.5, Math.round(home[1]) - 30.5]],
    ]),
    teamGameSpawnAreas: {
      8: areas(symmetry, {
        x: 1076,
        y: 768,
        width: 376,
        height: 306,
      }),
    },
  };
}
