/*
 * Records one match in this process and checks that replays of it, in other JavaScript engines and
 * in other ways, reach the same states. The setup fills the shared digests, script and packed
 * match once, and the concurrent tests only read them. Each replay takes digests at the same
 * interval as the recording, so the two lists can be compared whole. One more test checks the tool
 * that finds the first difference, with two short copies of the match.
 */
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { IntentSchema } from "../../src/protocol/match/intents";
import { digestState, type MatchDigest } from "../../tools/engines/digestState";
import { firstDifference } from "../../tools/engines/firstDifference";
import { otherWays, type Playing, PortableMatch } from "../../tools/engines/PortableMatch";
import { recordMatch } from "../../tools/engines/recordMatch";
import type { MatchScript } from "../../tools/match/runMatch";
import { findProgram, programs } from "../programs";

/**
 * Digests are taken when ticks() is 1, 251, 501 and so on. 6001 is 24 × 250 + 1, so the last tick
 * falls on the same grid.
 */
const TICKS = 6001;
const DIGEST_PERIOD = 250;

describe("one match", () => {
  const digests: MatchDigest[] = [];
  let record: MatchScript;
  let match: PortableMatch;

  beforeAll(async () => {
    const { startInfo, log, game } = await recordMatch(TICKS, ({ game }) => {
      if ((game.ticks() - 1) % DIGEST_PERIOD === 0) digests.push(digestState(game));
    });
    record = { startInfo, turns: log.turns };
    match = await PortableMatch.pack(record);

    // The comparison is only useful if bombs of all kinds land and the water changes.
    const bombs = Object.values(game.stats().stats()).map((player) => player.bombs ?? {});
    for (const kind of ["abomb", "hbomb", "mirvw"] as const) {
      expect(bombs.some((landed) => (landed[kind]?.[1] ?? 0n) > 0n)).toBe(true);
    }
    expect(game.waterGraphVersion()).toBeGreaterThan(10);
    // It must also have every order, except those of the host and the server.
    const given = new Set(log.turns.flatMap(({ intents }) => intents.map(({ type }) => type)));
    const others = ["mark_disconnected", "kick_player", "toggle_pause", "update_game_config"];
    const types = IntentSchema.options.map(({ shape }) => shape.type.value);
    // The filter keeps the order of the schema and toEqual compares order as well, so a new or
    // moved intent type there also changes this list.
    expect(types.filter((type) => !given.has(type))).toEqual(others);
  }, 300_000);
  // The match is undefined if the setup failed before packing it.
  afterAll(() => match?.remove());

  it("reports the first tick and value that differ between two runs", async () => {
    const turns = record.turns!.slice(0, 101);
    // The turn itself stays, only without its intents, so that both runs have the same number of
    // turns and first differ at tick 5.
    const without5 = turns.map((turn) => (turn.turnNumber === 5 ? { ...turn, intents: [] } : turn));
    const [one, two] = await Promise.all(
      [turns, without5].map((turns) => PortableMatch.pack({ ...record, turns })),
    );
    const difference = await firstDifference(
      { name: "all intents", match: one, engine: process.execPath },
      { name: "one less", match: two, engine: process.execPath },
    ).finally(() => Promise.all([one.remove(), two.remove()]));
    expect(difference).toMatch(
      /^The first difference is at tick 5:\n {2}all intents: .*SpawnExecution.*\n {2}one less: /,
    );
  });

  const spiderMonkey = findProgram(programs.spiderMonkey);
  const javaScriptCore = findProgram(programs.javaScriptCore);
  const cases: [string, string | null, Playing][] = [
    ["in SpiderMonkey", spiderMonkey, {}],
    ["in JavaScriptCore", javaScriptCore, {}],
  ];
  for (const [name, playing] of Object.entries(otherWays)) {
    cases.push([name, process.execPath, playing]);
  }
  for (const [name, engine, playing] of cases) {
    // The cases are built while tests are collected, before the setup has run, so the match may
    // only be used inside the test body. An engine that was not found skips its test, so the body
    // never sees null.
    const test = engine === null ? it.skip : it.concurrent;
    test(`is the same ${name}`, async () => {
      const digest = { from: 0, every: DIGEST_PERIOD };
      expect(await match.digests(engine!, { ...playing, digest })).toEqual(digests);
    }, 300_000);
  }
});
