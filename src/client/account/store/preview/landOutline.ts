import { fnv1a } from "../../../../protocol/textHash";
import { clamp } from "../../../../simulation/basics/numbers";

const corners = 120;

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
  const points = Array.from({ length: corners }, (_, corner) => {
    const angle = (corner / corners) * 2 * Math.PI;
    const [x, y] = [Math.cos(angle), Math.sin(angle)];
    // Between a circle and a square, so that the picture is well filled.
    let radius = 39 / (x ** 4 + y ** 4) ** 0.25;
    for (const { count, depth, start } of waves) radius += depth * Math.sin(count * angle + start);
    return `${toPicture(radius * x)} ${toPicture(radius * y)}`;
  });
  return `M${points.join("L")}Z`;
}

/** From the middle of the picture, and not beyond its edge. */
function toPicture(distance: number): string {
  return clamp(50 + distance, 2, 98).toFixed(1);
}
