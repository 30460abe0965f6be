// The functions here return SVG text. Every flag is 640 by 480 units large.

type Point = readonly [x: number, y: number];

const short = (value: number) => String(Math.round(value * 10) / 10);

const sheet = { width: 640, height: 480 };

export const field = (fill: string) => rect(0, 0, sheet.width, sheet.height, fill);

export function rect(x: number, y: number, width: number, height: number, fill: string): string {
  return `<path fill="${fill}" d="M${short(x)} ${short(y)}h${short(width)}v${short(height)}h${short(-width)}z"/>`;
}

type Band = string | readonly [fill: string, weight: number];

function bands(
  list: readonly Band[],
  length: number,
  draw: (at: number, size: number, fill: string) => string,
) {
  const weighted = list.map((band) => (typeof band === "string" ? ([band, 1] as const) : band));
  const total = weighted.reduce((sum, [, weight]) => sum + weight, 0);
  let at = 0;
  return weighted
    .map(([fill, weight]) => {
      const size = (length * weight) / total;
      at += size;
      return draw(at - size, size, fill);
    })
    .join("");
}

/** Horizontal stripes, from top to bottom. Stripes with a higher weight are wider. */
export const rows = (...list: Band[]) =>
  bands(list, sheet.height, (y, size, fill) => rect(0, y, sheet.width, size, fill));

/** Vertical stripes, from left to right. Stripes with a higher weight are wider. */
export const columns = (...list: Band[]) =>
  bands(list, sheet.width, (x, size, fill) => rect(x, 0, size, sheet.height, fill));

export function path(d: string, fill: string): string {
  return `<path fill="${fill}" d="${d}"/>`;
}

export function line(d: string, stroke: string, width: number, extra = ""): string {
  return `<path fill="none" stroke="${stroke}" stroke-width="${width}" ${extra} d="${d}"/>`;
}

export function polygon(points: readonly Point[], fill: string): string {
  return path(`M${points.map(([x, y]) => `${short(x)} ${short(y)}`).join("L")}z`, fill);
}

export const disc = (x: number, y: number, r: number, fill: string) =>
  `<circle cx="${short(x)}" cy="${short(y)}" r="${short(r)}" fill="${fill}"/>`;

export const ring = (x: number, y: number, r: number, width: number, stroke: string) =>
  `<circle cx="${short(x)}" cy="${short(y)}" r="${short(r)}" fill="none" stroke="${stroke}" stroke-width="${width}"/>`;

/** The point on a circle at an angle in degrees, clockwise from the top. */
export function polar(x: number, y: number, r: number, degrees: number): Point {
  const angle = (degrees * Math.PI) / 180;
  return [x + r * Math.sin(angle), y - r * Math.cos(angle)];
}

interface StarShape {
  points?: number;
  /** The inner radius, as a share of the outer one. */
  inner?: number;
  turn?: number;
}

export function star(x: number, y: number, r: number, fill: string, shape: StarShape = {}): string {
  const { points = 5, inner = 0.382, turn = 0 } = shape;
  const corners = Array.from({ length: points * 2 }, (_, i) =>
    polar(x, y, i % 2 === 0 ? r : r * inner, turn + (i * 180) / points),
  );
  return polygon(corners, fill);
}

export const stars = (places: readonly Point[], r: number, fill: string, shape?: StarShape) =>
  places.map(([x, y]) => star(x, y, r, fill, shape)).join("");

/** Points at equal distances on a circle, or on an arc between two angles in degrees. */
export function around(
  x: number,
  y: number,
  r: number,
  count: number,
  from = 0,
  to = 360,
): Point[] {
  const steps = to - from === 360 ? count : count - 1;
  return Array.from({ length: count }, (_, i) => polar(x, y, r, from + ((to - from) * i) / steps));
}

