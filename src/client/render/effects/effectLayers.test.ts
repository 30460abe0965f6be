/*
 * Runs both effect layers against a simulated match and compares what they draw, as a sorted list
 * of names. Fake canvases write each named picture, text and circle to the shared `drawn` array,
 * and `pictureOf` empties it, lets 50 ms pass and renders one frame. A test changes the game
 * inside `advance`, lets the layer tick to notice it, and only then asks for the picture.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { GameMode, UnitType } from "../../../protocol/vocabulary";
import type { Unit } from "../../../simulation/model/Unit";
import { RailTilePaintedEvent } from "../../session/events/screenEvents";
import type { Layer } from "../Layer";
import { fxSheetUrls } from "../sprites/effects/fxSprites";
import { pageMatch } from "../testing/pageMatch";
import { FxLayer } from "./FxLayer";
import { UILayer } from "./UILayer";

/** Since the last call of `pictureOf`: names of pictures, texts, and "ring" for each circle. */
let drawn: string[] = [];

/**
 * Serves as canvas and as its own context, so anything drawn through either ends up in the same
 * object.
 */
class FakeCanvas {
  name = "";
  canvas = this;

  getContext() {
    return this;
  }
  drawImage(picture: { name: string }) {
    // A canvas takes over the name of the picture drawn on it, so a sprite is still recognised
    // after being copied through another canvas.
    this.name = picture.name;
    if (picture.name) drawn.push(picture.name);
  }
  fillText(text: string) {
    drawn.push(text);
  }
  arc() {
    drawn.push("ring");
  }
  getImageData() {
    // Without data, a loop over the pixels has nothing to do.
    return { data: [] };
  }
  putImageData() {}
  clearRect() {}
  save() {}
  restore() {}
  setLineDash() {}
  beginPath() {}
  moveTo() {}
  lineTo() {}
  stroke() {}
  fill() {}
}

