/*
 * Tests how names, their icons and player flags are drawn, without a real DOM. Before each test,
 * `FakeElement` objects take the place of the document and the clock is faked, so a test moves
 * time and camera itself and then reads the resulting element tree. The name layer and the views
 * come from a small match that `pageMatch` builds, with red as this page's player. Spies fix the
 * values that decide whether a name is visible.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { AllPlayers, UnitType } from "../../../protocol/vocabulary";
import { AlternateViewEvent } from "../../session/events/inputEvents";
import { pageMatch } from "../testing/pageMatch";
import { NameLayer } from "./NameLayer";
import { findLargestPlayer, getPlayerIcons } from "./playerIcons";
import { renderPlayerFlag } from "./renderPlayerFlag";
import { flashPeriod } from "./StatusIcons";

/** Has only the parts of an element that names use. */
class FakeElement {
  readonly style: Record<string, unknown> = { setProperty() {} };
  readonly dataset = {};
  /**
   * Replaces the class instead of adding to it, which is enough for elements that get a single
   * class.
   */
  readonly classList = { add: (name: string) => (this.className = name) };
  className = "";
  hidden = false;
  textContent = "";
  children: FakeElement[] = [];
  parent: FakeElement | null = null;

  append(...children: FakeElement[]) {
    for (const child of children) child.parent = this;
    this.children.push(...children);
  }
  replaceChildren(...children: FakeElement[]) {
    this.children = children;
  }
  remove() {
    if (this.parent) this.parent.children = this.parent.children.filter((one) => one !== this);
  }
  setAttribute() {}
  /**
   * Returns undefined, so code that compares an attribute before writing it finds a difference
   * each time.
   */
  getAttribute() {}
  /** The visible text. */
  get text(): string {
    // A hidden element also hides the text of its children, as in a browser.
    if (this.hidden) return "";
    return [this.textContent, ...this.children.map((child) => child.text)].join("");
  }
}

/**
 * All tests share this body, so a test that creates a layer must destroy it. Otherwise the next
 * one would find the old root as the first child.
 */
const body = new FakeElement();

