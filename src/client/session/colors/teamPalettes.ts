import { type Team, TeamName } from "../../../protocol/vocabulary";
import { clamp } from "../../../simulation/basics/numbers";
import { Color } from "./Color";

const VARIANTS = 64;
/** In degrees. Any number of steps of this size is spread evenly over the circle. */
const GOLDEN_ANGLE = 137.508;
/** The range of a team's hues, in degrees. */
const HUE_WIDTH = 24;

const blue = variantsOf(new Color(41, 98, 255));
const red = variantsOf(new Color(235, 51, 51));

/** The colour of each named team, followed by the variants for its players. */
export const teamPalettes: ReadonlyMap<Team, readonly Color[]> = new Map([
  [TeamName.Red, red],
  [TeamName.Blue, blue],
  [TeamName.Teal, variantsOf(new Color(43, 212, 189))],
  [TeamName.Purple, variantsOf(new Color(146, 52, 234))],
  [TeamName.Yellow, variantsOf(new Color(231, 176, 8))],
  [TeamName.Orange, variantsOf(new Color(249, 116, 21))],
  [TeamName.Green, variantsOf(new Color(65, 190, 82))],
  [TeamName.Bot, [new Color(209, 205, 199)]],
  [TeamName.Humans, blue],
  [TeamName.Nations, red],
]);

/** The variants have a similar hue, and differ mostly in lightness and chroma. */
function variantsOf(base: Color): Color[] {
  const { l, c, h } = base.toLch();
  const variants = [base];
  for (let i = 1; i < VARIANTS; i++) {
    const angle = i * GOLDEN_ANGLE;
    variants.push(
      Color.fromLch({
        l: clamp(l + 18 * Math.sin((angle * Math.PI) / 180), 25, 80),
        c: clamp(c * (1 + 0.1 * Math.sin(0.7 * i)), 10, 130),
        h: (h + (angle % HUE_WIDTH) - HUE_WIDTH / 2 + 360) % 360,
      }),
    );
  }
  return variants;
}
