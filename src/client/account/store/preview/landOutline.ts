import { fnv1a } from "../../../../protocol/textHash";

const corners = 120;
/** From the middle of the picture. */
const maxReach = 48;

/** How many bays of a size the coast has, and how deep they are. */
const bays = [
  { count: 2, depth: 4 },
  { count: 3, depth: 4 },
  { count: 5, depth: 3 },
  { count: 9, depth: 1.5 },
  { count: 16, depth: 1 },
  { count: 27, depth: 0.6 },
];

/** The coast of a country of that name, as an SVG path in a square of 100 by 100. */
export function landOutline(name: string): string {
  const waves = bays.map((bay) => ({ ...bay, start: fnv1a(`${name}${bay.count}`) }));
  const coast = Array.from({ length: corners }, (_, corner) => {
    const angle = (corner / corners) * 2 * Math.PI;
    const [x, y] = [Math.cos(angle), Math.sin(angle)];
    // Between a circle and a square, so that the picture is well filled.
    let radius = 39 / (x ** 4 + y ** 4) ** 0.25;
    for (const { count, depth, start } of waves) radius += depth * Math.sin(count * angle + start);
    return [radius * x, radius * y];
  });
  // Land that reached beyond the picture would be cut off straight.
  const size = Math.min(1, maxReach / Math.max(...coast.flat().map(Math.abs)));
  const points = coast.map((place) => place.map((way) => (50 + size * way).toFixed(1)).join(" "));
  return `M${points.join("L")}Z`;
}
