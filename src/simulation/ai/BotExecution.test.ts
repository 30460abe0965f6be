/*
 * Follows one bot through a small game to check the order of its actions: its first action only
 * attacks free land, and alliances and structures have their turn later.
 */
import { expect, it } from "vitest";
import { PlayerType, UnitType } from "../../protocol/vocabulary";
import type { Execution } from "../model/Execution";
import { testGame } from "../testing/testGame";
import { BotExecution } from "./BotExecution";

it("a bot takes free land first, then accepts alliances and deletes captured structures", () => {
  const { game, players, tick } = testGame({
    map: ["bbb......hhh"],
    players: { bot: { type: PlayerType.Bot, troops: 40_000 }, human: {} },
  });
  const { bot, human } = players;
  // The human builds the cities on the bot's own tiles 0 and 1, so that the bot gets them by
  // capture.
  const [first, second] = [0, 1].map((tile) => human.buildUnit(UnitType.City, tile));
  for (const city of [first, second]) bot.captureUnit(city);
  const driver: Execution = new BotExecution(bot);
  game.addExecution(driver);
  const request = human.createAllianceRequest(bot);
  while (bot.outgoingAttacks().length === 0) tick();
  expect(bot.outgoingAttacks()[0].target()).toBe(game.terraNullius());
  expect(request?.status()).toBe("pending");

  tick(80);
  expect(request?.status()).toBe("accepted");
  tick(300);
  expect([first, second].map((city) => city.isMarkedForDeletion())).toEqual([true, false]);

  // Only the human has asked for the extension, so the expiry moves beyond `end` only once the bot
  // agrees too.
  human.allianceWith(bot)?.addExtensionRequest(human);
  const end = human.allianceWith(bot)?.expiresAt() ?? 0;
  tick(80);
  expect(human.allianceWith(bot)?.expiresAt()).toBeGreaterThan(end);

  // Without any land the bot is no longer alive, which its next action notices.
  for (const tile of bot.tiles()) bot.relinquish(tile);
  tick(80);
  expect(driver.isActive()).toBe(false);
});
