import { readFileSync } from "node:fs";
import { createRequire } from "node:module";
import { crescent, disc, path, polygon, rect } from "./drawing";

// Animals, plants and tools are silhouettes from icon collections. Some heraldic animals that are
// missing there come from national flags.

const require = createRequire(import.meta.url);

/** The icon collections, with the size and the margin of their pictures. */
const collections = [
  { ...icons("game-icons"), edge: 512, margin: 30 },
  { ...icons("fluent-emoji-high-contrast"), edge: 32, margin: 1 },
];

function icons(collection: string): { icons: Record<string, { body: string }> } {
  return JSON.parse(
    readFileSync(require.resolve(`@iconify-json/${collection}/icons.json`), "utf8"),
  );
}

export function packagedFlag(code: string): string {
  return readFileSync(require.resolve(`flag-icons/flags/4x3/${code}.svg`), "utf8");
}

/** The drawing of a national flag without the `svg` element. */
export const packagedDrawing = (code: string) =>
  packagedFlag(code)
    .replace(/^<svg[^>]*>/, "")
    .replace(/<\/svg>\s*$/, "");

/** For each emblem: a national flag, the indexes of its paths, and the rectangle that they fill. */
const flagParts: Record<
  string,
  { flag: string; paths: number[]; box: [number, number, number, number] }
> = {
  leopard: { flag: "je", paths: [4, 6, 8, 10, 12], box: [277, 66.5, 87.8, 36.5] },
  "lion-rampant": { flag: "es", paths: [334], box: [214, 223.5, 34.3, 39.8] },
  "lion-passant": { flag: "lk", paths: [5], box: [343.5, 227.3, 200.5, 190] },
  "red-dragon": { flag: "gb-wls", paths: [2], box: [63.5, 70.8, 507.5, 326.8] },
  "half-eagle": { flag: "al", paths: [1], box: [182.8, 93.3, 156.5, 293.5] },
  cedar: { flag: "lb", paths: [3], box: [119, 129.8, 281.3, 255] },
};

interface Placement {
  flip?: boolean;
  turn?: number;
}

/** A silhouette in one colour, in a square of the given size around a point. */
export function emblem(
  name: string,
  x: number,
  y: number,
  size: number,
  fill: string,
  placement: Placement = {},
): string {
  const { body, box } = silhouette(name);
  const [left, top, width, height] = box;
  const scale = size / Math.max(width, height);
  const transform = [
    `translate(${x} ${y})`,
    placement.turn ? `rotate(${placement.turn})` : "",
    `scale(${placement.flip ? -scale : scale} ${scale})`,
    `translate(${-(left + width / 2)} ${-(top + height / 2)})`,
  ].join("");
  return `<g fill="${fill}" transform="${transform}">${body}</g>`;
}

function silhouette(name: string) {
  const part = flagParts[name];
  if (part) {
    const outlines = [...packagedFlag(part.flag).matchAll(/<path[^>]*\sd="([^"]*)"/g)].map(
      (match) => match[1],
    );
    return { body: part.paths.map((i) => `<path d="${outlines[i]}"/>`).join(""), box: part.box };
  }
  const collection = collections.find(({ icons }) => name in icons);
  if (!collection) {
    throw new Error(`There is no emblem "${name}"`);
  }
  const { icons, edge, margin } = collection;
  const side = edge - 2 * margin;
  const body = icons[name].body
    .replace(/<defs>.*<\/defs>/s, "")
    .replace(/ (fill|clip-path)="[^"]*"/g, "");
  return { body, box: [margin, margin, side, side] as const };
}

export const doubleEagle = (x: number, y: number, size: number, fill: string) =>
  emblem("half-eagle", x - size * 0.201, y, size, fill) +
  emblem("half-eagle", x + size * 0.201, y, size, fill, { flip: true });

/** A disc with two wings, the ancient symbol of the sun in Egypt and Persia. */
export function wingedSun(x: number, y: number, width: number, wings: string, sun: string): string {
  const wing = (side: 1 | -1) =>
    [0, 1, 2]
      .map((row) => {
        const top = y - width * (0.075 - row * 0.05);
        const reach = side * width * (0.5 - row * 0.1);
        return polygon(
          [
            [x, top],
            [x + reach, top - width * 0.035],
            [x + reach * 0.94, top + width * 0.02],
            [x, top + width * 0.038],
          ],
          wings,
        );
      })
      .join("");
  return wing(1) + wing(-1) + disc(x, y, width * 0.095, wings) + disc(x, y, width * 0.07, sun);
}

/** A castle with three towers and an open gate. */
export function castle(x: number, y: number, size: number, fill: string, gate: string): string {
  const u = size / 20;
  const block = (left: number, top: number, width: number, height: number, colour = fill) =>
    rect(x + left * u, y + top * u, width * u, height * u, colour);
  const tower = (left: number, top: number, width: number, foot: number) =>
    block(left, top + 2, width, foot - top - 2) +
    [0, 1, 2].map((i) => block(left + (i * width * 2) / 5, top, width / 5, 2.1)).join("");
  return (
    tower(-9, -5, 5, 10) +
    tower(4, -5, 5, 10) +
    tower(-3, -10, 6, 4) +
    block(-9, 1, 18, 9) +
    path(
      `M${x - 2 * u} ${y + 10 * u}v${-4 * u}a${2 * u} ${2 * u} 0 0 1 ${4 * u} 0v${4 * u}z`,
      gate,
    ) +
    block(-7.2, -1, 1.4, 3, gate) +
    block(5.8, -1, 1.4, 3, gate) +
    block(-0.7, -5.5, 1.4, 3, gate)
  );
}

export const crescentAndDisc = (x: number, y: number, r: number, fill: string) =>
  crescent(x, y, r, fill, 0, 0.85, 0.35) + disc(x, y - r * 0.35, r * 0.42, fill);

/** One black spot of the heraldic fur "ermine". */
export const ermine = (x: number, y: number, size: number, fill = "#000") =>
  path(
    `M${x} ${y - size * 0.15}q${size * 0.05} ${size * 0.4} ${size * 0.28} ${size * 0.65}q${-size * 0.2} ${-size * 0.06} ${-size * 0.28} ${size * 0.05}q${-size * 0.08} ${-size * 0.11} ${-size * 0.28} ${-size * 0.05}q${size * 0.23} ${-size * 0.25} ${size * 0.28} ${-size * 0.65}z`,
    fill,
  ) +
  disc(x, y - size * 0.38, size * 0.1, fill) +
  disc(x - size * 0.17, y - size * 0.2, size * 0.1, fill) +
  disc(x + size * 0.17, y - size * 0.2, size * 0.1, fill);
