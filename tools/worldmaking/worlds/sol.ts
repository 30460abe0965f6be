/*
 * Draws the Solar System as islands in one pass over the tiles, which marks land, stores its
 * height in `ground` and notes in `owner` which body it belongs to. Afterwards, setMagnitudes runs
 * once per body and once for everything else, so that each body is shaded by its own heights and
 * levels. Lakes are flooded last, because Earth's oceans are derived from those heights.
 */
import { lakeTile } from "../../maps/terrainColors";
import { addCrater } from "../craft/craters";
import type { Drawing } from "../craft/Drawing";
import { Field, type Surface } from "../craft/Field";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { type Point, path, smoothStep } from "../craft/shapes";
import { type Levels, World } from "../craft/World";

const width = 1800;
const height = 1400;
const sun: Point = [900, 700];
const beltRadius = 515;

interface Body {
  at: Point;
  radius: number;
  /** The heights of the body's ground. `x` and `y` run from -1 to 1. */
  ground: Surface;
  levels?: Levels;
}

const grain = new Noise("sol grain");
const storms = new Noise("sol storms");

const cratered: Surface = (x, y) => grain.ridges(3 * x + 8, 3 * y, 3);
/**
 * Subtracting y * y makes the ground fall from the equator towards both poles.
 */
const smooth: Surface = (x, y) => 0.3 * grain.layers(2 * x, 2 * y, 2) - y * y;
/** Slightly distorted stripes, like those of Jupiter. */
const banded =
  (bands: number): Surface =>
  (x, y) =>
    Math.sin(bands * (y + 0.07 * storms.layers(2.5 * x + bands, 7 * y, 4))) +
    0.25 * storms.layers(4 * x, 14 * y, 3);

/**
 * The order matters: `owner` stores positions in this list, and the ring in drawSol belongs to
 * bodies[6].
 */
const bodies: readonly Body[] = [
  {
    at: sun,
    radius: 205,
    ground: (x, y) => grain.ridges(5 * x, 5 * y, 3) + 1.1 * (1 - Math.hypot(x, y)),
    levels: { plains: 0.4, highland: 0.34 },
  },
  { at: [1150, 560], radius: 42, ground: cratered },
  { at: [1040, 1020], radius: 62, ground: smooth },
  { at: [500, 800], radius: 68, ground: (x, y) => grain.layers(2 * x + 5, 2 * y, 4) },
  { at: [760, 286], radius: 52, ground: (x, y) => grain.layers(2 * x, 2 * y, 3) + y * y * y * y },
  { at: [262, 262], radius: 176, ground: banded(13), levels: { plains: 0.5, highland: 0.36 } },
  { at: [1500, 300], radius: 122, ground: banded(10), levels: { plains: 0.5, highland: 0.4 } },
  { at: [1560, 1130], radius: 98, ground: smooth },
  { at: [250, 1150], radius: 96, ground: banded(6) },
  { at: [880, 78], radius: 40, ground: cratered },
];

/** Moons and dwarf planets, which are too small for a nation. */
const moons: readonly (readonly [x: number, y: number, radius: number])[] = [
  [575, 880, 19],
  [480, 190, 22],
  [470, 330, 20],
  [370, 480, 27],
  [210, 490, 25],
  [1690, 190, 29],
  [1330, 150, 16],
  [1690, 1020, 18],
  [1420, 1040, 16],
  [390, 1090, 22],
  [950, 100, 20],
  [1130, 90, 24],
  [660, 90, 22],
];

const comet: Point[] = [
  [700, 1325],
  [900, 1318],
  [1180, 1290],
];
const ringTilt = 0.9;

const nationPlans: readonly NationPlan[] = [
  ["Sol", "SPQR", sun],
  ["Corona", "es", [900, 570]],
  ["Sunspot", "mx", [800, 770]],
  ["Helios", "gr", [1010, 760]],
  ["Mercury", "Lydia", [1150, 560]],
  ["Venus", "cy", [1040, 1020]],
  ["Earth", "un", [500, 800]],
  ["Mars", "Sparta", [760, 286]],
  ["Jupiter", "West Roman Empire", [262, 180]],
  ["Great Red Spot", "jp", [330, 350]],
  ["Jovian Belts", "at", [170, 300]],
  ["Saturn", "it", [1500, 270]],
  ["Cassini", "fr", [1500, 350]],
  ["Uranus", "gb-eng", [1560, 1130]],
  ["Neptune", "Athens", [250, 1150]],
  ["Pluto", "Illinois", [880, 78]],
];

