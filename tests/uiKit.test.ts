import type { Page } from "playwright-core";
import { beforeEach, expect, it } from "vitest";
import { describeInBrowser } from "./browser";

describeInBrowser("the building blocks of every screen", (openPage) => {
  let page: Page;

  beforeEach(async () => {
    page = await openPage("showcase.html#en");
    await page.locator("setting-keybind").first().waitFor();
    return () => page.close();
  });

  /** Puts an element on the page and writes down the details of its changes. */
  async function mount(tag: string, properties: Record<string, unknown>) {
    const changes = await page.evaluateHandle(
      ([name, values]) => {
        const heard: unknown[] = [];
        const element = Object.assign(document.createElement(name), values);
        element.id = "mounted";
        element.addEventListener("change", (event) => heard.push((event as CustomEvent).detail));
        document.querySelector("#page-play")!.prepend(element);
        return heard;
      },
      [tag, properties] as const,
    );
    return { element: page.locator("#mounted"), changes: () => changes.jsonValue() };
  }

  const openModal = (id: string) =>
    page.locator(`#${id}`).evaluate((modal: HTMLElement & { open(): void }) => modal.open());
  const dialog = (name: string) => page.getByRole("dialog", { name });
  const bodyOverflow = () => page.evaluate(() => document.body.style.overflow);

  it("holds the focus in a modal and gives it back", async () => {
    const opener = page.getByRole("button", { name: "Short" });
    await opener.click();
    const modal = dialog("A short one");
    const close = modal.getByRole("button", { name: "Close" });
    const last = page.getByRole("button", { name: "One more" });
    await page.keyboard.press("Shift+Tab");
    expect(await last.evaluate((button) => button === document.activeElement)).toBe(true);
    await page.keyboard.press("Tab");
    expect(await close.evaluate((button) => button.matches(":focus"))).toBe(true);

    await page.keyboard.press("Escape");
    await modal.waitFor({ state: "detached" });
    expect(await opener.evaluate((button) => button === document.activeElement)).toBe(true);
  });

  it("keeps the page from scrolling until the last modal is closed or gone", async () => {
    await openModal("short-modal");
    await openModal("long-modal");
    await dialog("A long one").getByRole("button", { name: "Close" }).click();
    expect(await bodyOverflow()).toBe("hidden");
    await page.locator("#short-modal").evaluate((modal) => modal.remove());
    expect(await bodyOverflow()).toBe("");
  });

  it("stays open as long as the page refuses to close", async () => {
    await openModal("stubborn-modal");
    const modal = dialog("It stays until it may go");
    await page.mouse.click(5, 5);
    await modal.getByRole("button", { name: "Close" }).click();
    await page.keyboard.press("Escape");
    expect(await modal.isVisible()).toBe(true);

    await page.getByRole("button", { name: "Let it go" }).click();
    await modal.waitFor({ state: "detached" });
    expect(await bodyOverflow()).toBe("");
  });
});
