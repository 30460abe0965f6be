/*
 * Draws the near side of the Moon as a disc in the middle of a square map. Three functions measure
 * distances that are positive inside: `sea` for the dark areas, `ridges` for the mountain ranges
 * and `islands` for craters that rise from the seas. Together they shape the coast, and the first
 * two are used again for the ground, so that the relief follows the shores. Craters and rays are
 * added to the ground before it sets the magnitudes.
 */
import { Coastline } from "../craft/Coastline";
import { addCrater, addCraters } from "../craft/craters";
import type { Drawing } from "../craft/Drawing";
import { Field } from "../craft/Field";
import { Globe } from "../craft/Globe";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { path, smoothStep } from "../craft/shapes";
import { World } from "../craft/World";

const size = 1400;
const moon = new Globe(size / 2, size / 2, 672);

type Circle = readonly [latitude: number, longitude: number, radius: number];

/** The seas, made of circles. Their radii are in degrees of the Moon's surface. */
const basins: readonly Circle[] = [
  // Oceanus Procellarum and Sinus Roris
  [18, -52, 15.5],
  [36, -50, 11.5],
  [4, -50, 14],
  [-4, -40, 8],
  [52, -50, 5.5],
  // Mare Insularum and Mare Cognitum
  [7, -30, 8.5],
  [-10, -23, 7],
  // Mare Imbrium and Sinus Iridum
  [33, -16, 18],
  [44.5, -31.5, 4.6],
  // Mare Serenitatis, Lacus Somniorum
  [28, 17.5, 10.6],
  [38, 30, 4.5],
  // Mare Tranquillitatis
  [10, 29, 11.5],
  [12, 38, 8],
  [1, 26, 7],
  // Mare Fecunditatis, Mare Nectaris, Mare Crisium
  [-3, 50, 10.5],
  [-13, 51, 6.5],
  [-15.5, 35, 5.8],
  [17, 59, 8.2],
  // Sinus Medii, Sinus Aestuum, Mare Vaporum
  [2.4, 1.7, 4.2],
  [11, -9, 4.6],
  [13.3, 3.6, 4.6],
  // Mare Nubium and Mare Humorum
  [-20, -15, 10],
  [-15, -23, 6],
  [-24.4, -38.6, 6.8],
  // Straits between the seas, and from a sea to the edge of the Moon
  [22, -35, 6],
  [29.5, 6.5, 3],
  [19, 24, 4.5],
  [4, 43, 4],
  [-6, 33, 3.6],
  [9.5, -16, 3.6],
  [5, -4, 3],
  [13, -3, 3],
  [-17, -36, 4],
  [20, -70, 4],
  [20, -76, 3.4],
  [20, -83, 3.4],
  [20, -90, 3.4],
  // Grimaldi, Schickard, Mare Smythii
  [-5.2, -68, 3.6],
  [-44, -54, 3.2],
  [-1, 84, 7],
];

/** Mare Frigoris, a long sea in the north. */
const frigoris = [-42, -28, -12, 4, 18, 32].map((longitude, i) =>
  moon.place([53, 57, 59, 57, 56, 53][i], longitude),
);

const ranges = [
  // Apennines, Caucasus, Alps, Carpathians, Jura
  [
    [14, -10, 0],
    [18, -3, 0],
    [23, 2, 0],
    [27, 5, 0],
  ],
  [
    [32.5, 8, 0],
    [39, 9.5, 0],
  ],
  [
    [43, 6, 0],
    [47, 1, 0],
    [49, -5, 0],
  ],
  [
    [15, -19, 0],
    [14.5, -27, 0],
  ],
  [
    [41, -38, 0],
    [47.5, -37, 0],
    [48.5, -29, 0],
    [45.5, -24.5, 0],
  ],
].map((range) => range.map(([latitude, longitude]) => moon.place(latitude!, longitude!)));

/** Well-known craters, drawn a little larger than they are. */
const craters: readonly Circle[] = [
  [-58.4, -14.4, 5],
  [-50.5, -6, 3.6],
  [-49.5, -21.7, 3.4],
  [-41, 6, 3.4],
  [-9.3, -1.9, 3.2],
  [-13.4, -2.9, 2.5],
  [-18.2, -1.9, 2.2],
  [-5.5, 5, 2.8],
  [-11.3, 4.1, 2.7],
  [-11.4, 26.4, 2.6],
  [-8.9, 61, 3.1],
  [-25.1, 60.4, 3.7],
  [-45, 40, 4],
  [-21, 23, 2.6],
  [50.2, 17.4, 2.5],
  [44.3, 16.3, 2],
  [51.6, -9.4, 2.4],
  [31.8, 29.9, 2.2],
  [46.7, 44.4, 2.8],
  [-17.5, -40.1, 2.4],
  [-43.3, -11.4, 3.1],
];
/** Craters that are islands in the seas. */
const islandCraters: readonly Circle[] = [
  [9.6, -20.1, 3.4],
  [8.1, -38, 2.5],
  [23.7, -47.4, 2.7],
  [14.5, -11.3, 1.9],
  [29.7, -4, 2.1],
];
const tycho = moon.place(-43.3, -11.4);

/**
 * Copernicus, Kepler and Aristarchus stand at or next to positions in `islandCraters`. If such a
 * crater moves, its nation must move with it.
 */
