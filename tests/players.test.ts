/*
 * Tests the cards, dialogs and overlays for dealing with other players, on a page that runs a
 * small match with the player red, blue and a nation. Each test opens its own page and controls
 * the match through a handle: it shows a tile's owner, presses buttons as a user would, and then
 * compares the orders that were sent. Changes to the simulation are made inside a tick, so that
 * the interface learns of them as it does in a match.
 */
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { describeInBrowser } from "./browser";

/** Tiles of `pages/players.ts`: the first one of each player's land, free land and the sea. */
const places = { red: 0, blue: 2, nation: 4, free: 6, sea: 60 };

describeInBrowser("dealing with other players", "tests/pages/players.html", ({ openPage }) => {
  const open = async () => {
    const page = await openPage("");
    await page.waitForFunction(() => globalThis.players);
    // The match stays in the page, because its functions can't be passed to the test. The helpers
    // below call them there through the handle.
    const match = await page.evaluateHandle(() => globalThis.players.startMatch());
    return {
      page,
      match,
      sent: () => match.evaluate(({ sent }) => sent()),
      show: (tile: number) => match.evaluate(({ show }, place) => show(place), tile),
      // An exact name is needed because some names contain others, such as "Send" and "Send
      // Troops".
      button: (name: string) => page.getByRole("button", { name, exact: true }),
    };
  };
  // The titles in the order of the buttons, so the tests also check that order.
  const actions = (page: Page) =>
    page
      .locator("player-panel .player-action")
      .evaluateAll((buttons) =>
        buttons.map((button) => (button as HTMLButtonElement).title).join(", "),
      );

  it("offers the possible actions on each player's card", async () => {
    const { page, show, sent, button } = await open();
    // Red is the player's own side, so its card offers trade orders for all others at once. The
    // card stays open after such an order, unlike the nation's card below.
    await show(places.red);
    expect(await actions(page)).toBe("Chat, Emojis, Stop Trading with All, Start Trading with All");
    await button("Stop Trading with All").click();
    expect(await page.locator(".player-card").isVisible()).toBe(true);
    await show(places.blue);
    expect(await actions(page)).toBe(
      "Chat, Emojis, Send Troops, Send Gold, Stop Trading, Break Alliance",
    );
    await show(places.nation);
    expect(await actions(page)).toBe("Chat, Emojis, Target, Stop Trading, Send Alliance");
    expect(await page.locator(".player-card header").textContent()).toContain("Hostile");
    await button("Stop Trading").click();
    expect(await page.locator(".player-card").count()).toBe(0);
    expect(await sent()).toEqual([
      { type: "embargo_all", action: "start" },
      { type: "embargo", targetID: "nation", action: "start" },
    ]);
    await page.close();
  });

  it("updates the card when its place changes hands, and ignores late answers about other players", async () => {
    const { page, match, show } = await open();
    const name = page.locator(".player-card h2");
    await show(places.nation);
    // While delayed.answers is an array, it collects the answers that the tick causes for blue's
    // card. It is set back to null before the nation's card opens, so that this card gets its
    // answers at once. Then the old answers arrive late, and must not put blue's actions on the
    // nation's card. The 4 is places.nation; only blue's tile is passed into the page.
    await match.evaluate(async ({ delayed, tick, show }, blue) => {
      await show(blue);
      delayed.answers = [];
      tick();
      const answers = delayed.answers;
      delayed.answers = null;
      await show(4);
      for (const answer of answers) answer();
    }, places.blue);
    expect(await actions(page)).not.toContain("Break Alliance");

    await match.evaluate(({ players: { blue, nation }, tick }) =>
      tick(() => {
        // Copied first, because each conquest changes the nation's tiles during the loop.
        for (const tile of [...nation.tiles()]) blue.conquer(tile);
      }),
    );
    // The card belongs to the place and not to the player: tile 4 is now blue's. A click on the
    // sea, tile 60, closes it.
    expect(await name.textContent()).toContain("blue");
    await match.evaluate(({ click }) => click(60));
    expect(await name.count()).toBe(0);
    await page.close();
  });

  it("sends a share of the player's current troops or gold, after a confirmation", async () => {
    const { page, match, show, sent, button } = await open();
    const dialog = page.locator("send-resource-modal [role=dialog]");
    await show(places.blue);
    await button("Send Troops").click();
    // Enter confirms the dialog, as shown below, but not while Cancel has the focus. The list of
    // sent orders at the end contains no donation from this step.
    await button("Cancel").press("Enter");
    expect(await dialog.count()).toBe(0);

    await button("Send Troops").click();
    // The troops grow while the dialog is open, and the share must follow: 20% of 12,000 is 2400,
    // which the dialog shows as 240.
    await match.evaluate(({ players, tick }) => tick(() => players.red.addTroops(2000)));
    await page.locator("send-resource-modal output").getByText("20% • 240").waitFor();
    await page.keyboard.press("Enter");
    expect(await page.locator(".player-card").count()).toBe(0);

    await show(places.blue);
    await button("Send Gold").click();
    await button("50%").click();
    // Escape closes the dialog but not the card behind it, and the chosen 50% is not sent. The
    // later 25% gives 250 gold.
    await page.keyboard.press("Escape");
    expect(await page.locator(".player-card").count()).toBe(1);
    await button("Send Gold").click();
    await button("25%").click();
    await button("Send").click();
    expect(await sent()).toEqual([
      { type: "donate_troops", recipient: "blue", troops: 2400 },
      { type: "donate_gold", recipient: "blue", gold: 250 },
    ]);
    await page.close();
  });

  it("sends emojis to the clicked player, or to all players", async () => {
    const { page, match, show, sent, button } = await open();
    const altClick = (tile: number) =>
      match.evaluate(({ altClick }, place) => altClick(place), tile);
    const pick = (emoji: string) => page.locator("emoji-table").getByText(emoji).click();
    // Nobody owns these places, so no table opens.
    for (const tile of [places.sea, places.free]) await altClick(tile);
    expect(await page.locator("emoji-table button").count()).toBe(0);
    await show(places.blue);
    await button("Emojis").click();
    // The focus must stay within the table when the user presses Tab.
    await page.keyboard.press("Tab");
    expect(await page.locator("emoji-table :focus").count()).toBe(1);
    await pick("😊");
    await altClick(places.nation);
    await pick("😀");
    // A click on the player's own land addresses all players.
    await altClick(places.red);
    await pick("🐀");
    expect(await page.locator("emoji-table button").count()).toBe(0);
    expect(await sent()).toEqual([
      { type: "emoji", recipient: "blue", emoji: 1 },
      { type: "emoji", recipient: "nation", emoji: 0 },
      { type: "emoji", recipient: "AllPlayers", emoji: 59 },
    ]);
    await page.close();
  });

  it("builds chat phrases, and forgets the named player after a death and in the next match", async () => {
    const { page, match, show, sent, button } = await open();
    const send = page.locator("chat-modal footer button");
    await show(places.blue);
    await button("Chat").click();
    await button("Attack").click();
    await button("Attack [P1]!").click();
    // The phrase has a gap for a player, and can't be sent until it is filled.
    expect(await send.isDisabled()).toBe(true);
    await button("nation").click();
    expect(await page.locator("chat-modal footer p").textContent()).toBe("Attack nation!");
    await send.click();
    expect(await sent()).toEqual([
      {
        type: "quick_chat",
        recipient: "blue",
        quickChatKey: "attack.attack",
        target: "nation",
      },
    ]);

    // The disabled button proves that no player from an earlier phrase is left in the gap.
    // Choosing blue at the end leaves a name that the next match has to forget.
    const nameBlue = async () => {
      await button("Chat").click();
      await button("Attack").click();
      await button("Attack [P1]!").click();
      expect(await send.isDisabled()).toBe(true);
      await button("blue").click();
    };
    // The nation, which the last phrase named, dies when it loses all its tiles.
    await match.evaluate(({ players: { blue, nation }, tick }) =>
      tick(() => {
        for (const tile of [...nation.tiles()]) blue.conquer(tile);
      }),
    );
    await show(places.blue);
    await nameBlue();
    // A second match on the same page. Tile 2 is places.blue.
    await page.evaluate(() => globalThis.players.startMatch().show(2));
    await nameBlue();
    await page.close();
  });

  it("passes keys on to the map, except those that are typed into a dialog", async () => {
    const { page, match, show, button } = await open();
    // Counts the attacks since the last call, as the values 1 and then 0 below show.
    const attacks = () => match.evaluate(({ attacks }) => attacks());
    await show(places.blue);
    await page.keyboard.press("g");
    expect(await attacks()).toBe(1);
    await page.keyboard.press("Tab");
    expect(await page.locator(".player-card :focus").count()).toBe(1);

    await button("Chat").click();
    // No field has the focus yet, but the key must not reach the map behind the dialog either.
    await page.keyboard.press("g");
    await button("Attack").click();
    await button("Attack [P1]!").click();
    // Typed without a click on the search field, which therefore must have received the focus by
    // itself. The count below covers both presses of the key.
    await page.keyboard.type("g");
    expect(await page.getByRole("searchbox").inputValue()).toBe("g");
    expect(await attacks()).toBe(0);
    await page.keyboard.press("Escape");
    expect(await page.locator(".chat-composer").isVisible()).toBe(false);
    await page.close();
  });

  it("shows who owns the land or ship under the finger", async () => {
    const { page, match } = await open();
    // Gives the name and the color class of the shown owner, such as "blue text-green-400", or
    // null if there is no card.
    const ownerAt = async (tile: number) => {
      await match.evaluate(({ tap }, place) => tap(place), tile);
      const card = page.locator("player-info-overlay strong");
      if ((await card.count()) === 0) return null;
      return `${await card.textContent()} ${/text-\w+-\d+/.exec((await card.getAttribute("class")) ?? "")}`;
    };
    await match.evaluate(({ launch }, sea) => launch("Warship", sea), places.sea);
    expect(await ownerAt(places.free)).toBeNull();
    expect(await ownerAt(places.blue)).toBe("blue text-green-400");
    expect(await ownerAt(places.nation)).toBe("nation text-red-500");
    // The ship lies on tile 60. Tile 109 still counts as near it, and tile 110 no longer does.
    expect(await ownerAt(places.sea + 50)).toBeNull();
    expect(await ownerAt(places.sea + 49)).toBe("blue text-green-400");

    // However fast the mouse moves, the card shows the owner of the place where it stops.
    await page.evaluate(() => {
      const map = document.createElement("canvas");
      map.style.cssText = "position: fixed; inset: 0";
      document.body.prepend(map);
    });
    // The mouse passes blue's land and stops on the nation's, so a late result for blue must not
    // remain.
    await match.evaluate(({ hover }, { blue, nation }) => hover(blue, nation), places);
    await page.locator("player-info-overlay strong", { hasText: "nation" }).waitFor();
    await page.close();
  });

  it("lets the host remove a player once", async () => {
    const { page, match, show, sent, button } = await open();
    await match.evaluate(({ view }) => {
      // Covers the method of this one player object, which makes red the host for the interface.
      Object.assign(view.myPlayer()!, { isLobbyCreator: () => true });
    });
    // The first question is refused and the second accepted. A further one would be refused too,
    // because the list is empty by then.
    const answers = ["no", "yes"];
    page.on("dialog", (dialog) => (answers.shift() === "yes" ? dialog.accept() : dialog.dismiss()));
    await show(places.blue);
    await button("Moderation").click();
    await button("Kick player").click();
    expect(await sent()).toEqual([]);
    await button("Kick player").click();
    // The order names the client and not the player. Opened again, the card offers no second
    // removal.
    expect(await sent()).toEqual([{ type: "kick_player", target: "blue-client" }]);
    await show(places.blue);
    await button("Moderation").click();
    expect(await button("Already kicked").isDisabled()).toBe(true);
    await page.close();
  });
});
