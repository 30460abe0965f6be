/*
 * Builds a match from the command line options, plays it in a browser page to each requested
 * minute, and there takes pictures, measures drawing costs, or both. `preview` controls the run:
 * it reads the options, has the match described, opens the page and visits the minutes in the
 * given order. All minutes share one match, which lives in the page as `window.match`. Code passed
 * to `page.evaluate` runs there and gets its values only as arguments.
 */
import { extname } from "node:path";
import type { Page } from "playwright-core";
import type { GameStartInfo } from "../../src/protocol/match/gameStart";
import { InputError, readArguments, runProgram } from "../commandLine";
import { localMaps } from "../match/localMaps";
import { newMatch } from "../match/options";
import type { LayerCost } from "./LayerCosts";
import { withPage } from "./openPage";
import type {} from "./page";

// Shows a match in a browser as players see it, and measures the cost of drawing it. Lists of
// minutes, zooms or looks, separated by commas, give a picture of every combination.
const usage = `node tools/run.mjs tools/preview/match.ts [--picture FILE.png]
  [--map World] [--minute 0.2,2,10] [--zoom 0,1,3 (0 for the whole map)] [--at X,Y]
  [--look light,dark,alternate] [--size 1366x768] [--panels] [--costs]
  [--humans 1] [--bots 400] [--teams N] [--game-id ID]`;

/**
 * Numbers stay text here, because several options accept lists. `numbers` splits and checks those,
 * and the rest are converted or passed on where they are used.
 */
const options = {
  picture: { type: "string" },
  map: { type: "string", default: "World" },
  minute: { type: "string", default: "2" },
  zoom: { type: "string", default: "0" },
  at: { type: "string" },
  look: { type: "string", default: "light" },
  size: { type: "string", default: "1366x768" },
  panels: { type: "boolean", default: false },
  costs: { type: "boolean", default: false },
  humans: { type: "string", default: "1" },
  bots: { type: "string", default: "400" },
  teams: { type: "string" },
  "game-id": { type: "string", default: "preview1" },
  help: { type: "boolean", default: false },
} as const;

/**
 * Ten ticks for each second, so `--minute 0.2` plays to tick 120.
 */
const TICKS_PER_MINUTE = 600;
/** The map paints large changes over many frames, and is finished after this time. */
const SETTLING_MS = 1200;
const MEASURED_SECONDS = 10;

/**
 * Hides everything directly in the body except canvases and the layer of names. The panels stay in
 * the document and are merely not displayed.
 */
const mapAlone = "body > :not(canvas, .map-name-layer-root) { display: none !important }";

type Values = ReturnType<typeof readArguments<{ options: typeof options }>>["values"];

async function preview(): Promise<void> {
  const { values } = readArguments({ options });
  if (values.help) {
    console.log(usage);
    return;
  }
  const [width, height] = numbers("size", values.size, "x");
  // The size is checked and the match described before the page is built, so an error in them ends
  // the program early.
  const startInfo = describeMatch(values);
  await localMaps(startInfo.config.gameMap);
  await withPage({ width, height }, async (page) => {
    if (!values.panels) await page.addStyleTag({ content: mapAlone });
    await page.evaluate(async (info) => {
      window.match = await window.preview.MatchPreview.create(info);
    }, startInfo);
    for (const minute of numbers("minute", values.minute)) {
      await page.evaluate(
        (tick) => window.match.playTo(tick),
        Math.round(minute * TICKS_PER_MINUTE),
      );
      // Pictures come before the costs, because measuring lets the match run on past the requested
      // minute.
      if (values.picture) await takePictures(page, values, values.picture, minute);
      if (values.costs) await reportCosts(page, minute);
    }
  });
}

/** The computer also plays for the humans. */
function describeMatch({ map, bots, teams, humans, "game-id": gameID }: Values): GameStartInfo {
  // The index has two digits, which makes IDs of eight characters: the first player is "client00"
  // with the name "Player 1".
  const players = Array.from({ length: Number(humans) }, (_, index) => ({
    clientID: `client${String(index).padStart(2, "0")}`,
    username: `Player ${index + 1}`,
  }));
  return {
    ...newMatch({ map, bots, teams, "game-id": gameID }),
    lobbyCreatedAt: 0,
    players,
    aiControlledClientIDs: players.map(({ clientID }) => clientID),
  };
}

async function takePictures(
  page: Page,
  { zoom, at, look }: Values,
  file: string,
  minute: number,
): Promise<void> {
  // Without `--at`, both stay undefined and `showTile` gets no position.
  const [x, y] = at === undefined ? [] : numbers("at", at);
  // Each zoom is combined with each look, so two zooms and three looks give six pictures for a
  // minute. The file name tells them apart: "a.png" becomes "a-2min-1x-dark.png".
  for (const scale of numbers("zoom", zoom)) {
    for (const name of look.split(",")) {
      await page.evaluate(
        (view) => {
          window.match.setAppearance(view.name);
          window.match.showTile(view.scale, view.x, view.y);
        },
        { name, scale, x, y },
      );
      await page.waitForTimeout(SETTLING_MS);
      const type = extname(file);
      const path = `${file.slice(0, -type.length)}-${minute}min-${scale}x-${name}${type}`;
      await page.screenshot({ path });
      console.log(path);
    }
  }
}

/** Measures a paused match, a running match, and a running match while the camera moves. */
async function reportCosts(page: Page, minute: number): Promise<void> {
  // Each situation is measured for ten seconds, so one minute of the match costs about half a
  // minute here. The still match comes first, before the others make it run on, and its layers are
  // not printed.
  const situations = { "nothing moves": { still: true }, match: {}, camera: { moving: true } };
  for (const [name, situation] of Object.entries(situations)) {
    const { costs, layers, longTasks } = await page.evaluate(
      ({ seconds, situation }) => window.preview.measure(window.match, seconds, situation),
      { seconds: MEASURED_SECONDS, situation },
    );
    console.log(`Minute ${minute}, ${name}: ${longTasks} tasks of more than 50 ms`);
    console.table(costs);
    if (!("still" in situation)) console.table(rounded(layers));
  }
}

/**
 * Cuts the times to two decimals for the table, and turns them back into numbers: 1.2345 becomes
 * 1.23.
 */
function rounded(layers: Record<string, LayerCost>) {
  return Object.fromEntries(
    Object.entries(layers).map(([name, cost]) => [
      name,
      Object.fromEntries(Object.entries(cost).map(([kind, ms]) => [kind, Number(ms.toFixed(2))])),
    ]),
  );
}

/**
 * The comparison is negated so that it also catches NaN, for which each comparison is false: "1,x"
 * is refused just like "-1". Zero is allowed, since a zoom of 0 means the whole map.
 */
function numbers(option: string, text: string, separator = ","): number[] {
  const found = text.split(separator).map(Number);
  if (found.some((number) => !(number >= 0))) {
    throw new InputError(`--${option}: "${text}" is not a list of numbers`);
  }
  return found;
}

await runProgram(preview);
