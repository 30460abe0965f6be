import type { ManifestNation, SpawnArea } from "../../../src/protocol/match/terrain";
import { Coastline } from "../craft/Coastline";
import type { Drawing } from "../craft/Drawing";
import { Noise } from "../craft/Noise";
import { growWorld } from "../craft/natural";
import { box, disc, ellipse, joined, type Point, path, stroke, without } from "../craft/shapes";
import { mirrored, type Symmetry, turned } from "../craft/symmetry";

type Team = readonly [name: string, flag: string];

/** Places one realm of every team at the images of each home, so that no team is better off. */
function settleTeams(
  symmetry: Symmetry,
  teams: readonly Team[],
  homes: readonly (readonly [name: string, place: Point])[],
): ManifestNation[] {
  return teams.flatMap(([team, flag], i) =>
    homes.map(([home, place]): ManifestNation => {
      const [x, y] = symmetry.images(...place)[i];
      return { name: `${team} ${home}`, flag, coordinates: [Math.round(x), Math.round(y)] };
    }),
  );
}

/** The images of one team's spawn area, in the order of the teams. */
function areas(symmetry: Symmetry, area: SpawnArea): SpawnArea[] {
  const far = symmetry.images(area.x + area.width - 1, area.y + area.height - 1);
  return symmetry.images(area.x, area.y).map(([ax, ay], i) => {
    const [bx, by] = far[i];
    return {
      x: Math.round(Math.min(ax, bx)),
      y: Math.round(Math.min(ay, by)),
      width: Math.round(Math.abs(ax - bx)) + 1,
      height: Math.round(Math.abs(ay - by)) + 1,
    };
  });
}

/** Two realms face each other over a narrow sea; the only road leads over an isle between them. */
export function drawTwoTeams(): Drawing {
  const [width, height] = [1500, 1000];
  const symmetry = turned([(width - 1) / 2, (height - 1) / 2], 2, 180);
  const shore = new Coastline("tourney two", 34, 36, 130);
  const ranges = new Noise("tourney two ranges");
  const world = growWorld({
    width,
    height,
    seed: "tourney two",
    symmetry,
    coast: (x, y) => {
      const [bx, by] = shore.bent(x, y);
      const realm = box(bx, by, 366, 500, 284, 405, 170);
      const bridge = stroke(bx, by, [560, 580], [750, 500], 40, 34);
      const isle = disc(bx, by, 750, 500, 66);
      return joined(Math.max(realm, isle), bridge, 20) + 0.7 * shore.frayed(x, y);
    },
    uplift: (x, y) => {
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
    nations: settleTeams(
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

/** Three round realms, each with its own bridge to the land in the middle. */
export function drawThreeTeams(): Drawing {
  const [width, height] = [1340, 1232];
  const [cx, cy] = [669.5, 732];
  const symmetry = turned([cx, cy], 3, -90);
  const shore = new Coastline("tourney three", 26, 28, 120);
  const ranges = new Noise("tourney three ranges");
  const world = growWorld({
    width,
    height,
    seed: "tourney three",
    symmetry,
    coast: (x, y) => {
      const [bx, by] = shore.bent(x, y);
      const realm = disc(bx, by, cx, cy - 455, 230);
      const heart = without(disc(bx, by, cx, cy, 128), disc(x, y, cx, cy, 44));
      const bridge = path(
        bx,
        by,
        [
          [cx, cy - 90],
          [cx, cy - 300],
        ],
        34,
      );
      return joined(Math.max(realm, heart), bridge, 16) + 0.6 * shore.frayed(x, y);
    },
    uplift: (x, y) => {
      const crown = 1 - Math.min(1, Math.abs(Math.hypot(x - cx, y - cy + 455) - 135) / 60);
      return 0.05 + 0.5 * crown + ranges.ridges(x / 170, y / 170, 3) ** 2;
    },
  });
  return {
    world,
    nations: settleTeams(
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
        // All areas end at the same length of the bridge, whatever its direction.
        const shore = 193 * Math.abs((x - cx) / 455);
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

/** Four realms like the sails of a windmill, and a citadel where they meet. */
export function drawFourTeams(): Drawing {
  const size = 1400;
  const middle = (size - 1) / 2;
  const symmetry = turned([middle, middle], 4, -135);
  const shore = new Coastline("tourney four", 30, 32, 120);
  const ranges = new Noise("tourney four ranges");
  const world = growWorld({
    width: size,
    height: size,
    seed: "tourney four",
    symmetry,
    coast: (x, y) => {
      const [bx, by] = shore.bent(x, y);
      const realm = ellipse(bx, by, 345, 345, 290, 235, -28);
      const sail = path(
        bx,
        by,
        [
          [420, 420],
          [560, 560],
          [middle, middle],
        ],
        70,
        40,
      );
      const hook = path(
        bx,
        by,
        [
          [440, 240],
          [610, 190],
          [690, 250],
        ],
        62,
        34,
      );
      return joined(joined(realm, sail, 30), hook, 30) + 0.65 * shore.frayed(x, y);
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
    nations: settleTeams(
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

/** Eight realms around a round sea, joined by a road along the outer coast. */
export function drawEightTeams(): Drawing {
  const size = 1480;
  const symmetry = mirrored(size);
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
      const [bx, by] = shore.bent(x, y);
      const realm = ellipse(bx, by, home[0], home[1], 192, 148, 22);
      const road = 26 - Math.abs(Math.hypot(bx - middle, by - middle) - 592);
      const cape = path(bx, by, [home, [middle + 232, middle + 96]], 90, 30);
      const heart = disc(bx, by, middle, middle, 122);
      return joined(Math.max(realm, road, heart), cape, 24) + 0.55 * shore.frayed(x, y);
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
  return {
    world,
    nations: settleTeams(symmetry, directions, [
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
