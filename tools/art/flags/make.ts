/*
 * Merges the regional drawings into one map, then shrinks and saves a picture for each flag code,
 * taking a packaged flag where no drawing exists. The layers for custom flags follow in a second
 * loop, with their own upright sheet of 300 by 400.
 */
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { type Config, optimize } from "svgo";
import { projectRoot, save } from "../kit/files";
import { americas } from "./drawn/americas";
import { antiquity } from "./drawn/antiquity";
import { asia } from "./drawn/asia";
import { britishIsles } from "./drawn/britishIsles";
import { easternAndNorthernEurope } from "./drawn/easternAndNorthernEurope";
import { ideas } from "./drawn/ideas";
import { nearEastAndAfrica } from "./drawn/nearEastAndAfrica";
import { unitedStates } from "./drawn/unitedStates";
import { westernEurope } from "./drawn/westernEurope";
import { packagedFlag } from "./emblems";
import { flagLayers } from "./ownFlag";

/**
 * When two maps share a key, the later one in this list wins.
 */
const drawn: Record<string, string> = {
  ...antiquity,
  ...britishIsles,
  ...westernEurope,
  ...easternAndNorthernEurope,
  ...nearEastAndAfrica,
  ...asia,
  ...unitedStates,
  ...americas,
  ...ideas,
};

/**
 * The overrides hold their own precision, so scale factors in transforms keep their decimals even
 * when the general precision is 0.
 */
const optimizerConfig = (precision: number): Config => ({
  multipass: true,
  floatPrecision: precision,
  plugins: [
    {
      name: "preset-default",
      params: {
        overrides: {
          cleanupNumericValues: { floatPrecision: 2 },
          convertTransform: { floatPrecision: 3, transformPrecision: 5 },
        },
      },
    },
    "removeDimensions",
    "removeXlink",
  ],
});

/** Makes a picture smaller. In large files, such as coats of arms, it also rounds all numbers. */
function optimized(picture: string): string {
  const fine = optimize(picture, optimizerConfig(1)).data;
  // The second attempt starts again from the original picture, so numbers are not rounded twice.
  // Exactly 6000 characters still counts as small.
  return fine.length > 6000 ? optimize(picture, optimizerConfig(0)).data : fine;
}

const sheet = (drawing: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="0 0 640 480">${drawing}</svg>`;

/** Writes the pictures of all flags of the catalogue, and of flags that only languages use. */
export async function make(): Promise<void> {
  const catalogue: { code: string }[] = JSON.parse(
    await readFile(join(projectRoot, "src/protocol/cosmetics/countries.json"), "utf8"),
  );
  // The set drops codes that are both in the catalogue and drawn, so each file is written once.
  for (const code of new Set([...catalogue.map((entry) => entry.code), ...Object.keys(drawn)])) {
    // A drawing takes precedence over the packaged flag. A code with neither makes the file read
    // throw, which ends the run with earlier pictures already saved.
    const picture = drawn[code] ? sheet(drawn[code]) : packagedFlag(code);
    await save(`public/flags/${code}.svg`, optimized(picture));
  }
  for (const [name, mask] of Object.entries(flagLayers)) {
    await save(
      `public/flags/custom/${name}.svg`,
      optimized(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 300 400">${mask}</svg>`),
    );
  }
}
