/*
 * Runs real attacks in a small simulated match and checks which of them `findFights` reports to
 * red. Land attacks and boats are tested separately, and the size of a counterattack is checked on
 * a reported attack.
 */
import { expect, it } from "vitest";
import { PlayerType } from "../../../protocol/vocabulary";
import { AttackExecution } from "../../../simulation/execution/attack/AttackExecution";
import { TransportShipExecution } from "../../../simulation/execution/naval/TransportShipExecution";
import { drawRows } from "../../../simulation/testing/drawnMaps";
import { pageMatch } from "../../render/testing/pageMatch";
import { findFights, retaliationTroops } from "./fights";
import { IncomingBoats } from "./IncomingBoats";

/** Three players have land in the west. A sea separates them from the fourth in the east. */
function war() {
  // One letter per line of the map: blue, red and nation each own four lines of the ten western
  // columns. Columns 10 to 29 are sea, and the rest is green's.
  const owners = "bbbbrrrrnnnn";
  const map = drawRows(40, 12, (x, y) => (x < 10 ? owners[y] : x < 30 ? "~" : "g"));
  const { match, players, game, advance } = pageMatch(
    {
      map,
      players: {
        red: { troops: 10_000 },
        blue: { type: PlayerType.Bot, troops: 10_000 },
        nation: { type: PlayerType.Nation, troops: 10_000 },
        green: { troops: 10_000 },
      },
    },
    "red",
  );
  // All calls of `find` share this object, because it remembers boats between calls.
  const invasions = new IncomingBoats(match.game);
  return { match, players, game, advance, find: () => findFights(match.game, invasions) };
}

it("lists attacks by land, except those of bots", () => {
  const { match, players, game, advance, find } = war();
  advance();
  expect(find()).toBeNull();
  advance(() => {
    game.addExecution(
      new AttackExecution(500, players.blue, "red"),
      new AttackExecution(5000, players.nation, "red"),
    );
  });
  advance();
  const fights = find();
  expect(fights?.incomingAttacks.map(({ attackerID }) => attackerID)).toEqual([
    players.nation.smallID(),
  ]);

  const [attack] = fights?.incomingAttacks ?? [];
  const me = match.game.myPlayer();
  if (!me) throw new Error("nobody plays");
  // A copy with other troops tests both limits: 500 is below the allowed share and stays, while a
  // million is cut to a fifth of red's troops.
  const answer = (troops: number) => retaliationTroops({ ...attack, troops }, me, match.uiState);
  expect([answer(500), answer(1e6)]).toEqual([500, 0.2 * me.troops()]);
});

it("finds a boat that set out between two calls, until the boat is gone", () => {
  const { players, game, advance, find } = war();
  const invade = () =>
    game.addExecution(new TransportShipExecution(players.green, game.ref(9, 5), 1000));
  // The target tile is red's, next to the sea. No `find` runs until three ticks later, so the boat
  // must still be found from the earlier ticks.
  advance(invade);
  for (let i = 0; i < 3; i++) advance();
  expect(find()?.incomingBoats.map((boat) => boat.troops())).toEqual([1000]);
  for (let i = 0; i < 30; i++) advance();
  // `find` returns null if no other fight is left either.
  expect(find()?.incomingBoats ?? []).toEqual([]);
});
