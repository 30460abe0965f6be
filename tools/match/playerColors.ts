import { PlayerType } from "../../src/protocol/vocabulary";
import type { Player } from "../../src/simulation/model/Player";

export type Rgb = readonly [red: number, green: number, blue: number];

/**
 * The golden angle, as a share of the circle. In steps of this size, hues come near an earlier one
 * only after many steps.
 */
const GOLDEN_ANGLE = 0.381966;
const TEAM_HUES: Record<string, number> = {
  Red: 0.07,
  Orange: 0.14,
  Yellow: 0.25,
  Green: 0.4,
  Teal: 0.51,
  Blue: 0.72,
  Purple: 0.83,
  Humans: 0.72,
  Nations: 0.07,
};

/** Humans and nations have strong colours, bots pale ones. Team mates share a hue. */
export function territoryColor(player: Player): Rgb {
  const id = player.smallID();
  const team = player.team();
  const lightness = 0.62 + 0.055 * (id % 5);
  if (player.type() === PlayerType.Bot) return colorOf(lightness, 0.045, id * GOLDEN_ANGLE);
  const hue = team === null ? id * GOLDEN_ANGLE : (TEAM_HUES[team] ?? team.length * GOLDEN_ANGLE);
  return colorOf(lightness, 0.16, hue);
}

export function darker([red, green, blue]: Rgb): Rgb {
  return [red * 0.62, green * 0.62, blue * 0.62];
}

/** Converts from OKLCH, in which equal steps look equal. The hue is a share of the circle. */
function colorOf(lightness: number, chroma: number, hue: number): Rgb {
  const a = chroma * Math.cos(2 * Math.PI * hue);
  const b = chroma * Math.sin(2 * Math.PI * hue);
  const l = (lightness + 0.3963377774 * a + 0.2158037573 * b) ** 3;
  const m = (lightness - 0.1055613458 * a - 0.0638541728 * b) ** 3;
  const s = (lightness - 0.0894841775 * a - 1.291485548 * b) ** 3;
  return [
    channel(4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s),
    channel(-1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s),
    channel(-0.0041960863 * l - 0.7034186147 * m + 1.707614701 * s),
  ];
}

function channel(linear: number): number {
  const value = Math.min(1, Math.max(0, linear));
  return 255 * (value <= 0.0031308 ? 12.92 * value : 1.055 * value ** (1 / 2.4) - 0.055);
}
