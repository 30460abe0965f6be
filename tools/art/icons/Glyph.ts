import { icon } from "../style";

/**
 * The strokes of an icon, in the order in which they are drawn. A stroke adds to the shape, or
 * cuts a gap into the strokes before it. The result is one shape in one colour.
 */
export type Glyph = readonly Stroke[];

export interface Stroke {
  path: string;
  /** Whether the path is filled. Otherwise it is drawn as a line. */
  filled: boolean;
  width: number;
  cuts: boolean;
}

/** A filled shape with rounded corners. It is larger than `path` by `icon.radius` on each side. */
export const solid = (path: string): Stroke => ({
  path,
  filled: true,
  width: icon.radius * 2,
  cuts: false,
});
export const line = (path: string): Stroke => ({
  path,
  filled: false,
  width: icon.line,
  cuts: false,
});
export const hole = (path: string): Stroke => ({ path, filled: true, width: 0, cuts: true });
export const gap = (path: string, width = 1.75): Stroke => ({
  path,
  filled: false,
  width,
  cuts: true,
});

export function circle(x: number, y: number, radius: number): string {
  return `M${x - radius} ${y}a${radius} ${radius} 0 1 0 ${radius * 2} 0a${radius} ${radius} 0 1 0 ${-radius * 2} 0z`;
}

/** Adds a diagonal bar to an icon, with a gap beside the bar. */
export const crossedOut = (glyph: Glyph): Glyph => [
  ...glyph,
  gap("M4 4l16 16", 6.5),
  line("M4.5 4.5l15 15"),
];

export function draw({ path, filled, width }: Stroke, colour: string, wider = 0): string {
  const fill = filled ? ` fill="${colour}"` : "";
  const stroke = width + wider > 0 ? ` stroke="${colour}" stroke-width="${width + wider}"` : "";
  return `<path d="${path}"${fill}${stroke}/>`;
}

export interface Look {
  colour: string;
  opacity?: number;
  /** The colour of the outline, for icons that are drawn on land of any colour. */
  outline?: string;
}

export function toSvg(glyph: Glyph, { colour, opacity, outline }: Look): string {
  const added = glyph.filter(({ cuts }) => !cuts);
  const outlines = outline
    ? `<g opacity=".75">${added.map((stroke) => draw(stroke, outline, 2)).join("")}</g>`
    : "";
  const shape = glyph.some(({ cuts }) => cuts)
    ? `<mask id="m" maskUnits="userSpaceOnUse" x="0" y="0" width="24" height="24">${glyph
        .map((stroke) => draw(stroke, stroke.cuts ? "#000" : "#fff"))
        .join("")}</mask><path d="M0 0h24v24H0z" fill="${colour}" mask="url(#m)"/>`
    : glyph.map((stroke) => draw(stroke, colour)).join("");
  const veil = opacity === undefined ? "" : ` opacity="${opacity}"`;
  const { size } = icon;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 ${size} ${size}" fill="none" stroke-linecap="round" stroke-linejoin="round"${veil}>${outlines}${shape}</svg>\n`;
}
