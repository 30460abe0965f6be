/**
 * Saves simplified coasts of the continents and borders of France, from the data of Natural Earth:
 * `npx tsx tools/worldmaking/takeOutlines.ts FOLDER`, where FOLDER contains the files of the npm
 * package `world-atlas`.
 */
import { readFile, writeFile } from "node:fs/promises";
import { fileURLToPath } from "node:url";
import type { Point } from "./craft/shapes";

/**
 * The numbers in `arcs` are positions in `Topology.arcs`. A MultiPolygon nests them one level
 * deeper: polygons, then rings, then arcs.
 */
interface Shape {
  type: string;
  properties?: { name?: string };
  arcs: number[][][] | number[][];
}

interface Topology {
  transform: { scale: Point; translate: Point };
  arcs: Point[][];
  objects: Record<string, { geometries: Shape[] }>;
}

/** All rings of a layer, or of its shapes with this name, in longitudes and latitudes. */
function rings({ transform, arcs, objects }: Topology, layer: string, name?: string): Point[][] {
  const { scale, translate } = transform;
  // Each point of an arc is stored as a step from the point before it, so the steps are summed
  // from zero for each arc. Scale and offset apply to the sums, not to the steps.
  const lines = arcs.map((arc) => {
    let [x, y] = [0, 0];
    return arc.map(([dx, dy]): Point => {
      x += dx;
      y += dy;
      return [x * scale[0] + translate[0], y * scale[1] + translate[1]];
    });
  });
  // A negative id means the arc runs backwards: -1 is arc 0 reversed and -3 is arc 2 reversed. It
  // is copied first, because `reverse` changes its array and other rings may use the same arc.
  const line = (id: number) => (id < 0 ? [...lines[~id]].reverse() : lines[id]);
  // Consecutive arcs of a ring share an end point, so each arc after the first drops its first
  // point.
  return objects[layer].geometries
    .filter((shape) => !name || shape.properties?.name === name)
    .flatMap(({ type, arcs }) =>
      type === "MultiPolygon" ? (arcs as number[][][]).flat() : (arcs as number[][]),
    )
    .map((ids) => ids.flatMap((id, i) => line(id).slice(i === 0 ? 0 : 1)));
}

/** Continues a ring across the date line without a jump, and closes Antarctica along the pole. */
function unrolled(ring: Point[]): Point[] {
  // From 179 to -179 the jump is -358, so `offset` becomes 360 and the ring goes on at 181.
  let offset = 0;
  let previous = ring[0][0];
  const result = ring.map(([longitude, latitude]): Point => {
    const jump = longitude + offset - previous;
    offset -= Math.abs(jump) > 180 ? Math.sign(jump) * 360 : 0;
    previous = longitude + offset;
    return [previous, latitude];
  });
  const [first, last] = [result[0], result.at(-1)!];
  // Ends this far apart mean that the ring runs around the pole. Two corners at latitude -90 and
  // the first point close it.
  if (Math.abs(last[0] - first[0]) > 180) {
    result.push([last[0], -90], [first[0], -90], first);
  }
  // A ring that was unrolled to the west moves east as a whole, so that -190 becomes 170.
  const shift = Math.min(...result.map(([longitude]) => longitude)) < -181 ? 360 : 0;
  return result.map(([longitude, latitude]) => [longitude + shift, latitude]);
}

/**
 * The area in square degrees, whether the ring runs clockwise or not.
 */
function area(ring: Point[]): number {
  const sum = ring.reduce((total, [x, y], i) => {
    const [nx, ny] = ring[(i + 1) % ring.length];
    return total + x * ny - nx * y;
  }, 0);
  return Math.abs(sum) / 2;
}

/** Removes points that move the line by less than `tolerance` degrees. */
function simplified(line: Point[], tolerance: number): Point[] {
  const [[ax, ay], [bx, by]] = [line[0], line.at(-1)!];
  const length = Math.hypot(bx - ax, by - ay);
  const offsets = line.map(([x, y]) =>
    length < 1e-9
      ? Math.hypot(x - ax, y - ay)
      : Math.abs((bx - ax) * (ay - y) - (ax - x) * (by - ay)) / length,
  );
  // If the farthest point is too far from the straight line, it is kept and splits the line. Both
  // halves contain it, so the first half drops its copy.
  const farthest = offsets.indexOf(Math.max(...offsets));
  if (line.length < 3 || offsets[farthest] < tolerance) {
    return [line[0], line.at(-1)!];
  }
  return [
    ...simplified(line.slice(0, farthest + 1), tolerance).slice(0, -1),
    ...simplified(line.slice(farthest), tolerance),
  ];
}

async function save(file: string, outlines: Point[][], tolerance: number, digits: number) {
  const flat = outlines.map((ring) => {
    // A ring ends where it starts, which gives no line to measure from. Two halves have distinct
    // ends, and dropping the last point of each also removes the repeated start.
    const half = ring.length >> 1;
    const points = [
      ...simplified(ring.slice(0, half + 1), tolerance).slice(0, -1),
      ...simplified(ring.slice(half), tolerance).slice(0, -1),
    ];
    return points.flat().map((degrees) => Number(degrees.toFixed(digits)));
  });
  const path = fileURLToPath(new URL(`data/${file}`, import.meta.url));
  await writeFile(path, `[\n${flat.map((ring) => JSON.stringify(ring)).join(",\n")}\n]\n`);
}

const folder = process.argv[2];
const read = async (file: string): Promise<Topology> =>
  JSON.parse(await readFile(`${folder}/${file}`, "utf8"));

const land = rings(await read("land-50m.json"), "land").map(unrolled);
await save(
  "continents.json",
  land.filter((ring) => area(ring) > 1.2),
  0.25,
  1,
);
/**
 * The latitude of the first point is enough to leave out the overseas parts south of 40 degrees.
 */
const france = rings(await read("countries-50m.json"), "countries", "France");
await save(
  "france.json",
  france.filter((ring) => area(ring) > 0.5 && ring[0][1] > 40),
  0.03,
  2,
);
