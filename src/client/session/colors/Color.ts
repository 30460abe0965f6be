import {
  convertHslToRgb,
  convertLabToLch,
  convertLabToRgb,
  convertLchToLab,
  convertRgbToHsl,
  convertRgbToLab,
  differenceCiede2000,
  parseHex,
} from "culori/fn";
import { clamp } from "../../../simulation/basics/numbers";

/** Hue in degrees (0 for a grey), saturation and lightness from 0 to 1. */
export interface Hsl {
  readonly h: number;
  readonly s: number;
  readonly l: number;
}

/** Lightness from 0 to 100, as seen in the light of D50. */
export interface Lab {
  readonly l: number;
  readonly a: number;
  readonly b: number;
}

/** `Lab` with chroma and a hue in degrees (0 for a grey). */
export interface Lch {
  readonly l: number;
  readonly c: number;
  readonly h: number;
}

const ciede2000 = differenceCiede2000();

/**
 * CIEDE2000, from 0 (the same) to about 100 (black and white). For whoever compares
 * many colours with each other; two of them have `Color.delta`.
 */
export function labDifference(one: Lab, other: Lab): number {
  return ciede2000(asMeasured(one), asMeasured(other));
}

/** The library would convert to D65 first. Called ready, the coordinates stay as they are. */
function asMeasured({ l, a, b }: Lab) {
  return { mode: "lab65" as const, l, a, b };
}

/** A colour of the screen. It never changes; whatever alters it answers a new one. */
export class Color {
  /** Whole numbers from 0 to 255. */
  readonly r: number;
  readonly g: number;
  readonly b: number;
  /** From 0, invisible, to 1. */
  readonly a: number;

  /** Takes any numbers and brings them into range. */
  constructor(r: number, g: number, b: number, a = 1) {
    this.r = toChannel(r);
    this.g = toChannel(g);
    this.b = toChannel(b);
    this.a = clamp(a, 0, 1);
  }

  /** Reads "#rgb", "#rrggbb" and both with alpha. Undefined for any other text. */
  static parse(text: string): Color | undefined {
    const parsed = parseHex(text.trim());
    return parsed && fromUnits(parsed, parsed.alpha);
  }

  static fromHsl(hsl: Hsl, a = 1): Color {
    return fromUnits(convertHslToRgb(hsl), a);
  }

  static fromLab(lab: Lab, a = 1): Color {
    return fromUnits(convertLabToRgb(lab), a);
  }

  static fromLch(lch: Lch, a = 1): Color {
    return Color.fromLab(convertLchToLab(lch), a);
  }

  toHsl(): Hsl {
    const { h = 0, s, l } = convertRgbToHsl(this.units());
    return { h, s, l };
  }

  toLab(): Lab {
    const { l, a, b } = convertRgbToLab(this.units());
    return { l, a, b };
  }

  toLch(): Lch {
    const { l, c, h = 0 } = convertLabToLch(this.toLab());
    return { l, c, h };
  }

  /** "#rrggbb", or "#rrggbbaa" where something shines through. */
  toHex(): string {
    const bytes = [this.r, this.g, this.b];
    if (this.a < 1) bytes.push(Math.round(this.a * 255));
    return `#${bytes.map((byte) => byte.toString(16).padStart(2, "0")).join("")}`;
  }

  /** "rgb(r, g, b)", or "rgba(r, g, b, a)" where something shines through. */
  toRgbString(): string {
    const { r, g, b, a } = this;
    return a < 1 ? `rgba(${r}, ${g}, ${b}, ${a})` : `rgb(${r}, ${g}, ${b})`;
  }

  /** Raises the HSL lightness: 0.2 by a fifth of the whole way from black to white. */
  lighten(amount: number): Color {
    const { h, s, l } = this.toHsl();
    return Color.fromHsl({ h, s, l: clamp(l + amount, 0, 1) }, this.a);
  }

  darken(amount: number): Color {
    return this.lighten(-amount);
  }

  alpha(a: number): Color {
    return new Color(this.r, this.g, this.b, a);
  }

  /** How different the two look: CIEDE2000, from 0 to about 100. Alpha plays no part. */
  delta(other: Color): number {
    return labDifference(this.toLab(), other.toLab());
  }

  private units(): Units {
    return { r: this.r / 255, g: this.g / 255, b: this.b / 255 };
  }
}

/** Channels from 0 to 1, the way the library has them. */
interface Units {
  readonly r: number;
  readonly g: number;
  readonly b: number;
}

function fromUnits({ r, g, b }: Units, a?: number): Color {
  return new Color(r * 255, g * 255, b * 255, a);
}

function toChannel(value: number): number {
  return clamp(Math.round(value), 0, 255);
}