beforeEach(() => {
  // Turned round to lead from URL to name, so that a bitmap can be named after the `src` of its
  // image.
  const names = new Map(Array.from(fxSheetUrls, ([name, url]) => [url, name]));
  // Only the performance clock is faked. Promises and timeouts run on, which the wait for the
  // sprites needs.
  vi.useFakeTimers({ toFake: ["performance"] });
  vi.stubGlobal("document", {
    visibilityState: "visible",
    createElement: () => new FakeCanvas(),
  });
  vi.stubGlobal("navigator", {});
  // Keeps the output quiet and also records the message that `openFxLayer` waits for.
  vi.spyOn(console, "log").mockImplementation(() => {});
  vi.stubGlobal(
    "Image",
    class {
      src = "";
      async decode() {}
    },
  );
  vi.stubGlobal("createImageBitmap", async ({ src }: HTMLImageElement) => ({
    name: names.get(src),
    width: 100,
    height: 10,
  }));
  // Vitest runs the returned function after each test.
  return () => {
    vi.restoreAllMocks();
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

/** Ignores pictures: they were counted when the layer drew them to its own canvas. */
class Screen extends FakeCanvas {
  override drawImage() {}
}

function pictureOf(layer: Layer): string[] {
  drawn = [];
  vi.advanceTimersByTime(50);
  layer.renderLayer?.(new Screen() as unknown as CanvasRenderingContext2D);
  // Sorted, so that expectations do not depend on the order of drawing.
  return drawn.sort();
}

/**
 * Thirty rows of water. Each test map puts one row of land owners above them, which makes 31.
 */
const sea = Array(30).fill("~".repeat(30));

async function openFxLayer() {
  const page = pageMatch(
    { map: [`rb${"~".repeat(28)}`, ...sea], players: { red: {}, blue: {} } },
    "red",
  );
  const layer = new FxLayer(page.match);
  layer.init();
  // The sheets load asynchronously, and a picture taken earlier could lack its sprites.
  await vi.waitFor(() => {
    expect(console.log).toHaveBeenCalledWith("FX sprites loaded successfully");
  });
  page.advance();
  page.tickLayer(layer);
  return { ...page, layer };
}

it.each([
  ["a bomb that fell", UnitType.AtomBomb, true, ["Nuke", "ring"]],
  ["a bomb shot down", UnitType.HydrogenBomb, false, ["SAMExplosion", "ring"]],
  ["a warship", UnitType.Warship, false, ["SinkingShip", "UnitExplosion"]],
  ["a shell that hit", UnitType.Shell, true, ["MiniExplosion"]],
  ["a shell that missed", UnitType.Shell, false, []],
  ["a train that arrived", UnitType.Train, true, []],
  ["a train that did not arrive", UnitType.Train, false, ["MiniExplosion"]],
  ["a city", UnitType.City, false, ["BuildingExplosion"]],
  ["a transport ship", UnitType.TransportShip, true, []],
])("shows the end of %s once, whenever the layer ticks", async (_, type, reached, effects) => {
  const { game, players, layer, advance, tickLayer } = await openFxLayer();
  // In the second round the layer sleeps through the tick in which the unit ends, and has to catch
  // up on two ticks at once. Both rounds expect the effect exactly once.
  for (const ticksBetween of [true, false]) {
    let unit!: Unit;
    advance(() => {
      unit = players.blue.buildUnit(type, game.ref(15, 15));
    });
    tickLayer(layer);
    advance(() => {
      // Has to be set before the unit is deleted, so that its end counts as a hit.
      if (reached) unit.setReachedTarget();
      unit.delete(false);
    });
    if (ticksBetween) tickLayer(layer);
    advance();
    tickLayer(layer);
    expect(pictureOf(layer)).toEqual(effects);
    // Ten seconds outlast the effects, so an empty picture also shows that none was started twice.
    vi.advanceTimersByTime(10_000);
    expect(pictureOf(layer)).toEqual([]);
  }
});

it("shows no effects of old events, and marks only the player's own conquests", async () => {
  const { game, players, layer, advance, tickLayer } = await openFxLayer();
  const { red, blue } = players;
  advance(() => {
    red.buildUnit(UnitType.City, game.ref(5, 5)).delete(false);
    game.conquerPlayer(red, blue);
  });
  // Twelve ticks without the layer make the events older than the 10 ticks that `recentUpdates`
  // allows.
  for (let i = 0; i < 12; i++) advance();
  tickLayer(layer);
  // Here red, the player of this page, is the one conquered, so no effect may appear.
  advance(() => game.conquerPlayer(blue, red));
  tickLayer(layer);
  expect(pictureOf(layer)).toEqual([]);
  advance(() => game.conquerPlayer(red, blue));
  tickLayer(layer);
  expect(pictureOf(layer)).toEqual(["Conquest"]);
});

it("keeps some dust for a player who switches the effects on again", async () => {
  // Fixes the random choices, so that the amount of dust is the same in each run.
  vi.spyOn(Math, "random").mockReturnValue(0);
  const { match, layer } = await openFxLayer();
  match.userSettings.toggleFxLayer();
  // Of 500 painted tiles, only 100 leave dust for later, so the waiting list is limited.
  for (let tile = 0; tile < 500; tile++) match.eventBus.emit(new RailTilePaintedEvent(tile));
  expect(pictureOf(layer)).toEqual([]);
  match.userSettings.toggleFxLayer();
  expect(pictureOf(layer)).toEqual(Array(100).fill("Dust"));
});

it("shows the targets of the player's ships and the team's bombs, and the player's income", () => {
  const { game, players, match, advance, tickLayer } = pageMatch(
    {
      map: ["r".repeat(30), ...sea],
      players: { red: { team: "Red" }, rose: { team: "Red" }, blue: { team: "Blue" } },
      config: { gameMode: GameMode.Team, playerTeams: 2 },
    },
    "red",
  );
  const layer = new UILayer(match);
  layer.init();
  match.transformHandler.override(0, 0, 2);
  const target = { targetTile: game.ref(20, 20) };
  let ship!: Unit;
  advance(() => {
    ship = players.red.buildUnit(UnitType.TransportShip, game.ref(5, 5), target);
    // Rose is on red's team and blue is not. Of these units only rose's bomb may be marked, and
    // neither player's gold may show.
    for (const player of [players.rose, players.blue]) {
      player.buildUnit(UnitType.TransportShip, game.ref(5, 5), target);
      player.buildUnit(UnitType.AtomBomb, game.ref(5, 5), target);
      player.addGold(1500n, game.ref(9, 9));
    }
    players.red.addGold(1500n, game.ref(9, 9));
  });
  tickLayer(layer);
  // A naval target draws three circles: the inner ring, the outer ring and its shadow. A bomb's
  // area draws two.
  const shipRings = Array(3).fill("ring");
  const bombRings = Array(2).fill("ring");
  expect(pictureOf(layer)).toEqual(["+ 2K", ...shipRings, ...bombRings]);

  // The number lasts 1000 ms and is gone, while the rings stay as long as their units do.
  vi.advanceTimersByTime(1000);
  expect(pictureOf(layer)).toEqual([...shipRings, ...bombRings]);
  advance(() => ship.orderBoatRetreat());
  tickLayer(layer);
  // Only 50 ms of the 150 ms fade have passed, so all five circles are still there. The next
  // picture comes 250 ms later, after its end.
  expect(pictureOf(layer)).toHaveLength(5);
  vi.advanceTimersByTime(200);
  expect(pictureOf(layer)).toEqual(bombRings);
});
