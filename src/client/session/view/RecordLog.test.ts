/*
 * Checks that readers of a `RecordLog` are independent of each other and learn when ticks were
 * dropped.
 */
import { expect, it } from "vitest";
import { type GameUpdates, GameUpdateType } from "../../../protocol/match/gameUpdates";
import { RecordLog } from "./RecordLog";

/**
 * The values of a numeric enum include its names, so only the numbers are kept as kinds.
 */
function updates(records: Partial<GameUpdates> = {}): GameUpdates {
  const kinds = Object.values(GameUpdateType).filter((kind) => typeof kind === "number");
  return { ...Object.fromEntries(kinds.map((kind) => [kind, []])), ...records } as GameUpdates;
}

const paused = updates({
  [GameUpdateType.GamePaused]: [{ type: GameUpdateType.GamePaused, paused: true }],
});

it("returns each record once to every reader", () => {
  const log = new RecordLog();
  const [often, seldom] = [log.createReader(), log.createReader()];
  const ticksOf = (read: typeof often) => read().ticks.map(({ tick }) => tick);
  log.append(1, paused);
  log.append(2, updates());
  expect(ticksOf(often)).toEqual([1]);
  log.append(3, paused);
  expect([ticksOf(often), ticksOf(often)]).toEqual([[3], []]);
  expect(ticksOf(seldom)).toEqual([1, 3]);

  // Together with ticks 1 and 3, 9998 ticks are logged. Dropping 1024 at each length of 2048
  // removes 8192 and leaves 1806.
  for (let tick = 4; tick < 10_000; tick++) log.append(tick, paused);
  const { ticks, fellBehind } = seldom();
  expect([ticks.at(-1)?.tick, ticks.length < 2048, fellBehind]).toEqual([9999, true, true]);
  expect([seldom().fellBehind, log.createReader()().fellBehind]).toEqual([false, true]);
});
