/*
 * Runs real matches of two players, reads them through an `EventFeed` and compares the resulting
 * lines. Simulation actions run inside `advance`, and the feed sees their records only at the next
 * `look`, so several ticks can pass between two updates. The tests cover addressing, the age of
 * income, the life of alliance prompts and the view of each side.
 */
import { afterEach, beforeEach, expect, it } from "vitest";
import { MessageType, UnitType } from "../../../protocol/vocabulary";
import type { Player } from "../../../simulation/model/Player";
import { stubPageTexts } from "../../foundation/testing/stubPageTexts";
import { pageMatch } from "../../render/testing/pageMatch";
import { EventFeed } from "./EventFeed";

let texts: ReturnType<typeof stubPageTexts>;
beforeEach(() => {
  // With these texts, a description is the key followed by its parameters, which lets the tests
  // check both without real translations.
  texts = stubPageTexts("debug", {});
});
afterEach(() => texts.remove());

function startFeed(me: "red" | "blue" = "red") {
  const page = pageMatch({ map: ["rrrbbb"], players: { red: {}, blue: {} } }, me);
  page.advance();
  const feed = new EventFeed(page.match);
  // The player is fetched again for each update, as the feed doesn't keep one itself.
  const look = () => feed.update(page.match.game.myPlayer());
  // Advances without updating the feed, so the records pile up until the next `look`.
  const pass = (ticks: number) => {
    for (let i = 0; i < ticks; i++) page.advance();
  };
  const descriptions = () =>
    feed.events.map(({ description }) => description.replace("events_display.", ""));
  return { ...page, feed, look, pass, descriptions };
}

it("shows all events between two updates, and each event once", () => {
  const { game, players, advance, look, pass, feed, descriptions } = startFeed();
  const { red, blue } = players;
  // Returns a function, so that the message is sent within the tick that `advance` runs. A null
  // recipient addresses everyone.
  const display = (gold: bigint, to: Player | null) => () =>
    game.displayMessage("events_display.x", MessageType.CHAT, to?.id() ?? null, gold, {
      name: "A & <b>",
    });
  advance(display(1n, red));
  const firstTick = game.ticks();
  advance(display(2n, null));
  advance(display(3n, blue));
  // The messages to red and to everyone count, the one to blue doesn't. The latest income that
  // concerns red is therefore 2 and not 3.
  expect(look()).toEqual({ lines: 2, gold: 2n });
  expect(look()).toEqual({ lines: 0, gold: undefined });
  advance(display(4n, red));
  // After 50 more ticks the income of 4 is too old to be shown, but its line still appears.
  pass(50);
  expect(look()).toEqual({ lines: 1, gold: undefined });
  expect(descriptions()).toEqual(Array(3).fill("x::name=A &#38; &#60;b&#62;"));
  // The line carries the tick of its event, although the feed was updated two ticks later.
  expect(feed.events[0].createdAt).toBe(firstTick);
});

it("translates the names of units", () => {
  const { players, advance, look, descriptions } = startFeed();
  const lose = (type: UnitType) => players.red.buildUnit(type, 0).delete();
  advance(() => [UnitType.City, UnitType.TransportShip].forEach(lose));
  look();
  expect(descriptions()).toEqual([
    "unit_destroyed::unit=unit_type.city",
    "unit_destroyed::unit=unit_type.boat",
  ]);
});

it("keeps an alliance request until it is answered, accepted or too old", () => {
  const { players, match, advance, look, pass, descriptions } = startFeed();
  const ask = () => players.blue.createAllianceRequest(players.red);
  const request = ["request_alliance::name=blue"];
  advance(() => void ask());
  look();
  expect(descriptions()).toEqual(request);
  // The request lasts 180 ticks: it is still there after 179 and gone after one more.
  pass(179);
  look();
  expect(descriptions()).toEqual(request);
  pass(1);
  look();
  expect(descriptions()).toEqual([]);

  // The optional call covers a request that blue's list no longer contains.
  advance(() => players.blue.outgoingAllianceRequests()[0]?.reject());
  advance(() => void ask());
  look();
  expect(descriptions()).toEqual(request);
  advance(() => players.blue.outgoingAllianceRequests()[0].accept());
  look();
  expect(descriptions()).toEqual([]);
  expect(match.game.myPlayer()?.allies()).toHaveLength(1);
});

it("asks once to renew an alliance, shortly before it ends", () => {
  const { players, match, advance, look, pass, descriptions, feed } = startFeed();
  advance(() => players.blue.createAllianceRequest(players.red)?.accept());
  const [{ expiresAt }] = match.game.myPlayer()!.alliances();
  // Stops 301 ticks before the end. The prompt is due at 300, so the next single tick brings it.
  pass(expiresAt - 301 - match.game.ticks());
  look();
  expect(descriptions()).toEqual([]);
  pass(1);
  look();
  expect(descriptions()).toEqual(["about_to_expire::name=blue"]);
  // Removing the line doesn't clear the feed's note of the prompt, so it must not come back in the
  // remaining ticks.
  feed.remove(() => true);
  pass(298);
  look();
  expect(descriptions()).toEqual([]);
});

it("shows different lines to the two sides of a betrayal, and nothing to dead players", () => {
  // Each feed belongs to one player, so the same betrayal is played in two matches, one from each
  // side.
  const betrayed = startFeed("blue");
  const traitor = startFeed("red");
  for (const { players, advance, look } of [betrayed, traitor]) {
    advance(() => players.blue.createAllianceRequest(players.red)?.accept());
    advance(() => players.red.breakAlliance(players.red.allianceWith(players.blue)!));
    look();
  }
  expect(betrayed.descriptions()).toContain("betrayed_you::name=red");
  expect(traitor.descriptions().join()).toMatch(/betrayal_description::name=blue,malusPercent=50/);

  const { feed, match, game, advance } = startFeed();
  advance(() => game.displayMessage("Hello", MessageType.CHAT, null));
  // This update without a player consumes the message. The next one, with a living player, must
  // not find it again.
  feed.update(null);
  feed.update(match.game.myPlayer());
  expect(feed.events).toEqual([]);
});
