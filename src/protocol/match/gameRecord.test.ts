/*
 * Builds records from one small finished match and checks them in both directions:
 * `buildGameRecord` drops the empty turns, and `fillTurnGaps` restores them from the turn numbers
 * and `num_turns`. The schema tests then damage a valid record one part at a time, so that a
 * refusal can only come from that part. The last test covers the random ids that such records
 * contain.
 */
import { expect, test } from "vitest";
import { generateID } from "../generateID";
import { GameMapType } from "../maps";
import { Difficulty, GameMapSize, GameMode, GameType } from "../vocabulary";
import { buildGameRecord, type FinishedMatch, fillTurnGaps } from "./gameRecord";
import { GameRecordSchema } from "./gameRecordSchema";
import type { Turn } from "./intents";

/**
 * The shared base, which the tests spread and never change. It lasts 1999 ms, which rounds down to
 * a duration of 1 second.
 */
const match: FinishedMatch = {
  gameID: "game0001",
  config: {
    gameMap: GameMapType.World,
    difficulty: Difficulty.Easy,
    donateGold: false,
    donateTroops: false,
    gameType: GameType.Singleplayer,
    gameMode: GameMode.FFA,
    gameMapSize: GameMapSize.Compact,
    nations: "disabled",
    bots: 0,
    infiniteGold: false,
    infiniteTroops: false,
    instantBuild: false,
    randomSpawn: false,
  },
  players: [{ clientID: "client01", username: "Zoë", persistentID: "x", stats: { gold: [1n] } }],
  start: 5000,
  end: 6999,
  turns: [],
};

const empty = (turnNumber: number): Turn => ({ turnNumber, intents: [] });
const spawn: Turn = {
  turnNumber: 1,
  intents: [{ type: "spawn", tile: 1, clientID: "client01" }],
};

test("a record has no empty turns, and fillTurnGaps adds them again", () => {
  // A hash of 0 is still a number, so turn 3 stays in the record, while the null hash of turn 2
  // doesn't save it.
  const hashed = { ...empty(3), hash: 0 };
  const turns = [empty(0), spawn, { ...empty(2), hash: null }, hashed, empty(4)];
  const record = buildGameRecord({ ...match, turns });
  expect(record.turns).toEqual([spawn, hashed]);
  expect(record.info).toMatchObject({ num_turns: 5, duration: 1 });
  // `fillTurnGaps` changes the record that it gets, so the shortened turns must be checked before
  // this call. Turn 4 comes back only because `num_turns` is 5.
  expect(fillTurnGaps(record).turns).toEqual([empty(0), spawn, empty(2), hashed, empty(4)]);
});

test("the lobby's fill time is never negative", () => {
  const fillTime = (lobbyCreatedAt?: number) => {
    const { info } = buildGameRecord({ ...match, lobbyCreatedAt });
    return [info.lobbyCreatedAt, info.lobbyFillTime];
  };
  // Without a creation time the start, 5000, is used. A lobby created at 9000 would give -4000,
  // which becomes 0, but its creation time stays as it is.
  expect([fillTime(), fillTime(4000), fillTime(9000)]).toEqual([
    [5000, 0],
    [4000, 1000],
    [9000, 0],
  ]);
});

test("a record with too many turns or wrong turn numbers is refused", () => {
  const record = buildGameRecord({ ...match, turns: [empty(0), spawn] });
  expect(GameRecordSchema.parse(record)).toEqual(record);
  const accepts = (num_turns: number, turns: Turn[]) =>
    GameRecordSchema.safeParse({ ...record, info: { ...record.info, num_turns }, turns }).success;
  expect(accepts(2 ** 50, [])).toBe(false);
  // Each turn number must be below the next one, and the last below `num_turns`. Here 2 ** 50
  // isn't below 2, and in the next case 1 isn't below 1.
  expect(accepts(2, [{ ...spawn, turnNumber: 2 ** 50 }])).toBe(false);
  expect(accepts(2, [spawn, spawn])).toBe(false);
});

test("a list with many invalid entries causes only one error", () => {
  const record = buildGameRecord({ ...match, turns: [spawn] });
  const zeros = new Array(1000).fill(0);
  // `turns` is taken out because it belongs to the record itself; all other fields replace those
  // in `info`.
  const issuesOf = ({ turns = record.turns, ...info }: { turns?: unknown; players?: unknown }) =>
    GameRecordSchema.safeParse({ ...record, info: { ...record.info, ...info }, turns }).error
      ?.issues;
  expect(issuesOf({ turns: zeros })).toHaveLength(1);
  expect(issuesOf({ turns: [{ ...spawn, intents: zeros }] })).toHaveLength(1);
  expect(issuesOf({ players: zeros })).toHaveLength(1);
});

test("ids use every character of the alphabet, and no other", () => {
  // 8000 random characters from an alphabet of 58 make it practically impossible that one is
  // missing by chance.
  const characters = new Set(Array.from({ length: 1000 }, generateID).join(""));
  expect([...characters].sort().join("")).toBe(
    "123456789ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz",
  );
  expect(generateID()).toHaveLength(8);
});