const nationPlans: readonly NationPlan[] = [
  ["Tycho", "dk", moon.place(-40, -17)],
  ["Clavius", "de", moon.place(-60, -22)],
  ["Copernicus", "pl", moon.place(9.6, -20.1)],
  ["Kepler", "at", moon.place(8, -38)],
  ["Aristarchus", "gr", moon.place(23.7, -47.4)],
  ["Plato", "Athens", moon.place(50, -9)],
  ["Ptolemaeus", "eg", moon.place(-9, -4)],
  ["Albategnius", "Abbasid Caliphate", moon.place(-13, 8)],
  ["Langrenus", "be", moon.place(-10, 65)],
  ["Petavius", "fr", moon.place(-27, 57)],
  ["Grimaldi", "it", moon.place(-12, -66)],
  ["Gassendi", "provence", moon.place(-31, -50)],
  ["Apollo", "us", moon.place(22, 3)],
  ["Lunokhod", "ussr", moon.place(52, -38)],
  ["Yutu", "cn", moon.place(66, -25)],
  ["Shiv Shakti", "in", moon.place(-69, 20)],
  ["Shioli", "jp", moon.place(-17, 25)],
  ["Beresheet", "un", moon.place(36, 40)],
  ["Proclus", "Byzantine Empire", moon.place(17, 46)],
  ["Janssen", "nl", moon.place(-45, 42)],
  ["Maginus", "si", moon.place(-48, 3)],
  ["Posidonius", "sy", moon.place(48, 30)],
  ["Meton", "Macedonia", moon.place(73, 20)],
];

/** The near side of the Moon. Its dark areas and the space around it are water. */
export function drawLuna(): Drawing {
  const shore = new Coastline("luna", 18, 19, 80);
  const hills = new Noise("luna hills");
  const rays = new Noise("luna rays");

  const sea = (x: number, y: number) => {
    const [wx, wy] = shore.warped(x, y);
    // One degree at the middle of the disc is 672 × π / 180 ≈ 11.7 tiles. This turns angles into
    // tiles, so that they can be compared with `path` and added to the detail.
    const degree = (moon.radius * Math.PI) / 180;
    let water = path(wx, wy, frigoris, 20);
    for (const [latitude, longitude, radius] of basins) {
      // The distance is measured on the sphere, so a circle near the edge of the disc shows as a
      // narrow ellipse. Taking the largest value joins overlapping circles into one sea. In the
      // middle of a circle of 18 degrees it is about 211 tiles.
      water = Math.max(water, (radius - moon.degrees(wx, wy, latitude, longitude)) * degree);
    }
    return water + shore.detail(x, y);
  };
  const ridges = (x: number, y: number) =>
    Math.max(...ranges.map((range) => path(x, y, range, 15))) + 0.5 * shore.detail(x, y);
  const islands = (x: number, y: number) =>
    Math.max(
      ...islandCraters.map(([latitude, longitude, radius]) => {
        const [cx, cy] = moon.place(latitude, longitude);
        // Unlike the seas, these islands are round on the map. With 14.5 tiles for each degree
        // they reach beyond their craters, which get 10.5: for a radius of 3.4 that is 49 tiles
        // against 36.
        return 14.5 * radius - Math.hypot(x - cx, y - cy);
      }),
    ) +
    0.35 * shore.detail(x, y);

  const world = World.raise(size, size, (x, y) => {
    const rim = moon.radius - Math.hypot(x - moon.x, y - moon.y);
    // Outside the disc the negative distance makes water. Inside, ridges and islands win over the
    // sea, because the largest value counts.
    return rim < 0 ? rim : Math.max(-sea(x, y), ridges(x, y), islands(x, y));
  })
    .smoothed()
    .withoutSpecks(250, 500);

  // Mountain ranges lift the ground, and it sinks over the last 90 tiles before a shore.
  const ground = Field.draw(
    size,
    size,
    (x, y) =>
      1.4 * hills.layers(x / 170, y / 170, 4) +
      1.6 * smoothStep(ridges(x, y), -8, 8) -
      smoothStep(sea(x, y), -90, 0),
  );
  addCraters(ground, "luna craters", 900, 6, 46, 1.1);
  for (const [latitude, longitude, radius] of [...craters, ...islandCraters]) {
    addCrater(ground, ...moon.place(latitude, longitude), 10.5 * radius, 1.5);
  }
  // Starts from the ground with its craters already in it, so the rays run over them.
  const groundWithRays = Field.draw(size, size, (x, y) => {
    const [dx, dy] = [x - tycho[0], y - tycho[1]];
    const distance = Math.hypot(dx, dy);
    // The noise is read on a circle by direction alone. Its value is therefore the same all along
    // a line from Tycho, and no seam appears where the angle starts again.
    const ray = smoothStep(rays.at((5 * dx) / distance, (5 * dy) / distance), 0.28, 0.55);
    // The rays are missing within 30 tiles, about the radius of the crater itself (10.5 × 3.1 ≈
    // 33). They have full strength from 60 to 200 and are gone at 620.
    const fade = smoothStep(distance, 30, 60) * (1 - smoothStep(distance, 200, 620));
    return ground.values[y * size + x] + 1.1 * ray * fade;
  });
  world.setMagnitudes(groundWithRays, { plains: 0.55, highland: 0.31 });
  return { world, nations: placeNations(world, nationPlans) };
}
