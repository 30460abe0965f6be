import { clamp } from "../../../simulation/basics/numbers";
import { Color, type Lab, labDifference } from "./Color";
import type { ColorPair } from "./Theme";

const LIGHT_ALPHA = 150 / 255;
/** The smallest CIEDE2000 difference at which an icon is readable. */
const MIN_DIFFERENCE = 50;
const DARKENING_STEPS = 11;
const MAX_LIGHTNESS = 100;

/** Makes a territory colour and its border colour different enough for a building's icon. */
export function contrastingPair(territory: Color, border: Color): ColorPair {
  let light = territory.toLab();
  let dark = border.toLab();
  for (let step = 0; labDifference(light, dark) < MIN_DIFFERENCE; step++) {
    // If the light colour already has the highest lightness, only the dark one can change.
    if (step < DARKENING_STEPS || light.l === MAX_LIGHTNESS) dark = lighter(dark, -5);
    else light = lighter(light, 5);
  }
  return { light: Color.fromLab(light, LIGHT_ALPHA), dark: Color.fromLab(dark) };
}

function lighter(lab: Lab, amount: number): Lab {
  return { ...lab, l: clamp(lab.l + amount, 0, MAX_LIGHTNESS) };
}
