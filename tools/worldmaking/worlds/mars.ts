/*
 * Draws Mars on a flat map where each degree takes the same number of tiles. The northern shore is
 * closed into an outline and turned into a distance field, which the coast joins with islands and
 * cuts with seas and a canyon. Coast, uplift and sculpting go to growWorld as functions. The list
 * of atolls serves both the coast and the sculpting, so each of these islands gets its crater in
 * the right place.
 */
import { Coastline } from "../craft/Coastline";
import { addCrater, addCraters } from "../craft/craters";
import type { Drawing } from "../craft/Drawing";
import { signedDistance } from "../craft/distance";
import type { Field } from "../craft/Field";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { growWorld } from "../craft/natural";
import {
  curve,
  disc,
  ellipse,
  filled,
  type Point,
  path,
  smoothStep,
  smoothUnion,
} from "../craft/shapes";

const width = 2000;
const height = 880;
const degree = width / 360;

/** The position of a place on the map, which shows latitudes from 79 north to 79 south. */
function on(latitude: number, longitude: number): Point {
  // At 2000 / 360 ≈ 5.56 tiles for each degree, 45 north and 90 east comes to (1500, 190).
  // Longitudes beyond 180 fall outside the map, and the northern shore makes use of that.
  return [(longitude + 180) * degree, height / 2 - latitude * degree];
}

/** The border between the northern ocean and the southern highlands. */
const northernShore: readonly (readonly [latitude: number, longitude: number])[] = [
  [-3, -186],
  [-4, -172],
  [-1, -160],
  [3, -149],
  [10, -146],
  [16, -143],
  [26, -143],
  [33, -135],
  [38, -127],
  [47, -123],
  [55, -112],
  [56, -100],
  [50, -90],
  [51, -78],
  [48, -66],
  [40, -57],
  [30, -57],
  [25, -62],
  [19, -56],
  [14, -48],
  [10, -42],
  [14, -34],
  [19, -30],
  [22, -22],
  [30, -16],
  [36, -10],
  [37, 2],
  [41, 14],
  [43, 28],
  [44, 42],
  [40, 56],
  [38, 66],
  [33, 74],
  [24, 78],
  [15, 78],
  [6, 82],
  [3, 90],
  [7, 97],
  [14, 99],
  [16, 106],
  [9, 115],
  [5, 124],
  [1, 134],
  [-4, 143],
  [-5, 156],
  [-3, 168],
  [-3, 176],
  [-4, 188],
];

const marineris = [
  on(-7, -92),
  on(-8, -84),
  on(-11, -74),
  on(-13, -62),
  on(-14, -52),
  on(-12, -43),
  on(-6, -38),
  on(2, -36),
  on(11, -38),
];

const volcanoes = [
  { place: on(18.6, -133.8), radius: 62 },
  { place: on(11.9, -104.5), radius: 36 },
  { place: on(0.8, -113), radius: 34 },
  { place: on(-8.4, -120.5), radius: 40 },
  { place: on(40.5, -109.6), radius: 54 },
  { place: on(25, 147.2), radius: 44 },
] as const;

/** Craters that are islands in the northern ocean. */
const atolls = [
  { place: on(50.5, 29.3), radius: 40 },
  { place: on(54.7, -148), radius: 36 },
  { place: on(65, -9.2), radius: 42 },
  { place: on(70, 164), radius: 38 },
  { place: on(48, 122), radius: 46 },
  { place: on(33, -40), radius: 32 },
] as const;

/**
 * Five nations, from Lyot to Korolev, repeat the coordinates of `atolls`, so the two lists must
 * change together.
 */
const nationPlans: readonly NationPlan[] = [
  ["Olympus", "gr", on(14, -131)],
  ["Tharsis", "SPQR", on(3, -98)],
  ["Alba", "gb-sct", on(45, -101)],
  ["Tempe", "Athens", on(40, -76)],
  ["Lunae", "us", on(13, -68)],
  ["Solis", "es", on(-26, -88)],
  ["Thaumasia", "Carthage", on(-33, -64)],
  ["Daedalia", "Sparta", on(-24, -126)],
  ["Sirenum", "Sicily", on(-40, -154)],
  ["Memnonia", "et", on(-14, -163)],
  ["Argyre", "ar", on(-62, -45)],
  ["Margaritifer", "bh", on(-20, -24)],
  ["Meridiani", "NATO", on(-2, -3)],
  ["Arabia", "sa", on(22, 10)],
  ["Cassini", "it", on(24, 44)],
  ["Sabaea", "Saba kingdom", on(-4, 42)],
  ["Noachis", "Kingdom of Judah", on(-42, 4)],
  ["Huygens", "nl", on(-17, 56)],
  ["Syrtis", "ly", on(8, 68)],
  ["Hellas", "Byzantine Empire", on(-60, 62)],
  ["Tyrrhena", "Corsica", on(-18, 98)],
  ["Hesperia", "West Roman Empire", on(-30, 112)],
  ["Gale", "California", on(-9, 134)],
  ["Cimmeria", "Circassia", on(-34, 148)],
  ["Promethei", "ge", on(-58, 112)],
  ["Elysium", "fr", on(20, 147)],
  ["Zhurong", "cn", on(30, 146)],
  ["Aonia", "bg", on(-58, -98)],
  ["Ulyxis", "pt", on(-62, 165)],
  ["Lyot", "fr", on(50.5, 29.3)],
  ["Lomonosov", "ru", on(65, -9.2)],
  ["Utopia", "Communist flag", on(48, 122)],
  ["Milankovic", "rs", on(54.7, -148)],
  ["Korolev", "ussr", on(70, 164)],
];

