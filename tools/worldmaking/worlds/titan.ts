/*
 * Draws a polar map in which latitude and longitude are turned into tiles, so that seas, islands,
 * lakes and nations share one projection. The coast function cuts the seas out of the land and
 * puts the islands back, and the lakes function adds smaller waters with the same warp. A last
 * function lays waves of dunes over the ground. The nations are placed on the finished world.
 */
import { Coastline } from "../craft/Coastline";
import type { Drawing } from "../craft/Drawing";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { growWorld } from "../craft/natural";
import { curve, type Point, path, smoothStep } from "../craft/shapes";

const size = 1400;
const degree = 20;

/** The position of a place on the map. The north pole is in its middle, longitude 0 below it. */
function on(latitude: number, longitude: number): Point {
  // With 20 tiles per degree, latitude 80 lies 200 tiles from the pole, and latitude 55 touches
  // the middle of each edge at 700.
  const reach = (90 - latitude) * degree;
  const angle = (longitude * Math.PI) / 180;
  return [size / 2 + reach * Math.sin(angle), size / 2 + reach * Math.cos(angle)];
}

/** The three large seas and the straits between them, as lines with half their width. */
const seas: readonly (readonly [points: Point[], start: number, end: number])[] = [
  // Kraken Mare, from Moray Sinus through the Throat to the great southern basin
  [[on(80, 44), on(75, 50), on(71, 44)], 50, 78],
  [[on(71, 44), on(67, 46), on(64, 51)], 70, 26],
  [[on(64, 51), on(61, 50), on(57.5, 44)], 40, 110],
  [[on(62, 40), on(60, 30)], 70, 44],
  [[on(72, 50), on(71, 62), on(68, 70)], 56, 26],
  // Ligeia Mare
  [[on(79, 100), on(79, 122)], 92, 78],
  [[on(78, 128), on(74, 134)], 50, 24],
  // Punga Mare
  [[on(85.4, 10), on(85.2, 50)], 58, 44],
  // Trevize Fretum and Bayta Fretum
  [[on(74.5, 62), on(75, 78), on(77, 92)], 20, 15],
  [[on(84, 44), on(80, 44)], 15, 20],
];
const islands: readonly (readonly [Point, number])[] = [
  [on(75.8, 47), 40],
  [on(57.4, 46), 46],
  [on(79.4, 108), 30],
];

interface Lake {
  name: string;
  flag: string;
  place: Point;
  radius: number;
}

function lake(name: string, flag: string, latitude: number, west: number, radius: number): Lake {
  // Longitudes grow to the east in on(), so west is negated. Jingpo, at 345 west, gets the same
  // place as 15 east, about [791, 1038].
  return { name, flag, place: on(latitude, -west), radius };
}

/** Titan's lakes have the names of lakes on Earth. The flags are those of their countries. */
const lakes: readonly Lake[] = [
  lake("Jingpo", "cn", 72.5, 345, 44),
  lake("Bolsena", "it", 75.7, 10, 26),
  lake("Neagh", "northern_ireland", 81.1, 32, 26),
  lake("Feia", "br", 73.7, 64, 22),
  lake("Abaya", "et", 73.2, 45, 24),
  lake("Mackay", "au", 78.3, 97, 40),
  lake("Nakuru", "ke", 66.5, 94, 38),
  lake("Myvatn", "is", 78.2, 135, 22),
  lake("Winnipeg", "ca", 77.5, 153, 24),
  lake("Muggel", "de", 84.4, 203, 36),
  lake("Vanern", "se", 70.4, 220, 24),
  lake("Van", "tr", 73.4, 137, 20),
  lake("Towada", "jp", 70.5, 244, 24),
  lake("Uvs", "mn", 66, 250, 26),
  lake("Viedma", "ar", 70, 125, 24),
  lake("Sevan", "am", 67, 205, 24),
  lake("Gatun", "pa", 70, 170, 26),
  lake("Waikare", "nz", 81.6, 126, 20),
  lake("Hammar", "iq", 59, 272, 34),
  lake("Logtak", "in", 63, 223, 26),
  lake("Cayuga", "New_York", 67, 22, 24),
  lake("Junin", "pe", 63, 55, 30),
  lake("Ohrid", "mk", 61, 150, 30),
  lake("Ladoga", "ru", 60, 188, 32),
];

/** The north of Saturn's moon Titan, with three large seas and many lakes. */
export function drawTitan(): Drawing {
  const shore = new Coastline("titan", 26, 32, 85);
  const ranges = new Noise("titan ranges");
  const dunes = new Noise("titan dunes");
  // Curved once here, since coast is called for many positions and would otherwise repeat the work
  // each time.
  const basins = seas.map(([points, start, end]) => ({ line: curve(points, 5), start, end }));
  const world = growWorld({
    width: size,
    height: size,
    seed: "titan",
    coast: (x, y) => {
      const [wx, wy] = shore.warped(x, y);
      const sea = Math.max(...basins.map(({ line, start, end }) => path(wx, wy, line, start, end)));
      const isle = Math.max(...islands.map(([[ix, iy], r]) => r - Math.hypot(wx - ix, wy - iy)));
      // The negated sea is positive outside the seas. Within them, an isle has the larger value
      // and stays land.
      return Math.max(-sea, isle) + shore.detail(x, y);
    },
    lakes: (x, y) => {
      const [wx, wy] = shore.warped(x, y);
      const nearest = lakes.map(({ place, radius }) => {
        return radius - Math.hypot(wx - place[0], wy - place[1]);
      });
      // Positive means water here, the reverse of coast. The detail counts half as much as on the
      // sea shores, so that lakes with a radius of only 20 keep more of their shape.
      return Math.max(...nearest) + 0.5 * shore.detail(x, y);
    },
    uplift: (x, y) => 0.06 + ranges.ridges(x / 180, y / 180, 4) ** 2,
    rivers: 7,
    sculpt: (ground) => {
      // The index advances together with x and y, which relies on the values being stored row by
      // row.
      for (let y = 0, at = 0; y < size; y++) {
        for (let x = 0; x < size; x++, at++) {
          // There are no dunes within 560 tiles of the pole. From there they grow to full strength
          // at 900, which is reached near the corners.
          const far = smoothStep(Math.hypot(x - size / 2, y - size / 2), 560, 900);
          // One wave takes about 35 rows, two pi times 5.5. The noise shifts y, so the crests wind
          // instead of running straight.
          const wave = Math.sin((y + 40 * dunes.layers(x / 210, y / 210, 2)) / 5.5);
          ground.values[at] += 0.05 * far * wave;
        }
      }
    },
  });
  const shores = lakes.map(({ name, flag, place }): NationPlan => [name, flag, place]);
  const realms: NationPlan[] = [
    ["Kraken", "no", on(66, 30)],
    ["Ligeia", "gr", on(83, 120)],
    ["Punga", "Maori flag", on(87.5, -60)],
    ["Mayda", "es", on(75.8, 47)],
    ["Huygens", "nl", on(60, 95)],
  ];
  return { world, nations: placeNations(world, [...realms, ...shores]) };
}
