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

/** Lightness from 0 to 100, relative to the white point D50. */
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
 * The CIEDE2000 difference, from 0 (the same) to about 100 (black and white). Faster than
 * `Color.delta` if each colour is compared several times.
 */
export function labDifference(one: Lab, other: Lab): number {
  return ciede2000(asLab65(one), asLab65(other));
}

/** The library would convert the coordinates to D65. With this mode it uses them unchanged. */
function asLab65({ l, a, b }: Lab) {
  return { mode: "lab65" as const, l, a, b };
}

/** An immutable colour. Methods that change a colour return a new one. */
export class Color {
  /** Whole numbers from 0 to 255. */
  readonly r: number;
  readonly g: number;
  readonly b: number;
  /** From 0 (invisible) to 1 (opaque). */
  readonly a: number;

  /** Rounds the channels, and limits all values to their range. */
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

  /** "#rrggbb", or "#rrggbbaa" for a transparent colour. */
  toHex(): string {
    const bytes = [this.r, this.g, this.b];
    if (this.a < 1) bytes.push(Math.round(this.a * 255));
    return `#${bytes.map((byte) => byte.toString(16).padStart(2, "0")).join("")}`;
  }

  /** "rgb(r, g, b)", or "rgba(r, g, b, a)" for a transparent colour. */
  toRgbString(): string {
    const { r, g, b, a } = this;
    return a < 1 ? `rgba(${r}, ${g}, ${b}, ${a})` : `rgb(${r}, ${g}, ${b})`;
  }

  /** `amount` is added to the HSL lightness, which ranges from 0 to 1. */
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

  /** The CIEDE2000 difference, from 0 to about 100. Ignores alpha. */
  delta(other: Color): number {
    return labDifference(this.toLab(), other.toLab());
  }

  private units(): Units {
    return { r: this.r / 255, g: this.g / 255, b: this.b / 255 };
  }
}

/** Channels from 0 to 1, as the library uses them. */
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
