import { fnv1a } from "../../../../protocol/textHash";

const corners = 120;
/** The largest distance of the coast from the middle of the picture, across or down. */
const maxDistance = 48;

/** The number and depth of the bays, from large to small ones. */
const bays = [
  { count: 2, depth: 4 },
  { count: 3, depth: 4 },
  { count: 5, depth: 3 },
  { count: 9, depth: 1.5 },
  { count: 16, depth: 1 },
  { count: 27, depth: 0.6 },
];

/** The coast of an island, as an SVG path in a square of 100 by 100. It depends on the name. */
export function landOutline(name: string): string {
  const waves = bays.map((bay) => ({ ...bay, start: fnv1a(`${name}${bay.count}`) }));
  const points = Array.from({ length: corners }, (_, corner) => {
    const angle = (corner / corners) * 2 * Math.PI;
    const [x, y] = [Math.cos(angle), Math.sin(angle)];
    // A shape between a circle and a square, to fill most of the picture.
    let radius = 39 / (x ** 4 + y ** 4) ** 0.25;
    for (const { count, depth, start } of waves) radius += depth * Math.sin(count * angle + start);
    return [radius * x, radius * y];
  });
  // Shrinks the island if the edge of the picture would cut it off.
  const size = Math.min(1, maxDistance / Math.max(...points.flat().map(Math.abs)));
  const path = points.map((point) =>
    point.map((distance) => (50 + size * distance).toFixed(1)).join(" "),
  );
  return `M${path.join("L")}Z`;
}