/** Rays that start in the centre and get wider. */
export function rays(
  x: number,
  y: number,
  r: number,
  count: number,
  fill: string,
  turn = 0,
): string {
  const half = 90 / count;
  return Array.from({ length: count }, (_, i) => {
    const middle = turn + (i * 360) / count;
    return polygon([[x, y], polar(x, y, r, middle - half), polar(x, y, r, middle + half)], fill);
  }).join("");
}

/** A crescent. Its open side points to the angle `towards`; 90 is right. */
export function crescent(
  x: number,
  y: number,
  r: number,
  fill: string,
  towards = 90,
  inner = 0.8,
  shift = 0.25,
) {
  const q = r * inner;
  const d = r * shift;
  const along = (d * d + r * r - q * q) / (2 * d);
  const across = Math.sqrt(r * r - along * along);
  const angle = (Math.atan2(across, along) * 180) / Math.PI;
  const [ax, ay] = polar(x, y, r, towards + angle);
  const [bx, by] = polar(x, y, r, towards - angle);
  const wide = along > d ? 1 : 0;
  return path(
    `M${short(ax)} ${short(ay)}A${short(r)} ${short(r)} 0 1 1 ${short(bx)} ${short(by)}A${short(q)} ${short(q)} 0 ${wide} 0 ${short(ax)} ${short(ay)}z`,
    fill,
  );
}

/** An upright cross as large as the flag. */
export const cross = (fill: string, width: number, x = 320, y = 240) =>
  rect(x - width / 2, 0, width, sheet.height, fill) +
  rect(0, y - width / 2, sheet.width, width, fill);

/** A diagonal cross as large as the flag. */
export const saltire = (fill: string, width: number) =>
  `<path stroke="${fill}" stroke-width="${width}" d="m0 0 640 480M640 0 0 480"/>`;

/** A small upright cross with straight arms. */
export function plus(x: number, y: number, size: number, width: number, fill: string): string {
  return (
    rect(x - width / 2, y - size / 2, width, size, fill) +
    rect(x - size / 2, y - width / 2, size, width, fill)
  );
}

const shieldOutline = (x: number, y: number, w: number, h: number) =>
  `M${short(x - w / 2)} ${short(y - h / 2)}h${short(w)}v${short(h * 0.5)}c0 ${short(h * 0.26)} ${short(-w * 0.24)} ${short(h * 0.41)} ${short(-w / 2)} ${short(h * 0.5)}c${short(-w * 0.26)} ${short(-h * 0.09)} ${short(-w / 2)} ${short(-h * 0.24)} ${short(-w / 2)} ${short(-h * 0.5)}z`;

/** A shield around a centre. `content` is cut to its shape. */
export function shield(
  [x, y]: Point,
  [w, h]: Point,
  fill: string,
  content = "",
  rim?: { stroke: string; width: number },
): string {
  const outline = shieldOutline(x, y, w, h);
  const edge = rim ? line(outline, rim.stroke, rim.width) : "";
  return path(outline, fill) + (content && within(outline, content)) + edge;
}

let clips = 0;

/** Cuts a drawing to an outline. */
export function within(outline: string, content: string): string {
  const id = `clip${clips++}`;
  return `<clipPath id="${id}"><path d="${outline}"/></clipPath><g clip-path="url(#${id})">${content}</g>`;
}

export const circleOutline = (x: number, y: number, r: number) =>
  `M${short(x - r)} ${short(y)}a${short(r)} ${short(r)} 0 1 0 ${short(2 * r)} 0a${short(r)} ${short(r)} 0 1 0 ${short(-2 * r)} 0z`;

export const boxOutline = (x: number, y: number, w: number, h: number) =>
  `M${short(x)} ${short(y)}h${short(w)}v${short(h)}h${short(-w)}z`;

export const placed = (content: string, transform: string) =>
  `<g transform="${transform}">${content}</g>`;

/** A whole flag, scaled to fit into a rectangle. */
export const inset = (content: string, x: number, y: number, w: number, h: number) =>
  within(
    boxOutline(x, y, w, h),
    placed(
      content,
      `translate(${short(x)} ${short(y)})scale(${w / sheet.width} ${h / sheet.height})`,
    ),
  );
