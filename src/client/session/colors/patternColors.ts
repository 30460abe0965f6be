import type { ColorPalette } from "../../../protocol/cosmetics/cosmetics";
import { clamp } from "../../../simulation/basics/numbers";
import { Color } from "./Color";

export type PaletteAnimation = NonNullable<ColorPalette["animation"]>;

export interface PaletteAnimationOptions {
  speedScale?: number;
  amplitudeScale?: number;
}

/** `time` is in milliseconds. All colours of a palette change in the same rhythm. */
export function animatePaletteColor(
  color: Color,
  { type, speedHz = 0.5, amplitude }: PaletteAnimation,
  time: number,
  { speedScale = 1, amplitudeScale = 1 }: PaletteAnimationOptions = {},
): Color {
  const swing = amplitudeScale * Math.sin((2 * Math.PI * speedHz * speedScale * time) / 1000);
  if (type === "pulse") return color.lighten((swing * (amplitude ?? 20)) / 100);

  const hsl = color.toHsl();
  const hue = (hsl.h + swing * (amplitude ?? 30)) % 360;
  return Color.fromHsl({ ...hsl, h: (hue + 360) % 360 }, color.a);
}

/** The second colour of a team player's pattern: the same hue, but clearly darker or lighter. */
export function teamPatternBorderColor(territory: Color): Color {
  const { l, c, h } = territory.toLch();
  const isLight = l >= 52;
  return Color.fromLch({
    l: isLight ? l - 32 : l + 32,
    c: clamp(c * (isLight ? 0.85 : 1.1), 12, 130),
    h,
  });
}
