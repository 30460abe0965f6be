/*
 * Checks which settings, players and lobby data the schemas let through. Each test starts from
 * valid data and changes one thing, so the result depends on that change alone. Lists of accepted
 * and refused values sit on both sides of a limit where there is one.
 */
import { expect, test } from "vitest";
import { LobbyInfoSchema } from "../connection/lobby";
import { GameMapType } from "../maps";
import { Difficulty, GameMapSize, GameMode, GameType } from "../vocabulary";
import { type GameConfig, GameConfigSchema } from "./gameConfig";
import { GameStartInfoSchema } from "./gameStart";

const config: GameConfig = {
  gameMap: GameMapType.World,
  difficulty: Difficulty.Medium,
  donateGold: false,
  donateTroops: false,
  gameType: GameType.Private,
  gameMode: GameMode.FFA,
  gameMapSize: GameMapSize.Normal,
  nations: "default",
  bots: 400,
  infiniteGold: false,
  infiniteTroops: false,
  instantBuild: false,
  randomSpawn: false,
};

const uuid = "7b0f5a3e-2f0c-4f5e-9d55-0a1b2c3d4e5f";

// Each row has a field, the values it accepts and the values it refuses. Map names are the enum's
// values, not its member names, and limits such as 400 bots are themselves allowed.
test.each<[keyof GameConfig, unknown[], unknown[]]>([
  ["gameMap", ["Gulf of St. Lawrence"], ["world", "GulfOfStLawrence"]],
  ["nations", [1, 400, "disabled"], [0, 401, 1.5, "all"]],
  ["bots", [0, 400], [-1, 401, 0.5]],
  ["waterNukes", [null, true, undefined], ["true"]],
  ["maxTimerValue", [1, 120], [0, 121]],
  ["playerTeams", [2, "Duos", "Humans Vs Nations"], [0, 1, 2.5, 1e9, "Fives"]],
  ["goldMultiplier", [0.1, 1000], [0.09, 1001, Number.POSITIVE_INFINITY, Number.NaN]],
  ["startingGold", [0, 1e9], [1e9 + 1]],
  ["maxPlayers", [50], [Number.POSITIVE_INFINITY]],
  ["housePrizePoolBonus", [10_000], [10_001]],
  ["allowedPersistentIds", [[uuid]], [["somebody"]]],
  ["disabledUnits", [["MIRV"]], [["Castle"]]],
])("%s accepts only valid values", (field, valid, invalid) => {
  const accepts = (value: unknown) =>
    GameConfigSchema.safeParse({ ...config, [field]: value }).success;
  // Filtering leaves only the values with the wrong result, so a failure names them.
  expect(valid.filter((value) => !accepts(value))).toEqual([]);
  expect(invalid.filter(accepts)).toEqual([]);
});

/**
 * `changes` comes last, so it can replace a default such as the empty player list.
 */
const start = (changes: object) =>
  GameStartInfoSchema.safeParse({
    gameID: "game0001",
    lobbyCreatedAt: 0,
    config,
    players: [],
    ...changes,
  }).success;

test("player names can have letters of any script", () => {
  const accepts = (username: string) => start({ players: [{ clientID: "client01", username }] });
  // 27 letters are exactly the maximum.
  const valid = ["[AB] Zoë 2", "ک".repeat(27), "a_b", "七七七"];
  // Two emojis have a length of 4 in UTF-16, enough for the minimum of 3, so it is the character
  // pattern that refuses them. The same pattern allows a space but no line break.
  const invalid = ["ab", "a".repeat(28), "a-b-c", "hey!", "a\nb", "<b>", "😀😀"];
  expect(valid.filter((name) => !accepts(name))).toEqual([]);
  expect(invalid.filter(accepts)).toEqual([]);
});

test("a start with an unknown difficulty or an invalid tutorial key is refused", () => {
  expect(start({ nationDifficultyTiers: { nation01: "Hard" }, tutorial: { key: "core" } })).toBe(
    true,
  );
  expect(start({ nationDifficultyTiers: { nation01: "Brutal" } })).toBe(false);
  // Nation ids need exactly 8 characters, and `nation` has 6.
  expect(start({ nationDifficultyTiers: { nation: "Hard" } })).toBe(false);
  expect(start({ tutorial: { key: "" } })).toBe(false);
  expect(start({ tutorial: { key: "a".repeat(33) } })).toBe(false);
});

test("null fields of a lobby count as absent", () => {
  const lobby = { gameID: "game0001", serverTime: 5 };
  // `toStrictEqual` also fails on keys that are present but undefined, so the null fields must be
  // gone completely.
  expect(
    LobbyInfoSchema.parse({ ...lobby, lobbyCreatorClientID: null, startsAt: null }),
  ).toStrictEqual(lobby);
  // A required field gets no such exception: null is refused there.
  expect(LobbyInfoSchema.safeParse({ ...lobby, serverTime: null }).success).toBe(false);
});
