/*
 * Drives the dialogs that interrupt a match: death, victory, and consent to voice chat. The tests
 * start matches through the page's `matchDialogs` object, change them with functions such as
 * `conquer` and `win`, and play the server's part by dispatching events in the page. What the
 * dialogs send is read back from the `emitted` list of the match. Several matches may follow each
 * other on one page, which shows whether a dialog forgets the one before.
 */
import { expect, it } from "vitest";
import { GameType } from "../src/protocol/vocabulary";
import { describeInBrowser } from "./browser";

describeInBrowser("dialogs of a match", "tests/pages/matchDialogs.html", ({ openPage }) => {
  const open = async (size?: { width: number; height: number }) => {
    const page = await openPage("", size);
    // The test itself refuses to refresh the session, so the dialogs meet a player who isn't
    // signed in and no such request reaches a server.
    await page.route("**/auth/refresh", (route) => route.fulfill({ status: 401, json: {} }));
    await page.waitForFunction(() => globalThis.matchDialogs);
    const heading = page.locator("#win-modal-title");
    return { page, heading, press: (name: string) => page.getByRole("button", { name }).click() };
  };
  // `as const` keeps the literal type of `nations`, which would otherwise widen to any string.
  const paid = {
    gameType: GameType.Public,
    entryFee: 100,
    nations: "default",
  } as const;

  it("tell players once that they died, and offer them a nation to take over", async () => {
    const { page, heading, press } = await open();
    // The clock is replaced before the match starts, so that the waiting time of the buttons runs
    // on the fake one.
    await page.clock.install();
    const match = await page.evaluateHandle(
      (config) => globalThis.matchDialogs.startMatch(config),
      paid,
    );
    expect(await heading.count()).toBe(0);
    // The conqueror comes first and the loser second. Red is the player who looks at the page.
    await match.evaluate(({ conquer }) => conquer("blue", "red"));
    expect(await heading.textContent()).toBe("You died");
    expect(await page.getByRole("button", { name: "Exit Game" }).count()).toBe(0);
    await page.clock.runFor(3100);

    await press("Pay & take over");
    // While the request is on its way, its button is disabled, so the player can't send it twice.
    const isSending = () => page.getByRole("button", { name: "Sending…" }).isDisabled();
    expect(await isSending()).toBe(true);
    expect(await match.evaluate(({ emitted }) => emitted)).toContain("nationId");
    // A refusal has to give the offer back, so that the player can try again.
    await page.evaluate(() => dispatchEvent(new Event("nation-takeover-refused")));
    expect(await page.getByRole("button", { name: "Pay & take over" }).count()).toBe(1);
    await press("Spectate");
    // Red is still dead during this update, but the player has already chosen to watch, so the
    // dialog must not return.
    await match.evaluate(({ updatePanels }) => updatePanels());
    expect(await heading.count()).toBe(0);

    // With the nation's land red is alive again, so its next death is a new one and raises the
    // dialog once more. When red then conquers blue, the dialog has to close without any press.
    await match.evaluate(({ conquer }) => conquer("red", "nation"));
    await match.evaluate(({ conquer }) => conquer("blue", "red"));
    await heading.waitFor();
    await match.evaluate(({ conquer }) => conquer("red", "blue"));
    await heading.waitFor({ state: "detached" });

    const next = await page.evaluateHandle(
      (config) => globalThis.matchDialogs.startMatch(config),
      paid,
    );
    // The new match has to forget that the player dismissed the dialog before. After the wait
    // there are three buttons: the offer and two others. Once blue also holds the nation, nothing
    // is left to take over, so the count goes from 3 to 0 and then to 2.
    await next.evaluate(({ conquer }) => conquer("blue", "red"));
    await page.clock.runFor(3100);
    const buttons = page.locator("win-modal").getByRole("button");
    expect(await buttons.count()).toBe(3);
    // Without the last offer, the other buttons move up. They stay hidden for three seconds, so
    // that no player presses one of them by mistake.
    await next.evaluate(({ conquer }) => conquer("blue", "nation"));
    expect(await buttons.count()).toBe(0);
    await page.clock.runFor(3100);
    expect(await buttons.count()).toBe(2);
    await page.close();
  });

  it("announce a victory when the server has confirmed it", async () => {
    const { page, heading } = await open();
    const match = await page.evaluateHandle(
      (config) => globalThis.matchDialogs.startMatch(config),
      paid,
    );
    await match.evaluate(({ win, updatePanels }) => {
      win("red");
      updatePanels();
    });
    expect(await heading.textContent()).toBe("Verifying match result…");
    // One victory must lead to exactly one report, which is sent before any confirmation.
    const reports = await match.evaluate(({ emitted }) =>
      emitted.filter((event) => event.startsWith("winner,")),
    );
    expect(reports).toHaveLength(1);
    expect(page.url()).toMatch(/\?replay$/);
    const acknowledge = (state: string) =>
      page.evaluate(
        (detail) => {
          dispatchEvent(new CustomEvent("match-winner-ack", { detail }));
        },
        { state, reportId: "r" },
      );
    await acknowledge("confirmed");
    expect(await heading.textContent()).toBe("You Won!");
    // The match goes on behind the dialog. The player's later death does not change the dialog.
    await match.evaluate(({ conquer }) => conquer("blue", "red"));
    expect(await heading.textContent()).toBe("You Won!");

    // The dialog makes room for a rematch, and comes back if the rematch can't start.
    const raise = (type: string, detail = {}) =>
      page.evaluate(([type, detail]) => document.dispatchEvent(new CustomEvent(type, { detail })), [
        type,
        detail,
      ] as const);
    await raise("duel-rematch-status", { status: "waiting" });
    await raise("duel-challenge-launch", { gameId: "game0002" });
    await heading.waitFor({ state: "detached" });
    await match.evaluate(({ updatePanels }) => updatePanels());
    await raise("duel-join-timeout");
    expect(await heading.textContent()).toBe("You Won!");

    // The event is dispatched directly, which skips Playwright's checks that the element is
    // visible and not covered.
    await page.getByText("Game Info").dispatchEvent("click");
    await page.locator("game-info-modal").getByText("red", { exact: true }).waitFor();
    await page.keyboard.press("Escape");

    // The next match starts without the dialog, which then tells the loser who has won.
    const next = await page.evaluateHandle(() => globalThis.matchDialogs.startMatch());
    await heading.waitFor({ state: "detached" });
    await next.evaluate(({ win }) => win("blue"));
    await next.evaluate(({ updatePanels }) => updatePanels());
    expect(await heading.textContent()).toBe("blue has won!");
    // This match has announced its winner without waiting. An acknowledgement that the report was
    // merely received takes the heading back to the neutral text, and the confirmation restores
    // the name.
    await acknowledge("received");
    expect(await heading.textContent()).toBe("Verifying match result…");
    await acknowledge("confirmed");
    expect(await heading.textContent()).toBe("blue has won!");

    // Here the heading is right immediately after the win, without an acknowledgement. Unlike the
    // paid match, this one offers no game info.
    const alone = await page.evaluateHandle(() => globalThis.matchDialogs.startMatch());
    await alone.evaluate(({ win }) => win("red"));
    expect(await heading.textContent()).toBe("You Won!");
    expect(await page.getByText("Game Info").count()).toBe(0);
    await page.close();
  });

  it("ask for consent once before a player talks", async () => {
    const { page, press } = await open();
    const match = await page.evaluateHandle(() => globalThis.matchDialogs.startMatch());
    const setVoice = (ui: object) =>
      page.evaluate((state) => globalThis.matchDialogs.setVoiceState(state), ui);
    const emitted = () =>
      match.evaluate(({ emitted }) => emitted.filter((event) => event === "type"));
    await setVoice({});
    const enable = page.locator("voice-ptt-panel").getByRole("button", { name: "Enable voice" });
    // Refusing sends nothing. Agreeing in the dialog sends the first event, and the next press
    // sends the second without asking again, which makes 2.
    await enable.click();
    await press("Not now");
    expect(await emitted()).toHaveLength(0);
    await enable.click();
    // The button in the panel has the same name, so the search is limited to the dialog.
    await page.getByRole("dialog").getByRole("button", { name: "Enable voice" }).click();
    await enable.click();
    expect(await emitted()).toHaveLength(2);

    await setVoice({ enabled: true, connected: true, errorKey: "voice_ptt.connect_failed" });
    const talk = page.getByRole("button", { name: "Hold V" });
    await talk.hover();
    await page.mouse.down();
    // The mouse button is never released. Leaving the talk button must end the talking too, so
    // press and departure add two events to the earlier two.
    await page.mouse.move(10, 10);
    expect(await emitted()).toHaveLength(4);
    await page.getByText("Could not connect to voice").waitFor();
    await setVoice({ available: false });
    await talk.waitFor({ state: "detached" });
    await page.close();
  });

  it("explain voice chat to players of the phone app once", async () => {
    const { page, press } = await open();
    await page.evaluate(() => {
      // The answer is looked up at each call, so the test can switch from refusing to granting
      // without another bridge.
      const requestMicrophone = async () => ({ granted: localStorage.getItem("grants") === "yes" });
      const plugins = { VoicePermissions: { requestMicrophone } };
      Object.assign(globalThis, { phoneBridge: { platform: "android", plugins } });
      addEventListener("show-message", ({ detail }) => {
        // The title keeps the text of the last message, which can then be read even after the
        // message has vanished.
        document.title = String(detail.message);
      });
    });
    const run = () => page.evaluate(() => globalThis.matchDialogs.runVoiceOnboarding());
    const consent = () => page.evaluate(() => localStorage.getItem("voice_ptt.consent.v1"));

    // The promise is not awaited yet, because it settles only after the dialog has been answered.
    // Waiting here would block the press that answers it.
    const denied = run();
    await press("Continue and enable");
    await denied;
    expect(await page.title()).toContain("Without microphone access");
    expect(await consent()).toBeNull();
    // Nobody presses a button this time. The call can only finish if the explanation isn't shown
    // again, even though no consent was stored.
    await run();

    await page.evaluate(() => {
      // Clearing also removes what the page remembers of the first explanation, so the dialog
      // opens again. The grant has to be written afterwards, or it would be deleted too.
      localStorage.clear();
      localStorage.setItem("grants", "yes");
    });
    const granted = run();
    await press("Continue and enable");
    await granted;
    expect(await consent()).toBe("true");
    await page.close();
  });
});
