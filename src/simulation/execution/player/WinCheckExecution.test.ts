/*
 * Checks when `WinCheckExecution` declares a winner: by share of land, by time, by a lost
 * connection or for a team. The shared map makes shares easy to count, and `wins` returns the win
 * updates from a run of ticks, so an empty list means that the match goes on.
 */
import { describe, expect, it, vi } from "vitest";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { GameMode, PlayerType, RankedType, TeamName } from "../../../protocol/vocabulary";
import { testGame } from "../../testing/testGame";
import { WinCheckExecution } from "./WinCheckExecution";

vi.spyOn(console, "log").mockImplementation(() => {});

const ranked: Partial<GameConfig> = { rankedType: RankedType.OneVOne };

/** A map of a hundred land tiles, so that a tile is one per cent. */
function match(config: Partial<GameConfig> = {}) {
  // Ten such rows give red 80 tiles and blue 10, and leave 10 unowned. The machine starts without
  // land.
  const row = "rrrrrrrr.b";
  const all = testGame({
    map: Array.from({ length: 10 }, () => row),
    players: { red: { team: "Red" }, blue: { team: "Blue" }, machine: { type: PlayerType.Bot } },
    config,
  });
  all.begin(new WinCheckExecution());
  return { ...all, wins: (ticks = 10) => all.tick(ticks)[GameUpdateType.Win] };
}

describe("the winner of a free-for-all", () => {
  it("owns more than 80 % of the land without fallout", () => {
    const { game, players, wins } = match();
    expect(wins()).toEqual([]);
    // Exactly 80 of 100 tiles was not enough. Fallout on one unowned tile leaves 99 that count,
    // and 80 / 99 is about 80.8 %.
    game.setFallout(8, true);
    const [win, ...others] = wins(30);
    expect(others).toEqual([]);
    expect(win.winner).toEqual(["player", "red-client"]);
    // The fallback of 1 makes a missing end tick fail.
    expect((win.gameEndTick ?? 1) % 10).toBe(0);
    expect(win.allPlayersStats["blue-client"]).toEqual({
      finalTiles: 10,
      playerType: PlayerType.Human,
    });
    expect(game.getWinner()).toBe(players.red);
  });

  it("has the most land when the match time is over", () => {
    const { game, players, wins } = match({ maxTimerValue: 1 });
    // With 79 tiles red cannot win by share, so only the time can decide.
    players.red.relinquish(0);
    expect(wins(700 - game.ticks())).toEqual([]);
    expect(wins(1)).toMatchObject([{ gameEndTick: 700 }]);
  });

  it("has the most land at the hard time limit", () => {
    const { game, players } = match();
    players.red.relinquish(0);
    const check = new WinCheckExecution();
    check.init(game);
    // The clock is mocked to avoid running all these ticks. The null check at the start of the
    // second pass shows that 102,090 was still too early.
    for (const ticks of [102_090, 102_100]) {
      expect(game.getWinner()).toBeNull();
      vi.spyOn(game, "ticks").mockReturnValue(ticks);
      check.tick(ticks);
    }
    expect(game.getWinner()).toBe(players.red);
  });

  it("is the player who stays connected in a duel", () => {
    const { players, wins } = match(ranked);
    expect(wins()).toEqual([]);
    players.red.markDisconnected(true);
    const [win] = wins();
    expect(win.winner).toEqual(["player", "blue-client"]);
    // This win carries no end tick, unlike those by land or time.
    expect(win.gameEndTick).toBeUndefined();
  });
});

describe("the winner of a team match", () => {
  it("is never the team of the bots", () => {
    const { game, players, wins } = match({ gameMode: GameMode.Team, playerTeams: 2 });
    game.forEachTile((tile) => players.machine.conquer(tile));
    expect(players.machine.team()).toBe(TeamName.Bot);
    expect(wins(20)).toEqual([]);
    // Blue gets tiles 0 to 94, exactly 95 %, which is not yet enough. Tile 95 then makes it 96.
    game.forEachTile((tile) => (tile < 95 ? players.blue : players.machine).conquer(tile));
    expect(wins(20)).toEqual([]);
    players.red.conquer(99);
    players.blue.conquer(95);
    expect(wins(20)).toMatchObject([{ winner: ["team", "Blue", "blue-client"] }]);
  });
});
