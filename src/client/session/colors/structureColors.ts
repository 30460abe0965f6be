import { clamp } from "../../../simulation/basics/numbers";
import { Color, type Lab, labDifference } from "./Color";
import type { ColorPair } from "./Theme";

const LIGHT_ALPHA = 150 / 255;
/** CIEDE2000. */
const MIN_DIFFERENCE = 50;
const DARKENING_STEPS = 11;
const MAX_LIGHTNESS = 100;

/** Moves a territory colour and its border colour apart until a building's sign can be read in them. */
export function contrastingPair(territory: Color, border: Color): ColorPair {
  let light = territory.toLab();
  let dark = border.toLab();
  for (let step = 0; labDifference(light, dark) < MIN_DIFFERENCE; step++) {
    // A bright light has no room above, so that only the dark can move on.
    if (step < DARKENING_STEPS || light.l === MAX_LIGHTNESS) dark = lighter(dark, -5);
    else light = lighter(light, 5);
  }
  return { light: Color.fromLab(light, LIGHT_ALPHA), dark: Color.fromLab(dark) };
}

function lighter(lab: Lab, amount: number): Lab {
  return { ...lab, l: clamp(lab.l + amount, 0, MAX_LIGHTNESS) };
}