/** The Solar System. Its bodies are islands, and the asteroid belt consists of small ones. */
export function drawSol(): Drawing {
  const ring = (x: number, y: number) => {
    const [sx, sy] = bodies[6].at;
    // Turns the offset into the ring's own axes, `along` its long side and `across` its short one.
    const along = (x - sx) * Math.cos(ringTilt) + (y - sy) * Math.sin(ringTilt);
    const across = (y - sy) * Math.cos(ringTilt) - (x - sx) * Math.sin(ringTilt);
    // Dividing by 0.42 flattens the circle into an ellipse. A tile 80 across has a reach of 190
    // and lies in the ring, which spans 164 to 256.
    const reach = Math.hypot(along, across / 0.42);
    // Hides the far half near the planet. The limit of 134 exceeds the planet's radius of 122,
    // which leaves a strip of 12 tiles between the two.
    const isBehind = across < 0 && Math.hypot(x - sx, y - sy) < 134;
    const gap = Math.abs(reach - 214) < 5;
    return !isBehind && !gap && reach > 164 && reach < 256;
  };
  const belt = (x: number, y: number) => {
    const reach = Math.hypot(x - sun[0], y - sun[1]) - beltRadius;
    // On the belt's middle line, land needs noise above -0.5; 34 tiles away from it, above 0.5.
    // This breaks the belt into islands that thin out at its edges.
    return 17 - Math.abs(reach) + 34 * grain.layers(x / 34, y / 34, 2);
  };
  const hasMoon = (x: number, y: number) =>
    moons.some(([mx, my, radius]) => Math.hypot(x - mx, y - my) < radius);
  // The noise is stretched along x, so it cuts long streaks into the tail. They begin at x = 760
  // and reach full depth at 1200.
  const tail = (x: number, y: number) =>
    path(x, y, comet, 30, 62) - smoothStep(x, 760, 1200) * 90 * Math.abs(grain.at(x / 90, y / 13));
  const redSpot = (x: number, y: number) => Math.hypot((x - 330) / 40, (y - 330) / 23);

  const world = new World(width, height);
  const ground = new Field(width, height);
  // 255 marks tiles without a body, so the list of bodies must stay shorter than that.
  const owner = new Uint8Array(width * height).fill(255);
  for (let y = 0, at = 0; y < height; y++) {
    for (let x = 0; x < width; x++, at++) {
      const body = bodies.findIndex(
        ({ at: [bx, by], radius }) => Math.hypot(x - bx, y - by) < radius,
      );
      const inRing = ring(x, y);
      // The ring wins over the planet, so its near half crosses the disc. Those tiles keep the
      // owner 255 and are shaded with the moons and asteroids.
      if (body >= 0 && !inRing) {
        const { at: place, radius, ground: heights } = bodies[body];
        owner[at] = body;
        // Only marks the tile as land; its final magnitude comes from setMagnitudes below.
        world.tiles[at] = 0;
        // Scales the offset by the radius, so that the ground function sees -1 to 1 whatever the
        // size of the body.
        ground.values[at] = heights((x - place[0]) / radius, (y - place[1]) / radius);
      } else if (inRing || hasMoon(x, y) || belt(x, y) > 0 || tail(x, y) > 0) {
        world.tiles[at] = 0;
        ground.values[at] = grain.ridges(x / 40, y / 40, 2);
      }
    }
  }
  world.smoothed().withoutSpecks(90, 60);
  // Changes only the heights, so it must come before the magnitudes are set.
  addCrater(ground, 1150, 548, 15, 0.6);
  for (const [index, { levels }] of bodies.entries()) {
    world.setMagnitudes(ground, levels, (tile) => owner[tile] === index);
  }
  world.setMagnitudes(ground, undefined, (tile) => owner[tile] === 255);

  // Floods ground lower than -0.17 on Earth: a height of -0.3 gives 0.13, which is positive. The
  // limit of 64 leaves a rim of about 4 tiles of land around the planet's radius of 68.
  const oceans: Surface = (x, y) =>
    Math.hypot(x - 500, y - 800) < 64 ? -0.17 - ground.values[y * width + x] : -1;
  world.flood(oceans, lakeTile).flood((x, y) => 1 - redSpot(x, y), lakeTile);
  // The floods can leave new scraps of land and water, so specks are removed a second time.
  world.withoutSpecks(60, 60);
  return { world, nations: placeNations(world, nationPlans) };
}
