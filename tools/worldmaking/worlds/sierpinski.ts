import type { ManifestNation } from "../../../src/protocol/match/terrain";
import { seaTile } from "../../maps/terrainColors";
import type { Drawing } from "../craft/Drawing";
import type { Point } from "../craft/shapes";
import { World } from "../craft/World";

const width = 1520;
const height = 1312;
const side = 1480;
const tall = (side * Math.sqrt(3)) / 2;
const top: Point = [width / 2, 12];
/** Triangles of land are extended by this many tiles, or only their corners would touch. */
const neck = 9;

/** The distance to the nearest side of a triangle that points up, positive inside. */
function depth(x: number, y: number, apex: Point, edge: number): number {
  const down = y - apex[1];
  const out = Math.abs(x - apex[0]);
  const slant = (down / Math.sqrt(3) - out) * (Math.sqrt(3) / 2);
  return Math.min((edge * Math.sqrt(3)) / 2 - down, slant);
}

/**
 * Divides each triangle into four, six times in a row. In the first three rounds, the triangles
 * in the middle become water, and in the others, higher land.
 */
function tileAt(x: number, y: number): number {
  if (depth(x, y, top, side) <= 0) {
    return seaTile;
  }
  let apex = top;
  let edge = side;

  for (let round = 0; round < 6; round++) {
    edge /= 2;
    const row = (edge * Math.sqrt(3)) / 2;
    const corners: Point[] = [
      apex,
      [apex[0] - edge / 2, apex[1] + row],
      [apex[0] + edge / 2, apex[1] + row],
    ];
    const inside = corners.find((corner) => depth(x, y, corner, edge) > (round < 3 ? -neck : 0));
    if (!inside) {
      return round < 3 ? seaTile : depth(x, y, apex, edge * 2) < 0 ? 8 : [13, 24, 17][round - 3];
    }
    apex = inside;
  }
  return 1;
}

const nationNames = [
  ["Zero", "Khemet"],
  ["One", "in"],
  ["Two", "gr"],
  ["Three", "pl"],
  ["Five", "it"],
  ["Seven", "de"],
  ["Eleven", "fr"],
  ["Thirteen", "gb"],
  ["Seventeen", "ru"],
] as const;

/** The fractal triangle of Sierpinski. */
export function drawSierpinski(): Drawing {
  const world = World.paint(width, height, tileAt);
  const places: Point[] = [0, 1, 2].flatMap((outer) =>
    [0, 1, 2].map((inner): Point => {
      let [x, y] = top;
      for (const [corner, edge] of [
        [outer, side / 2],
        [inner, side / 4],
      ] as const) {
        x += corner === 0 ? 0 : corner === 1 ? -edge / 2 : edge / 2;
        y += corner === 0 ? 0 : (edge * Math.sqrt(3)) / 2;
      }
      return [x, y + (tall / 8) * 0.62];
    }),
  );
  const nations = nationNames.map(
    ([name, flag], i): ManifestNation => ({
      name: `Realm of ${name}`,
      flag,
      coordinates: [Math.round(places[i][0]), Math.round(places[i][1])],
    }),
  );
  return { world, nations };
}
