/*
 * Checks which players `GameRankingSummary` keeps, how it splits names and clan tags, and how it
 * scores, orders and marks winners. The records pass through the real schema, so the amounts are
 * written as strings and reach the summary as it expects them. The players below are built so that
 * two of them tie on every score.
 */
import { expect, test } from "vitest";
import { type GameRecord, GameRecordSchema } from "../../../protocol/match/gameRecordSchema";
import { GameRankingSummary } from "./GameRankingSummary";
import { type RankType, rankTypes } from "./rankTypes";

/**
 * The summary reads none of these settings, so both tests share them.
 */
const config = {
  gameMap: "World",
  gameMapSize: "Normal",
  gameType: "Public",
  gameMode: "Team",
  difficulty: "Easy",
  bots: 0,
  nations: "disabled",
  infiniteGold: false,
  infiniteTroops: false,
  instantBuild: false,
  randomSpawn: false,
  donateGold: true,
  donateTroops: true,
};

/**
 * The duration of 600 seconds equals 6000 ticks, which the "Lifetime" score is measured against.
 */
function recordOf(players: object[], winner?: string[]): GameRecord {
  const info = { gameID: "aaaaaaaa", config, players, winner, num_turns: 0, duration: 600 };
  const times = { lobbyCreatedAt: 0, lobbyFillTime: 0, start: 0, end: 600_000 };
  return GameRecordSchema.parse({ info: { ...info, ...times }, version: "v0.0.2", turns: [] });
}

/**
 * Every position holds a different amount, so reading the wrong one changes the score. Death at
 * tick 3000 gives 3000 / 600 * 10 = 50 percent, and bots count 3 + 4 = 7. The 80 under `mirvw`
 * must not show up in any score.
 */
const fallen = {
  clientID: "fallen11",
  username: "[AB] Grey Fox",
  clanTag: "AB",
  stats: {
    killedAt: "3000",
    conquests: ["2", "3", "4"],
    gold: ["1", "10", "100", "1000", "10000", "100000"],
    bombs: { abomb: ["5", "4"], hbomb: ["6"], mirv: ["7"], mirvw: ["80"] },
  },
};
/**
 * Has no `clanTag`, so the bracketed part stays in the username. The stats equal those of the
 * fallen player, which leaves only the winner's bonus to decide their order.
 */
const winner = { clientID: "winner11", username: "[AB] Red Fox", stats: { ...fallen.stats } };
/**
 * An empty list of conquests is enough to count as having taken part. All scores are 0 except
 * "Lifetime", which is 100 without a death.
 */
const survivor = { clientID: "surviv11", username: "Blue Fox", stats: { conquests: [] } };
/**
 * Gold alone does not count as taking part, so this player must be left out.
 */
const idle = { clientID: "idleidle", username: "Pale Fox", stats: { gold: ["9"] } };

test("ranks the players who took part by every rank type", () => {
  // The team's name in second place is not a client id, and "nobody11" matches no player. Neither
  // may add anyone to the ranking.
  const record = recordOf(
    [fallen, survivor, idle, { ...idle, stats: undefined }, winner],
    ["team", "Red", "winner11", "nobody11"],
  );
  const ranking = new GameRankingSummary(record);
  expect(ranking.allPlayers.map(({ username, tag }) => [username, tag])).toEqual([
    ["Grey Fox", "AB"],
    ["Blue Fox", undefined],
    ["[AB] Red Fox", undefined],
  ]);

  // The scores expected in second place. That is the fallen player, or the winner for "Lifetime",
  // where the survivor leads; both have the same numbers.
  const scores: Record<RankType, number> = {
    ConquestHumans: 2,
    ConquestBots: 7,
    Atoms: 5,
    Hydros: 6,
    MIRV: 7,
    TotalGold: 111_111,
    StolenGold: 1000,
    NavalTrade: 100,
    TrainTrade: 110_000,
    ConqueredGold: 10,
    Lifetime: 50,
  };
  for (const type of rankTypes) {
    const [first, second, last] = ranking.sortedBy(type);
    expect(ranking.score(second, type), type).toBe(scores[type]);
    // The winner ranks before a player with the same score.
    if (type === "Lifetime") expect(first.id).toBe("surviv11");
    else expect([first.id, last.id]).toEqual(["winner11", "surviv11"]);
  }
});

// A single player's win marks that player. A nation's win or a match without a result marks
// nobody.
test.each([
  [["player", "fallen11"], ["fallen11"]],
  [["nation", "Persia"], []],
  [undefined, []],
])("knows the winners of %j", (result, ids) => {
  const { allPlayers } = new GameRankingSummary(recordOf([fallen, winner], result));
  expect(allPlayers.filter((player) => player.winner).map(({ id }) => id)).toEqual(ids);
});