beforeEach(() => {
  // `NameLayer` reads `Date`, and the animated flag colours read `performance`.
  vi.useFakeTimers({ toFake: ["Date", "performance"], now: 1000 });
  vi.stubGlobal("document", { body, createElement: () => new FakeElement() });
  vi.stubGlobal("innerWidth", 100);
  vi.stubGlobal("innerHeight", 100);
  // Vitest calls the returned function after each test.
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

const map = ["rrrrr.....", "bbbbb.....", "g.........", ".........."];
const players = { red: {}, blue: {}, green: {} };

it("shows the names of players whose land is visible and large enough", () => {
  const { game, match, players: all, advance, tickLayer } = pageMatch({ map, players }, "red");
  const layer = new NameLayer(match);
  layer.init();
  advance();
  tickLayer(layer);
  const blue = match.game.player("blue");
  const place = vi.spyOn(blue, "nameLocation").mockReturnValue({ x: 4, y: 2, size: 2.9 });
  // The name looks like markup, so the expected text also proves that it is shown literally.
  vi.spyOn(blue, "name").mockReturnValue("<b>");
  let onScreen = 4;
  // Blue's place has x = 4. Comparing x with `onScreen` moves the name off the screen without
  // touching the camera.
  vi.spyOn(match.transformHandler, "isOnScreen").mockImplementation(({ x }) => x === onScreen);
  const namesAt = (scale: number) => {
    match.transformHandler.override(0, 0, scale);
    // Labels are checked only when more than 100 ms have passed since the last check, so each call
    // must move the clock further than that.
    vi.advanceTimersByTime(1000);
    layer.renderLayer();
    return body.text;
  };
  // The label must reach 7 pixels: at scale 3 this place stays below that, at scale 4 it doesn't.
  expect(namesAt(3)).toBe("");
  expect(namesAt(4)).toBe("<b>2.50K");
  place.mockReturnValue({ x: 4, y: 2, size: 10 });
  expect(namesAt(16)).toBe("<b>2.50K");
  // Large names are hidden only above scale 17, so the same place is visible at 16 and hidden at
  // 18, where it exceeds 100 pixels.
  expect(namesAt(18)).toBe("");
  onScreen = 5;
  expect(namesAt(16)).toBe("");
  onScreen = 4;

  expect(namesAt(4)).toBe("<b>2.50K");
  match.eventBus.emit(new AlternateViewEvent(true));
  // The event hides the root itself, so no new frame is needed.
  expect(body.text).toBe("");
  match.eventBus.emit(new AlternateViewEvent(false));
  expect(namesAt(4)).toBe("<b>2.50K");

  // A name is hidden while it has no place.
  place.mockReturnValue(undefined);
  expect(namesAt(4)).toBe("");
  place.mockReturnValue({ x: 4, y: 2, size: 10 });
  expect(namesAt(4)).toBe("<b>2.50K");
  advance(() => {
    // Iterates over a copy, because blue's tiles change while red conquers them.
    for (const tile of [...all.blue.tiles()]) all.red.conquer(tile);
  });
  expect(game.player("blue").isAlive()).toBe(false);
  // The spy still returns a place, so the name disappears only because blue is dead.
  expect(namesAt(4)).toBe("");
  layer.destroy();
  expect(body.children).toEqual([]);
});

it("stretches names while the camera zooms, and redraws them after it or when it zooms far", () => {
  const { match, advance } = pageMatch({ map, players }, "red");
  const layer = new NameLayer(match);
  layer.init();
  advance();
  const blue = match.game.player("blue");
  vi.spyOn(blue, "nameLocation").mockReturnValue({ x: 4, y: 2, size: 9 });
  vi.spyOn(match.transformHandler, "isOnScreen").mockImplementation(({ x }) => x === 4);
  const [root] = body.children;
  const sizeAt = (scale: number, ms: number) => {
    match.transformHandler.override(0, 0, scale);
    vi.advanceTimersByTime(ms);
    layer.renderLayer();
    const stretch = /scale\((.*)\)/.exec(String(root.style.transform))?.[1];
    // Only blue's place passes the `isOnScreen` spy, so the first child is blue's label.
    return [stretch, root.children[0].style.scale];
  };
  // Nothing has been drawn yet, so the stretch is 10 / 0 = Infinity, which is out of range and
  // forces drawing at scale 10.
  expect(sizeAt(10, 1000)).toEqual(["1", "10"]);
  expect(sizeAt(12, 100)).toEqual(["1.2", "10"]);
  expect(sizeAt(14, 100)).toEqual(["1.4", "10"]);
  // The scale has now rested for 150 ms, so the names are drawn for 14.
  expect(sizeAt(14, 150)).toEqual(["1", "14"]);
  // 7 / 14 = 0.5 is below the minimum of 0.6, so the names are redrawn at once, although the
  // camera has just zoomed.
  expect(sizeAt(7, 100)).toEqual(["1", "7"]);
  layer.destroy();
});

it("shows icons for a player's state and relation to this page's player", () => {
  const { game, players: all, match, advance } = pageMatch({ map, players }, "red");
  const { red, blue, green } = all;
  const iconsOf = (id: string) =>
    getPlayerIcons({
      game: match.game,
      player: match.game.player(id),
      includeAllianceIcon: true,
      firstPlace: findLargestPlayer(match.game),
    }).map((icon) => (icon.kind === "emoji" ? icon.text : icon.src.replace(/.*\/|\.svg/g, "")));

  const redLand = game.ref(8, 0);
  advance(() => {
    // Gives red more land than blue and thereby the crown. The tile is also the target of green's
    // hydrogen bomb.
    red.conquer(redLand);
    blue.markTraitor();
    blue.createAllianceRequest(red);
    blue.sendEmoji(green, "🙊");
    blue.buildUnit(UnitType.AtomBomb, game.ref(0, 1), { targetTile: game.ref(0, 2) });
    red.target(blue);
    green.addEmbargo(red, false);
    green.sendEmoji(AllPlayers, "👋");
    green.buildUnit(UnitType.AtomBomb, game.ref(0, 2), { targetTile: game.ref(0, 2) });
    green.buildUnit(UnitType.HydrogenBomb, game.ref(0, 2), { targetTile: redLand });
    red.buildUnit(UnitType.AtomBomb, game.ref(0, 0), { targetTile: game.ref(0, 2) });
  });
  // Red's own bomb adds no icon, because nukes are shown for other players only.
  expect(iconsOf("red")).toEqual(["CrownIcon"]);
  // Blue's emoji is missing because it went to green, and the nuke is white because it targets
  // green's land.
  expect(iconsOf("blue")).toEqual([
    "TraitorIcon",
    "AllianceRequestBlackIcon",
    "TargetIcon",
    "NukeIconWhite",
  ]);
  // One of green's two bombs targets red's land, which is enough to make their single icon red.
  expect(iconsOf("green")).toEqual(["👋", "EmbargoBlackIcon", "NukeIconRed"]);
});

it("makes the traitor icon flash faster towards the end", () => {
  const { match, advance } = pageMatch({ map, players }, "red");
  advance();
  const traitor = match.game.player("blue");
  const periods = [200, 152, 75, 0].map((ticks) => {
    vi.spyOn(traitor, "getTraitorRemainingTicks").mockReturnValue(ticks);
    return flashPeriod(traitor);
  });
  // Above 15 seconds there is no flash. 152 ticks are rounded to 15 seconds and get the longest
  // period.
  expect(periods).toEqual(["", "1.00s", "0.90s", "0.20s"]);
});

const flag = {
  layers: { b: { name: "bend-left" } },
  color: { r: { color: "#d00", name: "Red" }, g: { color: "gold-glow", name: "Gold" } },
};

// Keys missing from the catalogue are used as plain names, so `star` works and `00ff00` gets a
// "#". `constructor` counts as such a name because only own properties are looked up. A layer is
// dropped if its picture has characters such as dots, slashes or quotes, or if its colour is empty
// or has a space. The other layers are still drawn.
it.each([
  ["!b-r_star-00ff00", ["bend-left #d00", "star #00ff00"]],
  ["!b-g", ["bend-left flag-color-gold-glow"]],
  ["!../../x-r_constructor-r", ["constructor #d00"]],
  ['!star-r_a"),url("https:/evil-r', ["star #d00"]],
  ["!star-two words_star_star-", []],
])("draws only the valid layers of the flag %s", (code, layers) => {
  const target = new FakeElement();
  renderPlayerFlag(code, target as unknown as HTMLElement, { flag });
  const drawn = target.children.map(({ style, className }) => {
    // Matches only a picture directly inside the folder, so a path with further slashes would
    // appear as "undefined".
    const picture = /^url\("\/flags\/custom\/([^/"]+)\.svg"\) center/.exec(String(style.mask))?.[1];
    return `${picture} ${style.backgroundColor ?? className}`;
  });
  expect(drawn).toEqual(layers);
});
