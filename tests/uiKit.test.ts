/*
 * Checks the shared modals, settings and buttons on the showcase page as a user meets them: by
 * mouse, keyboard, focus and position. `beforeEach` opens the page in English and keeps it in the
 * variable `page`. The helpers read that variable when they are called, so a test can call `open`
 * again for another language and go on with the same helpers. Because of this shared variable, the
 * tests must run one after another. Tests of a single control add it with `mount` and compare the
 * changes it has reported.
 */
import type { Page } from "playwright-core";
import { beforeEach, expect, it } from "vitest";
import { describeInBrowser } from "./browser";

describeInBrowser("the building blocks of every screen", "showcase.html", ({ openPage }) => {
  let page: Page;

  async function open(language: string) {
    page = await openPage(`#${language}`);
    // The presence of the first key setting is the sign that the page has built its controls.
    await page.locator("setting-keybind").first().waitFor();
  }

  beforeEach(async () => {
    await open("en");
    // Vitest calls the returned function after the test. It reads `page` only then, so it closes
    // the page that was opened last.
    return () => page.close();
  });

  const openModal = (id: string) =>
    page.locator(`#${id}`).evaluate((modal: HTMLElement & { open(): void }) => modal.open());
  const dialog = (name: string) => page.getByRole("dialog", { name });
  // Reads only the inline style, which is "hidden" while scrolling is locked and empty when
  // nothing is set.
  const bodyOverflow = () => page.evaluate(() => document.body.style.overflow);
  const focusedText = () =>
    page.evaluate(() => {
      const focused = document.activeElement;
      // For an element inside a shadow root, the document names only the host as focused. This
      // looks one level deeper, and falls back to the host or the plain element.
      return (focused?.shadowRoot?.activeElement ?? focused)?.textContent?.trim();
    });

  /** Adds an element to the page, and records the details of its "change" events. */
  async function mount(tag: string, properties: Record<string, unknown>) {
    // The handle keeps the list of details in the page. `changes` copies it anew at each call, so
    // it also contains events that came after mounting.
    const changes = await page.evaluateHandle(
      ([name, values]) => {
        const details: unknown[] = [];
        // The properties are set before the element enters the document, so it starts with them.
        const element = Object.assign(document.createElement(name), values);
        // This class is how the returned locator finds the element. A second mounted element on
        // the same page would make it ambiguous.
        element.classList.add("mounted");
        element.addEventListener("change", (event) => details.push((event as CustomEvent).detail));
        document.querySelector("#page-play")!.prepend(element);
        return details;
      },
      [tag, properties] as const,
    );
    return { element: page.locator(".mounted"), changes: () => changes.jsonValue() };
  }

  it("keep the focus inside an open modal, and return it when the modal closes", async () => {
    await page.getByRole("button", { name: "Short" }).click();
    const modal = dialog("A short one");
    await modal.waitFor();
    // Going back from the first control must wrap around to the last one, and Tab must then wrap
    // forward to the close button.
    await page.keyboard.press("Shift+Tab");
    expect(await focusedText()).toBe("One more");
    await page.keyboard.press("Tab");
    expect(await focusedText()).toBe("✕");

    // Moves the focus away from the close button, so that closing has to bring it back from
    // elsewhere in the modal.
    await page.keyboard.press("Tab");
    await page.keyboard.press("Escape");
    await modal.waitFor({ state: "detached" });
    expect(await focusedText()).toBe("Short");
  });

  it("keep the page from scrolling until the last modal is closed or removed", async () => {
    await openModal("short-modal");
    await openModal("long-modal");
    await dialog("A long one").getByRole("button", { name: "Close" }).click();
    // The short modal is still open below, so closing the upper one must not unlock the page.
    expect(await bodyOverflow()).toBe("hidden");
    // Removes the modal without closing it. The lock must go even though no close was requested.
    await page.locator("#short-modal").evaluate((modal) => modal.remove());
    expect(await bodyOverflow()).toBe("");
  });

  it("keep a modal open as long as the page refuses to close it", async () => {
    await openModal("stubborn-modal");
    const modal = dialog("It stays until it may go");
    // Clicks near the corner of the window, outside the dialog. The close button and Escape
    // follow, and the modal must withstand all three.
    await page.mouse.click(5, 5);
    await modal.getByRole("button", { name: "Close" }).click();
    await page.keyboard.press("Escape");
    expect(await modal.isVisible()).toBe(true);

    await page.getByRole("button", { name: "Let it go" }).click();
    await modal.waitFor({ state: "detached" });
    expect(await bodyOverflow()).toBe("");
  });

  it("close a modal with Android's back button, unless the page refuses", async () => {
    // On a computer, the browser treats Escape like the back button if the page ignores the key.
    await page.evaluate(() =>
      addEventListener("keydown", (event) => event.stopImmediatePropagation(), { capture: true }),
    );
    await openModal("short-modal");
    // The stubborn modal is opened last and lies on top, so it is the first to receive the back
    // button.
    await openModal("stubborn-modal");
    const stubborn = dialog("It stays until it may go");
    await stubborn.waitFor();
    // One refusal is not enough: the modal must still be able to refuse the second time.
    for (let i = 0; i < 2; i++) await page.keyboard.press("Escape");
    expect(await stubborn.isVisible()).toBe(true);
    await page.getByRole("button", { name: "Let it go" }).click();
    await stubborn.waitFor({ state: "detached" });
    // With the upper modal gone, the same key must now reach the short one, which does not refuse.
    await page.keyboard.press("Escape");
    await dialog("A short one").waitFor({ state: "detached" });
  });

  it("lead from the language page back to the play page, in the chosen language", async () => {
    await page.getByRole("button", { name: "Select Language" }).click();
    const picker = page.locator("#page-language");
    // Opening the page moves the focus to its heading. Waiting for that makes sure that Escape is
    // pressed on the open page.
    await picker.locator("h1:focus").waitFor();
    await page.keyboard.press("Escape");
    await picker.waitFor({ state: "hidden" });
    // Escape must also return the focus to the button that opened the page.
    await page.locator("button:focus", { hasText: "Select Language" }).waitFor();

    await page.getByRole("button", { name: "Select Language" }).click();
    await picker.getByRole("button", { name: "Persian" }).click();
    await picker.waitFor({ state: "hidden" });
    // The same button now has its Persian label, which shows that the choice took effect on the
    // play page.
    await page.getByRole("button", { name: "انتخاب زبان" }).waitFor();
  });

  it("mirror pages in Persian, except sliders and text fields", async () => {
    await open("fa");
    const leftOf = async (selector: string) =>
      (await page.locator(selector).first().boundingBox())!.x;
    expect(await leftOf("setting-toggle .setting-switch")).toBeLessThan(
      await leftOf("setting-toggle .setting-texts"),
    );
    // The slider keeps its English order, with the bar to the left of its number, while the toggle
    // above has swapped its sides.
    expect(await leftOf("setting-slider input")).toBeLessThan(
      await leftOf("setting-slider output"),
    );
    const styleOf = (selector: string) =>
      page.evaluate((name) => {
        const { direction, fontFamily } = getComputedStyle(document.querySelector(name)!);
        return { direction, font: fontFamily.split(",")[0] };
      }, selector);
    // The body keeps its direction and only `main` is mirrored, but both use the Persian font.
    expect(await styleOf("body")).toEqual({ direction: "ltr", font: "Vazirmatn" });
    expect(await styleOf("main")).toEqual({ direction: "rtl", font: "Vazirmatn" });
    expect((await styleOf("#lobbyIdInput")).direction).toBe("ltr");
  });

  it("write Arabic texts from right to left, but keep the English layout of the page", async () => {
    await open("ar");
    const row = page.locator("setting-toggle").nth(1);
    const ends = await row.locator(".setting-description").evaluate((element) => {
      // Searches for the first text node, because a range can select single characters only within
      // a text node.
      const text = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
      const letters = document.createRange();
      // A range around one character gives the position of just that character on the screen.
      const leftOf = (node: Node, index: number) => {
        letters.setStart(node, index);
        letters.setEnd(node, index + 1);
        return letters.getBoundingClientRect().left;
      };
      const node = text.nextNode() as Text;
      // A full stop has no direction of its own. After Arabic letters it stands at the left end if
      // the paragraph runs from right to left, otherwise at the right end. If it has index 20, it
      // is compared with the letter at 19.
      const stop = node.data.lastIndexOf(".");
      return { letter: leftOf(node, stop - 1), stop: leftOf(node, stop) };
    });
    expect(ends.stop).toBeLessThan(ends.letter);
    // The switch stays to the right of the texts, as in English.
    const switchBox = (await row.locator(".setting-switch").boundingBox())!;
    expect(switchBox.x).toBeGreaterThan((await row.locator(".setting-texts").boundingBox())!.x);
  });

  it("switch a toggle when its row is clicked, unless the page resets it", async () => {
    const { element, changes } = await mount("setting-toggle", {
      label: "Emojis",
      description: "Shown in game",
    });
    await element.getByText("Shown in game").click();
    await element.getByRole("switch", { name: "Emojis" }).press("Space");
    // The click turns the toggle on and Space turns it off again. Each action must report exactly
    // one change.
    expect(await changes()).toEqual([{ checked: true }, { checked: false }]);

    await element.evaluate((toggle: HTMLElement & { checked: boolean }) => {
      // The page sets the toggle back while the change is being reported. The switch must then
      // show this value and not the state that the click left behind.
      toggle.addEventListener("change", () => {
        toggle.checked = false;
      });
    });
    await element.getByText("Emojis").click();
    expect(await element.getByRole("switch").isChecked()).toBe(false);
  });

  it("move a slider by keyboard and fill it up to its value", async () => {
    const { element, changes } = await mount("setting-slider", { max: 200, value: 49 });
    const slider = element.getByRole("slider");
    const fill = () => slider.evaluate((input) => input.style.getPropertyValue("--fill"));
    await slider.press("ArrowRight");
    expect(await changes()).toEqual([{ value: 50 }]);
    // One step from 49 gives 50, which is a quarter of 200.
    expect(await fill()).toBe("25%");

    const fillWith = async (values: { min?: number; max?: number; value?: number }) => {
      await element.evaluate((control, change) => Object.assign(control, change), values);
      return fill();
    };
    // A value above the maximum counts as the maximum, so 900 of 200 does not become 450%.
    expect(await fillWith({ value: 900 })).toBe("100%");
    // Minimum and maximum are now both 200. A share of this empty range would be a division by
    // zero, so the fill must be 0%.
    expect(await fillWith({ min: 200 })).toBe("0%");
  });

  it("restore the value of a slider when the finger scrolls the page instead", async () => {
    const { element, changes } = await mount("setting-slider", { value: 20 });
    const slider = element.getByRole("slider");
    // Imitates a finger: it touches the slider at 20, drags it to 82, and then the browser takes
    // over the touch to scroll, which it announces with "pointercancel".
    await slider.dispatchEvent("pointerdown");
    await slider.fill("82");
    await slider.dispatchEvent("pointercancel");
    // Only the last report matters, because the drag may have reported 82 before.
    expect((await changes()).at(-1)).toEqual({ value: 20 });
    expect(await slider.inputValue()).toBe("20");
  });

  it("report each number while a field is cleared and filled again", async () => {
    const { element, changes } = await mount("setting-number", { value: 100, max: 1000 });
    const field = element.getByRole("spinbutton");
    await field.fill("");
    await field.pressSequentially("42");
    // The empty field reports 0 but must not display it, or the typed digits would be added to
    // that 0.
    expect(await field.inputValue()).toBe("42");
    expect(await changes()).toEqual([{ value: 0 }, { value: 4 }, { value: 42 }]);
  });

  it("report the value of a selected option with its original type", async () => {
    const options = [1, 5, 10].map((value) => ({ value, label: `${value}%` }));
    const { element, changes } = await mount("setting-select", { options, value: 10 });
    const select = element.getByRole("combobox");
    expect(await select.inputValue()).toBe("10");
    await select.selectOption({ label: "5%" });
    // An option in the page holds its value as text. The report must contain the number 5, not
    // "5".
    expect(await changes()).toEqual([{ value: 5 }]);
  });

  it("capture a key, and cancel with Escape without closing the page", async () => {
    const { element, changes } = await mount("setting-keybind", {
      action: "moveUp",
      defaultKey: "KeyW",
    });
    const key = element.getByRole("button", { name: "Press a key" });
    const reset = element.getByRole("button", { name: "Reset" });
    // The key still has its default, so there is nothing to reset.
    expect([await key.innerText(), await reset.isDisabled()]).toEqual(["W", true]);

    const escapes = await page.evaluateHandle(() => {
      const keys: string[] = [];
      // Records the keys that get past the control to the window. Enter, which starts the capture,
      // may arrive there, but the Escape that cancels it must not.
      addEventListener("keydown", ({ key }) => keys.push(key));
      return keys;
    });
    await key.press("Enter");
    await page.keyboard.press("Escape");
    expect(await escapes.jsonValue()).toEqual(["Enter"]);
    expect(await changes()).toEqual([]);

    await key.click();
    expect(await key.innerText()).toBe("...");
    await page.keyboard.press("ShiftLeft");

    // A repeated "keydown" event means that the key is still held.
    await key.press("Enter");
    await page.keyboard.down("Space");
    await page.keyboard.down("Space");
    await page.keyboard.up("Space");
    // The capture ended with Space, so this key must change nothing. If releasing Space clicked
    // the focused button, a new capture would begin and bind this key instead.
    await page.keyboard.press("KeyX");
    expect(await key.innerText()).toBe("Space");
    await element.getByRole("button", { name: "Unbind" }).click();
    expect(await key.innerText()).toBe("None");
    await reset.click();
    // The cancelled capture is missing from the list. `toEqual` treats an undefined property like
    // an absent one, so `prevValue` may be undefined where it is not listed.
    expect(await changes()).toEqual([
      { action: "moveUp", value: "ShiftLeft", key: "Shift" },
      { action: "moveUp", value: "Space", key: " ", prevValue: "ShiftLeft" },
      { action: "moveUp", value: "Null", key: "" },
      { action: "moveUp", value: "KeyW" },
    ]);
  });

  it("hide a game's id, and copy the link to the game", async () => {
    await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
    await page.route("**/api/env", (route) => route.fulfill({ json: { game_env: "dev" } }));
    // The setting is stored before the button is mounted, so that it starts with a hidden id.
    await page.evaluate(() => localStorage.setItem("settings.lobbyIdVisibility", "false"));
    const { element } = await mount("copy-button", {
      lobbyId: "fR7kQ2zA",
      includeLobbyQuery: true,
      lobbySuffix: "abc",
    });
    const text = element.locator(".copy-button-text");
    // The id has eight characters, and eight dots take their place.
    expect(await text.innerText()).toBe("••••••••");
    await element.getByRole("button", { name: "Show or hide" }).click();
    expect(await text.innerText()).toBe("fR7kQ2zA");

    await text.click();
    await element.getByRole("status").getByText("Copied!").waitFor();
    expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(
      /\/game\/fR7kQ2zA\?lobby=&s=abc$/,
    );

    // A plain text is never hidden, because only an id has a button to show it again.
    await element.evaluate((button) => Object.assign(button, { lobbyId: "", copyText: "plain" }));
    await text.getByText("plain").waitFor();

    // Pages that are loaded without HTTPS have no `navigator.clipboard`.
    const clipboard = await page.evaluateHandle(() => navigator.clipboard);
    await page.evaluate(() => {
      // The new property on the object hides the browser's own. The handle taken before still
      // leads to the real clipboard, which shows below that the text was copied without
      // `navigator.clipboard`.
      Object.defineProperty(navigator, "clipboard", { value: undefined });
    });
    await text.click();
    await element.getByRole("status").getByText("Copied!").waitFor();
    expect(await clipboard.evaluate((board) => board.readText())).toBe("plain");
  });
});