/** Mars with an ocean in the north, seas in its large basins and a strait in its canyon. */
export function drawMars(): Drawing {
  const shore = new Coastline("mars", 20, 24, 100);
  const hills = new Noise("mars hills");
  const coastPoints = curve(
    northernShore.map(([latitude, longitude]) => on(latitude, longitude)),
    6,
  );
  // The shore runs from 186 west to 188 east, past both side edges of the map. Two corners below
  // the map close it, so the filled part is the south.
  const outline: Point[] = [[-60, height + 60], ...coastPoints, [width + 60, height + 60]];
  // Keeps the shore points outside the map at positive coordinates and leaves room for warped
  // positions near the edge. Lookups in `south` must add the same 60.
  const pad = 60;
  const south = signedDistance(
    width + 2 * pad,
    height + 2 * pad,
    filled(width + 2 * pad, height + 2 * pad, [outline.map(([x, y]): Point => [x + pad, y + pad])]),
  );
  const hellas = on(-42.5, 70);
  const argyre = on(-50, -43);

  const world = growWorld({
    width,
    height,
    seed: "mars",
    coast: (x, y) => {
      const [wx, wy] = shore.warped(x, y);
      const detail = shore.detail(x, y);
      const elysium = ellipse(wx, wy, ...on(24, 147), 78, 70, 20);
      const olympus = ellipse(wx, wy, ...on(18.6, -133.8), 78, 70);
      const rims = atolls.map(({ place, radius }) => disc(wx, wy, ...place, radius));
      const land = smoothUnion(
        Math.max(south.at(wx + pad, wy + pad), elysium, ...rims),
        olympus,
        20,
      );
      const seas = Math.max(
        ellipse(wx, wy, ...hellas, 122, 74, 8),
        ellipse(wx, wy, ...argyre, 54, 37),
        path(wx, wy, marineris, 8, 15) - 0.8 * detail,
      );
      // A tile is land only where both values are positive, so the seas cut through the land.
      // Along the strait the detail adds up to 0.8 − 0.5 = 0.3, which makes its banks smoother
      // than those of the basins.
      return Math.min(land + detail, -seas - 0.5 * detail);
    },
    uplift: (x, y) => {
      // A broad swell around 105 west on the equator, full within 60 tiles and gone at 330. The
      // factor 1.1 makes it a little shorter from north to south.
      const bulge =
        1 - smoothStep(Math.hypot(x - on(0, -105)[0], (y - on(0, 0)[1]) * 1.1), 60, 330);
      return 0.12 + 0.35 * bulge + 0.5 * hills.ridges(x / 190, y / 190, 4) ** 2;
    },
    sculpt: (ground) => {
      // The scattered craters come first and the volcanoes last, so that the slopes of a volcano
      // cover the craters already there.
      addCraters(ground, "mars craters", 520, 6, 30, 0.2);
      addCrater(ground, ...on(-14, 56), 26, 0.3);
      addCrater(ground, ...on(24, 40), 24, 0.3);
      addCrater(ground, ...on(-3, 17), 26, 0.3);
      for (const { place, radius } of atolls) {
        addCrater(ground, ...place, 0.62 * radius, 0.35);
      }
      for (const { place, radius } of volcanoes) {
        raiseVolcano(ground, place, radius);
      }
    },
  });
  return { world, nations: placeNations(world, nationPlans) };
}

/** Adds a volcano with long slopes and a crater at the top. */
function raiseVolcano(ground: Field, [cx, cy]: Point, radius: number): void {
  // `at` is the index of (x, y), counted row by row, so it must also advance on tiles out of
  // reach.
  for (let y = 0, at = 0; y < ground.height; y++) {
    for (let x = 0; x < ground.width; x++, at++) {
      const reach = Math.hypot(x - cx, y - cy) / radius;
      if (reach < 1.2) {
        // A shield of 1.3 that runs out at 1.2 radii, minus a pit of 1.12 that ends at 0.22. The
        // middle is left at 1.3 − 1.12 = 0.18, well below the rim around it.
        const shield =
          1.3 * (1 - smoothStep(reach, 0.1, 1.2)) - 1.12 * (1 - smoothStep(reach, 0.1, 0.22));
        // The old ground is gone within 0.6 radii, so no hill fills the crater. At 1.2 radii it
        // counts in full while the shield reaches 0, so no step shows.
        ground.values[at] = Math.max(ground.values[at] * smoothStep(reach, 0.6, 1.2), shield);
      }
    }
  }
}
