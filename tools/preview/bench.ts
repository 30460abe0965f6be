/*
 * Measures what a running match costs the thread of the page. One match is created in a browser
 * page and played to the chosen minute, and then each situation is measured several times, with
 * the best run printed as a table. All situations use that same match one after another, so each
 * begins with the state the previous one left.
 */
import { GameMapType } from "../../src/protocol/maps";
import { readArguments, readCount, runProgram } from "../commandLine";
import { localMaps } from "../match/localMaps";
import { newMatch } from "../match/options";
import { withPage } from "./openPage";
import type {} from "./page";
import { type Spread, spread } from "./spread";
import { type ThreadTimes, watchThread } from "./threadTimes";

const usage = `npm run -s bench -- page [--minute N] [--runs N] [--seconds N]

Plays a match of 400 bots on the page up to a minute. Then it tells what each picture and each
tick cost the thread of the page, in milliseconds, and how many pixels were copied for a picture.
Nothing is really drawn meanwhile, since a machine without a graphics card draws in software.
Of several runs, the best one counts.`;

/**
 * Ten ticks a second, so the default of 10 minutes plays up to tick 6000 before measuring.
 */
const TICKS_PER_MINUTE = 600;
/** The fires of the last bombs burn for six seconds. */
const CALM_MS = 8000;

/**
 * The names appear in the output, and the objects go to `measure` in the page as they are. The
 * presence of `still`, not its value, decides whether a run waits first.
 */
const situations = {
  "nothing moves": { still: true, drawing: false },
  "the match goes on": { drawing: false },
  "the camera moves": { moving: true, drawing: false },
};

async function bench(): Promise<void> {
  const { values } = readArguments({
    allowPositionals: true,
    options: {
      minute: { type: "string", default: "10" },
      runs: { type: "string", default: "3" },
      seconds: { type: "string", default: "10" },
      help: { type: "boolean" },
    },
  });
  if (values.help) {
    console.log(usage);
    return;
  }
  const minute = readCount("minute", values.minute);
  const runs = readCount("runs", values.runs);
  const seconds = readCount("seconds", values.seconds);
  await localMaps(GameMapType.World);
  // The game ID and the creation time are fixed, so each call of the program starts from the same
  // information.
  const startInfo = {
    ...newMatch({ map: GameMapType.World, bots: "400", "game-id": "benchAAA" }),
    lobbyCreatedAt: 0,
    players: [{ clientID: "client01", username: "Player" }],
    aiControlledClientIDs: ["client01"],
  };
  await withPage({ width: 1366, height: 768 }, async (page) => {
    // This function runs inside the page and cannot see variables from here, so its values come in
    // as an argument. The match stays on `window` for the measurements below, and only a number
    // travels back.
    const bytes = await page.evaluate(
      async ({ info, tick }) => {
        window.match = await window.preview.MatchPreview.create(info);
        await window.match.playTo(tick);
        const { game } = window.match;
        return window.preview.sizeOfPicture(window.match) / (game.width() * game.height());
      },
      { info: startInfo, tick: minute * TICKS_PER_MINUTE },
    );
    console.log(`Canvases and buffers: ${bytes.toFixed(1)} bytes for each tile`);
    for (const [name, situation] of Object.entries(situations)) {
      const measured: (ThreadTimes & { pixels: Spread })[] = [];
      while (measured.length < runs) {
        // Waits before every run of this situation, outside `watchThread`, so the pause does not
        // count towards the times.
        if ("still" in situation) await page.waitForTimeout(CALM_MS);
        // `watchThread` gives back only the times, so the callback hands over the pixel figures
        // through this variable.
        let pixels = spread([]);
        const times = await watchThread(page, async () => {
          const { costs } = await page.evaluate(
            ({ seconds, situation }) => window.preview.measure(window.match, seconds, situation),
            { seconds, situation },
          );
          pixels = costs.pixels;
        });
        measured.push({ ...times, pixels });
      }
      console.log(`\nWhile ${name}:`);
      console.table(best(measured));
    }
  });
}

function best<Run extends ThreadTimes>(runs: readonly Run[]): Run {
  // The run with the lowest 95th percentile of frame time wins, and the earlier one on a tie: of
  // 9, 7 and 7 it is the second. `reduce` has no start value here and throws on an empty list, so
  // at least one run is needed.
  return runs.reduce((one, other) => (one.frame.p95 <= other.frame.p95 ? one : other));
}

await runProgram(bench);
