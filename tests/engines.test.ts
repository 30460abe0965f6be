/*
 * Records one match in this process with a digest of the game's state at a fixed interval, then
 * plays its turns again in other JavaScript engines and in batches, and expects the same digests.
 * The recording in `beforeAll` serves all cases, so it is made only once.
 */
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { digestState, type MatchDigest } from "../tools/engines/digestState";
import { type Playing, PortableMatch } from "../tools/engines/PortableMatch";
import { recordMatch } from "../tools/engines/recordMatch";
import { findProgram } from "./programs";

/**
 * Digests are taken at the ticks 1, 251, 501 and so on. As 6001 = 24 × 250 + 1, the last one can
 * fall on the end of the match.
 */
const TICKS = 6001;
const DIGEST_PERIOD = 250;

describe("one match", () => {
  const digests: MatchDigest[] = [];
  let match: PortableMatch;

  beforeAll(async () => {
    const { startInfo, log, game } = await recordMatch(TICKS, ({ game }) => {
      if ((game.ticks() - 1) % DIGEST_PERIOD === 0) digests.push(digestState(game));
    });
    match = await PortableMatch.pack({ startInfo, turns: log.turns });

    // Or it would show little.
    const bombs = Object.values(game.stats().stats()).map((player) => player.bombs ?? {});
    for (const kind of ["abomb", "hbomb", "mirvw"] as const) {
      expect(bombs.some((landed) => (landed[kind]?.[1] ?? 0n) > 0n)).toBe(true);
    }
    expect(game.waterGraphVersion()).toBeGreaterThan(10);
  }, 300_000);
  // `match` is unset if the recording has failed.
  afterAll(() => match?.remove());

  const spiderMonkey = findProgram({ names: ["js102"], debianPackage: "libmozjs-102-dev" });
  const javaScriptCore = findProgram({
    names: ["jsc"],
    debianPackage: "libjavascriptcoregtk-4.0-bin",
  });
  const cases: [string, string | null, Playing][] = [
    ["in SpiderMonkey", spiderMonkey, {}],
    ["in JavaScriptCore", javaScriptCore, {}],
    [
      "in batches of 4 with questions in between",
      process.execPath,
      { batch: 4, withQuestions: true },
    ],
    ["in batches of 16 after another match", process.execPath, { batch: 16, ticksBefore: 300 }],
  ];
  for (const [name, engine, playing] of cases) {
    // An engine that is not installed skips its case, so `engine!` below is never null.
    const test = engine === null ? it.skip : it.concurrent;
    test(`is the same ${name}`, async () => {
      const digest = { from: 0, every: DIGEST_PERIOD };
      expect(await match.digests(engine!, { ...playing, digest })).toEqual(digests);
    }, 300_000);
  }
});
