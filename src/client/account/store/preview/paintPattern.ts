import type { ColorPalette } from "../../../../protocol/cosmetics/cosmetics";
import type { PatternDecoder } from "../../../../protocol/cosmetics/PatternDecoder";
import { MapImage, packPixel } from "../../../render/ground/MapCanvas";
import { Color } from "../../../session/colors/Color";

/** In pixels. One full-size repetition of the largest patterns would take half a gigabyte. */
const maxRepetition = 2048;

export interface PatternColors {
  readonly primary: Color;
  readonly secondary: Color;
}

const white = new Color(255, 255, 255);
const black = new Color(0, 0, 0);

export function patternColors(palette: ColorPalette | undefined): PatternColors {
  return {
    primary: Color.parse(palette?.primaryColor ?? "") ?? white,
    secondary: Color.parse(palette?.secondaryColor ?? "") ?? black,
  };
}

/** The size of whole repetitions, at least one, that is closest to the requested size. */
export function previewCanvasSize(decoder: PatternDecoder, width?: number, height?: number) {
  const halvings = halvingsOf(decoder);
  return {
    width: wholeRepetitions(decoder.scaledWidth() >> halvings, width),
    height: wholeRepetitions(decoder.scaledHeight() >> halvings, height),
  };
}

function wholeRepetitions(repetition: number, length = repetition): number {
  return Math.max(1, Math.floor(length / repetition)) * repetition;
}

export function paintPatternImage(
  context: CanvasRenderingContext2D,
  decoder: PatternDecoder,
  width: number,
  height: number,
  { primary, secondary }: PatternColors,
): void {
  const image = new MapImage(width, height);
  const primaryPixel = packPixel(primary, 255);
  const secondaryPixel = packPixel(secondary, 255);
  const halvings = halvingsOf(decoder);
  for (let y = 0, pixel = 0; y < height; y++) {
    for (let x = 0; x < width; x++, pixel++) {
      const isPrimary = decoder.isPrimary(x << halvings, y << halvings);
      image.pixels[pixel] = isPrimary ? primaryPixel : secondaryPixel;
    }
  }
  context.putImageData(image.data, 0, 0);
}

/**
 * How often to halve the size of a pattern that is too large. Its cells are large enough to keep at
 * least one pixel each.
 */
function halvingsOf(decoder: PatternDecoder): number {
  const longest = Math.max(decoder.scaledWidth(), decoder.scaledHeight());
  return Math.max(0, Math.ceil(Math.log2(longest / maxRepetition)));
}
