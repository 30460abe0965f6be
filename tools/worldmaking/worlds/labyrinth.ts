/*
 * Builds a maze on a grid of 19 by 19 cells and paints it as land between canals. One quarter is
 * dug with a seeded random generator, and its passages are turned around the central cell to make
 * the other three. They end up in a map from each cell's key to the keys it opens to. The painter
 * finds the cell under a tile and asks that map whether the canals on its left and top are
 * crossed.
 */
import type { ManifestNation } from "../../../src/protocol/match/terrain";
import { seaTile } from "../../maps/terrainColors";
import { Random } from "../../Random";
import type { Drawing } from "../craft/Drawing";
import { World } from "../craft/World";

const cells = 19;
const last = cells - 1;
const corridor = 54;
const canal = 18;
const pitch = corridor + canal;
const rim = 27;
/**
 * Each cell owns the canal on its left and top and the corridor after it, so one more canal closes
 * the right and bottom: 19 × 72 + 18 + 54 = 1440.
 */
const size = cells * pitch + canal + 2 * rim;

type Cell = readonly [column: number, row: number];

const directions: readonly Cell[] = [
  [1, 0],
  [0, 1],
  [-1, 0],
  [0, -1],
];

function key([column, row]: Cell): number {
  return row * cells + column;
}

function quarterTurn([column, row]: Cell): Cell {
  return [last - row, column];
}

const isChamber = ([column, row]: Cell) => Math.abs(column - 9) < 2 && Math.abs(row - 9) < 2;
const isFirstQuarter = ([column, row]: Cell) =>
  column >= 0 && row >= 0 && column <= 9 && row < 9 && !isChamber([column, row]);

/** The passages of one quarter. Exactly one way leads from each cell to the central chamber. */
function digQuarter(): [Cell, Cell][] {
  const random = new Random("labyrinth");
  const door: Cell = [9, 7];
  const passages: [Cell, Cell][] = [[door, [9, 8]]];
  const seen = new Set([key(door)]);
  const active = [door];
  while (active.length > 0) {
    // Mostly the newest cell goes on, which gives long winding corridors. Otherwise a random one
    // does, which gives branches.
    const at = random.next() < 0.72 ? active.length - 1 : random.below(active.length);
    const cell = active[at];
    const next = random
      .shuffled(directions)
      .map(([dx, dy]): Cell => [cell[0] + dx, cell[1] + dy])
      .find((place) => isFirstQuarter(place) && !seen.has(key(place)));
    // A cell is joined only when it is first seen, so the passages form a tree without loops. It
    // leaves `active` once it has no unseen neighbour, which ends the loop.
    if (next) {
      seen.add(key(next));
      active.push(next);
      passages.push([cell, next]);
    } else {
      active.splice(at, 1);
    }
  }
  return passages;
}

function digAll(): Map<number, Set<number>> {
  const open = new Map<number, Set<number>>();
  const connect = (a: Cell, b: Cell) => {
    for (const [from, to] of [
      [a, b],
      [b, a],
    ] as const) {
      open.set(key(from), (open.get(key(from)) ?? new Set()).add(key(to)));
    }
  };
  let passages = digQuarter();
  // One passage between neighbouring quarters, so that armies can go around the chamber.
  passages.push([
    [9, 1],
    [10, 1],
  ]);
  for (let quarter = 0; quarter < 4; quarter++) {
    for (const [a, b] of passages) {
      connect(a, b);
    }
    // Moves the passages on by a quarter turn after each round: the door at (9, 7) goes to (11,
    // 9), then (9, 11), then (7, 9).
    passages = passages.map(([a, b]) => [quarterTurn(a), quarterTurn(b)]);
  }
  for (let column = 8; column <= 10; column++) {
    for (let row = 8; row <= 10; row++) {
      if (column < 10) connect([column, row], [column + 1, row]);
      if (row < 10) connect([column, row], [column, row + 1]);
    }
  }
  return open;
}

/** The magnitudes of the floor, by the distance from the central cell. */
const steps = [20, 15, 13, 11, 8, 7, 5, 4, 2, 1];

/**
 * Apart from the centre, the places come in fours that are quarter turns of each other, such as
 * (4, 5), (13, 4), (14, 13) and (5, 14). This gives the nations of each four matching starts.
 */
const nationPlaces = [
  ["Minotaur", "Cthulhu Republic", 9, 9],
  ["Theseus", "Athens", 0, 0],
  ["Ariadne", "gr", 18, 0],
  ["Daedalus", "Sicily", 18, 18],
  ["Icarus", "Lydia", 0, 18],
  ["Minos", "Phrygia", 9, 0],
  ["Pasiphae", "Colchis", 18, 9],
  ["Aegeus", "Macedonia", 9, 18],
  ["Phaedra", "cy", 0, 9],
  ["Knossos", "venice", 4, 5],
  ["Phaistos", "Kemet", 13, 4],
  ["Malia", "Carthage", 14, 13],
  ["Zakros", "Byzantine Empire", 5, 14],
] as const;

/** A maze with four equal quarters. Its corridors are land, and its walls are canals for ships. */
export function drawLabyrinth(): Drawing {
  const open = digAll();
  // The `!` holds because digAll gives every cell of the grid at least one passage.
  const isOpen = (a: Cell, b: Cell) => open.get(key(a))!.has(key(b));
  const inChamber = (place: number) => place > 8 * pitch + canal && place < 11 * pitch;

  const world = World.paint(size, size, (x, y) => {
    const [px, py] = [x - rim, y - rim];
    const column = Math.floor(px / pitch);
    const row = Math.floor(py / pitch);
    if (px < canal || py < canal || column > last || row > last) {
      return seaTile;
    }
    const [u, v] = [px % pitch, py % pitch];
    const cell: Cell = [column, row];
    const throughLeft = u >= canal || (column > 0 && isOpen([column - 1, row], cell));
    const throughTop = v >= canal || (row > 0 && isOpen([column, row - 1], cell));
    const isCorner = u < canal && v < canal;
    // The small square where two canals cross stays water, even beside open passages. Only in the
    // chamber is it land, which makes the nine cells one hall.
    if (!throughLeft || !throughTop || (isCorner && !(inChamber(px) && inChamber(py)))) {
      return seaTile;
    }
    const ring = Math.max(Math.abs(column - 9), Math.abs(row - 9));
    const fromCenter = Math.max(Math.abs(x - (size - 1) / 2), Math.abs(y - (size - 1) / 2));
    const kerb = Math.min(u - canal, v - canal, pitch - 1 - u, pitch - 1 - v) < 3 ? 1 : 0;
    return fromCenter < 34 ? 25 : steps[ring] + kerb;
  });
  const nations = nationPlaces.map(
    ([name, flag, column, row]): ManifestNation => ({
      name,
      flag,
      coordinates: [
        rim + column * pitch + canal + corridor / 2,
        rim + row * pitch + canal + corridor / 2,
      ],
    }),
  );
  return { world, nations };
}
