import { fnv1a } from "../../../protocol/textHash";

const corners = 72;
const farthest = 46;

/** The coast of a country of that name, around the middle of a square of 100 by 100. */
export function landOutline(name: string): string {
  const radii = Array.from({ length: corners }, (_, corner) => {
    const angle = angleOf(corner);
    let radius = 36;
    // Few large bays, many small ones.
    for (let bays = 2; bays <= 9; bays++) {
      radius += (11 / bays) * Math.sin(bays * angle + fnv1a(`${name}${bays}`));
    }
    return radius;
  });
  const size = farthest / Math.max(...radii);
  const points = radii.map((radius, corner) => {
    const x = 50 + radius * size * Math.cos(angleOf(corner));
    const y = 50 + radius * size * Math.sin(angleOf(corner));
    return `${x.toFixed(1)} ${y.toFixed(1)}`;
  });
  return `M${points.join("L")}Z`;
}

function angleOf(corner: number): number {
  return (corner / corners) * 2 * Math.PI;
}
