/*
 * Runs the benchmarks of the page and prints their figures as one table. It reads the arguments,
 * builds the World map and the site, and then takes the chosen step or all of them in turn. The
 * steps share one site, but each has its own browser. Whatever happens, the browser and the site
 * are closed.
 */
import type { Browser } from "playwright-core";
import { GameMapType, mapDirectory } from "../../../src/protocol/maps";
import { InputError, readArguments, readCount, runProgram } from "../../commandLine";
import { table } from "../../figures";
import { buildMaps } from "../../maps/buildMaps";
import { openBrowser } from "../../preview/openBrowser";
import { measureComingBack } from "./comeBack";
import { measureLoading } from "./loading";
import { measureMatches } from "./manyMatches";
import { measureMatch } from "./oneMatch";
import { Site } from "./Site";

const usage = `npm run -s bench -- page [--only start|match|memory|return]
  [--minute 10] [--return 20] [--seconds 10]

Builds the page, serves it, and measures it: until it can be used, in a match on
the World map with 400 bots, after many matches, and after a reload in a long match among
friends. This takes some minutes.`;

const remark = `Times of frames and ticks are 95th percentiles. No time includes the drawing of canvases:
it is the work of a graphics card, which this machine may not have.`;

type Step = readonly [name: string, measure: (site: Site, browser: Browser) => Promise<string[][]>];

await runProgram(async () => {
  const { values } = readArguments({
    allowPositionals: true,
    options: {
      only: { type: "string" },
      minute: { type: "string", default: "10" },
      return: { type: "string", default: "20" },
      seconds: { type: "string", default: "10" },
      help: { type: "boolean" },
    },
  });
  if (values.help) {
    console.log(usage);
    return;
  }
  // The numbers are read before the slow build, so that a wrong argument is reported at once.
  const minute = readCount("minute", values.minute);
  const returnMinute = readCount("return", values.return);
  const seconds = readCount("seconds", values.seconds);

  // The keys are the values of `--only`, and the order is that of the run. Wrappers add the minute
  // and the seconds to the site and the browser that every step receives.
  const steps: Record<string, Step> = {
    start: ["Loading the home screen and a match", measureLoading],
    match: [`A match up to minute ${minute}`, (...game) => measureMatch(...game, minute, seconds)],
    memory: ["Ten matches, one after the other", measureMatches],
    return: [
      `A match among friends, left until minute ${returnMinute}`,
      (...game) => measureComingBack(...game, returnMinute),
    ],
  };
  const { only } = values;
  // `Object.hasOwn` also rejects inherited names such as "toString", which a plain lookup would
  // find.
  if (only !== undefined && !Object.hasOwn(steps, only)) {
    throw new InputError(`--only: expected one of ${Object.keys(steps).join(", ")}`);
  }
  console.log("Building the page ...");
  await buildMaps([mapDirectory(GameMapType.World)]);
  const site = await Site.open();
  const figures: string[][] = [];
  try {
    for (const [name, measure] of only ? [steps[only]] : Object.values(steps)) {
      console.log(`${name} ...`);
      // A new browser for each step keeps the cache and the memory of one step out of the next.
      const browser = await openBrowser();
      try {
        figures.push(...(await measure(site, browser)));
      } finally {
        await browser.close();
      }
    }
  } finally {
    await site.close();
    // Stands in the `finally` block so that the figures of finished steps are printed even if a
    // later one fails.
    if (figures.length > 0) console.log(`\n${table(figures, [0, 1]).join("\n")}\n\n${remark}`);
  }
});
