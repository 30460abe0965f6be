/*
 * Draws a tilted spiral galaxy whose arms and central bar are land. Positions on the map are
 * turned back into the plane of the galaxy, where the distance to an arm is easy to measure, and
 * `on` goes the other way to place the nations. `stars` decides the coast and is used again for
 * the ground, which rises away from the shores and towards the centre.
 */
import { Coastline } from "../craft/Coastline";
import type { Drawing } from "../craft/Drawing";
import { Field } from "../craft/Field";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { ellipse, type Point } from "../craft/shapes";
import { World } from "../craft/World";

const width = 1800;
const height = 1240;
const tilt = (-18 * Math.PI) / 180;
const flattening = 0.66;
const pitch = Math.tan((14 * Math.PI) / 180);

/** Converts a position on the map to polar coordinates in the galaxy, as seen from above. */
function fromAbove(x: number, y: number): readonly [reach: number, angle: number] {
  // Undoes `on` in reverse order: first the turn by the tilt, then the flattening.
  const [dx, dy] = [x - width / 2, y - height / 2];
  const east = dx * Math.cos(tilt) + dy * Math.sin(tilt);
  const south = (dy * Math.cos(tilt) - dx * Math.sin(tilt)) / flattening;
  return [Math.hypot(east, south), Math.atan2(south, east)];
}

/** Converts polar coordinates in the galaxy to a position on the map. */
function on(reach: number, degrees: number): Point {
  const angle = (degrees * Math.PI) / 180;
  const [east, south] = [reach * Math.cos(angle), reach * Math.sin(angle) * flattening];
  return [
    width / 2 + east * Math.cos(tilt) - south * Math.sin(tilt),
    height / 2 + east * Math.sin(tilt) + south * Math.cos(tilt),
  ];
}

/** The distance to the middle of the nearest spiral arm. */
function distanceToArm(reach: number, angle: number): number {
  // This phase is constant along a logarithmic spiral. The arms lie where it is a multiple of a
  // quarter turn, which makes four of them.
  const phase = angle + Math.log(reach / 150) / pitch;
  const quarter = Math.PI / 2;
  const offset = phase - quarter * Math.round(phase / quarter);
  // The sine of 14° turns the arc along a circle into the shorter way across the arm: an offset of
  // 0.2 at reach 400 is 80 × 0.24 ≈ 19.
  return Math.abs(offset) * reach * Math.sin(Math.atan(pitch));
}

/**
 * Magellan is given straight in map coordinates, the middle of the larger ellipse in `magellan`,
 * as it lies outside the galaxy.
 */
const nationPlans: readonly NationPlan[] = [
  ["Sagittarius A", "Cthulhu Republic", on(0, 0)],
  ["Galactic Bar", "Republic of Pirates", on(110, 20)],
  ["Orion", "eg", on(520, 90)],
  ["Perseus", "gr", on(700, 100)],
  ["Scutum", "pl", on(300, 60)],
  ["Norma", "ch", on(330, 230)],
  ["Centaurus", "Macedonia", on(420, 150)],
  ["Carina", "ar", on(520, 160)],
  ["Crux", "au", on(420, 200)],
  ["Vela", "pt", on(640, 150)],
  ["Cygnus", "Kiwi", on(560, 40)],
  ["Cassiopeia", "et", on(720, 60)],
  ["Aquila", "mx", on(350, 20)],
  ["Lyra", "ie", on(480, 330)],
  ["Draco", "bt", on(620, 300)],
  ["Hydra", "Athens", on(660, 230)],
  ["Pegasus", "Phrygia", on(760, 10)],
  ["Andromeda", "ge", on(740, 340)],
  ["Phoenix", "lb", on(560, 260)],
  ["Pavo", "in", on(260, 290)],
  ["Magellan", "es", [1590, 1080]],
];

/** The Milky Way, seen at an angle. Its spiral arms are land. */
export function drawMilkyWay(): Drawing {
  const shore = new Coastline("milky way", 20, 28, 70);
  const clouds = new Noise("milky way clouds");
  const stars = (x: number, y: number) => {
    const [wx, wy] = shore.warped(x, y);
    const [reach, angle] = fromAbove(wx, wy);
    const bar = ellipse(reach * Math.cos(angle), reach * Math.sin(angle), 0, 0, 205, 105, 35);
    const fading = Math.max(0, reach - 690) * 0.45;
    // An arm widens outwards and fades beyond 690: its half-width is 17 + 24.8 ≈ 42 at reach 400,
    // but 17 + 49.6 − 49.5 ≈ 17 at 800. The floor of 60 keeps the logarithm finite at the centre.
    const arm = 17 + 0.062 * reach - fading - distanceToArm(Math.max(reach, 60), angle);
    return Math.max(bar, reach > 130 ? arm : -50);
  };
  const magellan = (x: number, y: number) =>
    Math.max(ellipse(x, y, 1590, 1080, 92, 56, -30), ellipse(x, y, 1715, 960, 40, 28, 20));

  const world = World.raise(
    width,
    height,
    (x, y) => Math.max(stars(x, y), magellan(x, y)) + 0.75 * shore.detail(x, y),
  )
    .smoothed()
    .withoutSpecks(160, 120);
  const ground = Field.draw(width, height, (x, y) => {
    const [reach] = fromAbove(x, y);
    // Reaches 1 at 40 inside the shore. It measures the galaxy alone, so it is negative on the
    // Magellan islands, which lowers their ground.
    const light = Math.min(40, stars(x, y)) / 40;
    return light + 2.4 * Math.exp(-reach / 130) + 0.9 * clouds.ridges(x / 80, y / 80, 4);
  });
  world.setMagnitudes(ground);
  return { world, nations: placeNations(world, nationPlans) };
}
