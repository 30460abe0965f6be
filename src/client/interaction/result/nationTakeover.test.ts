/*
 * Checks which nations a defeated player is offered, what they cost and how an open list changes.
 * The offer cases build a one-row match from a string, let another player conquer the viewer's
 * land and read the result as id and cost. The list case needs no match and feeds stub offers
 * straight to updateOffers.
 */
import { describe, expect, test, vi } from "vitest";
import { takeoverPrice } from "../../../protocol/lobby/takeover";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import { Difficulty, GameType, PlayerType } from "../../../protocol/vocabulary";
import { pageMatch } from "../../render/testing/pageMatch";
import { type NationOffer, nationOffers, updateOffers } from "./nationTakeover";

describe("the nations that a dead player can take over", () => {
  const { Human, Nation, Bot } = PlayerType;
  const paid: Partial<GameConfig> = {
    gameType: GameType.Public,
    entryFee: 100,
    nations: "default",
  };

  function offers(land: string, config: Partial<GameConfig> = paid, pendingTurns = 1) {
    const names = ["me", "ally", "foe", "nation", "other", "bot"] as const;
    const types = [Human, Human, Human, Nation, Nation, Bot];
    const players = Object.fromEntries(names.map((name, i) => [name, { type: types[i] }]));
    const { players: all, match, advance } = pageMatch({ map: [land], config, players }, "me");
    // The player must have spawned and then lost all land, or nothing is offered. The tiles are
    // copied first because each conquest takes one away while the loop runs.
    advance(() => {
      all.me.setSpawnTile(0);
      for (const tile of [...all.me.tiles()]) all.ally.conquer(tile);
    });
    vi.spyOn(match.game, "pendingTurns").mockReturnValue(pendingTurns);
    return nationOffers(match.game).map(({ nation, cost }) => `${nation.id()} ${cost}`);
  }

  // In the first row, ally ends with 6 of 16 tiles after taking the player's one; nation has 2 and
  // other 4, so both are offered. In the second, ally, nation and other tie at 3, and some land
  // must be strictly larger. In the third, nation has 4 of 13, about 0.31 and under the limit of
  // 0.35, while other leads with 6.
  test.each([
    ["all except the largest", "maaaaafffnnoooob", paid, 2],
    ["none that is as large as the largest player", "maafnnnooob", paid, 0],
    ["none with too large a share of the land", "mafnnnnoooooo", paid, 1],
    ["none if only one human is left", "maaaaannoo", paid, 0],
    ["none in a match without an entry fee", "maaaaafffnnoooob", { ...paid, entryFee: 0 }, 0],
  ])("are %s", (_, land, config, count) => {
    expect(offers(land, config)).toHaveLength(count);
  });

  test("are none while the page is far behind the match", () => {
    expect(offers("maaaaafffnnoooob", paid, 2000)).toEqual([]);
  });

  test("keep their places while the list is open", () => {
    const offer = (name: string) =>
      ({ nation: { id: () => name }, difficulty: Difficulty.Easy, cost: 100 }) as NationOffer;
    let listed = updateOffers([], [offer("a"), offer("b"), offer("c")]);
    // Setting a key that a Map already holds keeps its position, so a and c stay put, b remains as
    // unavailable and d goes last.
    listed = updateOffers(listed, [offer("d"), offer("c"), offer("a")]);
    const rows = listed.map(({ nation, isAvailable }) => [nation.id(), isAvailable]);
    expect(rows).toEqual([
      ["a", true],
      ["b", false],
      ["c", true],
      ["d", true],
    ]);
    expect(updateOffers(listed, [])).toEqual([]);
  });

  test("cost more at a higher difficulty", () => {
    expect(takeoverPrice(100, Difficulty.Hard)).toBe(1000);
    expect(offers("maaaaafffnnoooob")).toEqual(["nation 200", "other 500"]);
  });
});
