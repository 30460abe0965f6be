/*
 * Drives a UnitLayer through a simulated match and compares the pixels it paints, keyed by "x,y",
 * with the expected looks. The tests change units inside `advance`, pass the changes to the layer
 * with `tickLayer`, and then read the screen. The stub sprites are named after unit type and
 * colour, so a pixel tells which look the layer chose. The last test reads events from the bus
 * instead of pixels.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { UnitType } from "../../../protocol/vocabulary";
import type { Unit } from "../../../simulation/model/Unit";
import type { Color } from "../../session/colors/Color";
import type { Theme } from "../../session/colors/Theme";
import { AlternateViewEvent, MouseUpEvent } from "../../session/events/inputEvents";
import { MoveWarshipIntentEvent } from "../../session/events/intentEvents";
import { UnitSelectionEvent } from "../../session/events/screenEvents";
import type { UnitView } from "../../session/view/UnitView";
import type { UnitSprites } from "../sprites/UnitSprites";
import { paintedBy, stubCanvases } from "../testing/PixelCanvas";
import { pageMatch } from "../testing/pageMatch";
import { UnitLayer } from "./UnitLayer";

// Vitest runs the returned function after each test, so the fake clock and the stubbed globals
// don't leak into the next one.
beforeEach(() => {
  vi.useFakeTimers();
  stubCanvases();
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

/**
 * A sprite of 1 by 1 lands exactly on its unit's tile, since the layer's offset Math.round(-1 / 2)
 * is zero.
 */
const sprites = {
  loadAllSprites: async () => {},
  recolor: () => {},
  isSpriteLoaded: () => true,
  getColoredSprite: (unit: UnitView, _: Theme, territory?: Color) => ({
    name: `${unit.type()} ${territory?.toHex() ?? `of ${unit.owner().id()}`}`,
    width: 1,
    height: 1,
  }),
} as unknown as UnitSprites;

const rows = ["rr~~~~~~~~", ...Array(18).fill("~~~~~~~~~~"), "bb~~~====="];

function openMatch() {
  const page = pageMatch({ map: rows, players: { red: {}, blue: {} } }, "red");
  const layer = new UnitLayer(page.match, sprites);
  layer.init();
  /** The units on the screen after all of them have stopped moving. */
  const painted = () => {
    // A step lasts less than 720 ms, 1.2 times a pause below 600 ms, so a second is enough to
    // finish it.
    vi.advanceTimersByTime(1000);
    return paintedBy(layer, page.match);
  };
  return { ...page, layer, painted };
}

it("colours units by owner, and in the alternate view by their relation to the player", () => {
  const { game, players, match, layer, advance, tickLayer, painted } = openMatch();
  const { red, blue } = players;
  advance(() => {
    const port = red.buildUnit(UnitType.Port, game.ref(1, 0));
    const trader = blue.buildUnit(UnitType.TradeShip, game.ref(5, 5), { targetUnit: port });
    blue.buildUnit(UnitType.Warship, game.ref(7, 5)).setTargetUnit(trader);
    blue.buildUnit(UnitType.Warship, game.ref(9, 5));
  });
  tickLayer(layer);
  expect(painted()).toEqual({
    "5,5": "Trade Ship of blue",
    "7,5": "Warship #c80000",
    "9,5": "Warship of blue",
  });

  // The handler redraws at once, without a tick. The trade ship gets red's own colour although
  // blue owns it, because it sails to red's port. The relation also replaces the colour of the
  // attacking warship.
  match.eventBus.emit(new AlternateViewEvent(true));
  const theme = match.game.config().theme();
  expect(painted()).toEqual({
    "5,5": `Trade Ship ${theme.selfColor().toHex()}`,
    "7,5": `Warship ${theme.enemyColor().toHex()}`,
    "9,5": `Warship ${theme.enemyColor().toHex()}`,
  });
});

it("draws trails without gaps, and repairs them after a crossing trail is removed", () => {
  const { game, players, layer, advance, tickLayer, painted } = openMatch();
  let bomb!: Unit;
  let ship!: Unit;
  advance(() => {
    bomb = players.blue.buildUnit(UnitType.AtomBomb, game.ref(2, 3));
    ship = players.red.buildUnit(UnitType.TransportShip, game.ref(4, 1));
  });
  tickLayer(layer);
  advance(() => bomb.move(game.ref(6, 3)));
  advance(() => ship.move(game.ref(4, 5)));
  tickLayer(layer);
  const bombTrail = ["2,3", "3,3", "4,3", "5,3", "6,3"];
  expect(Object.keys(painted()).sort()).toEqual([...bombTrail, "4,1", "4,2", "4,4", "4,5"].sort());

  advance(() => ship.delete(false));
  advance();
  tickLayer(layer);
  const left = painted();
  expect(Object.keys(left).sort()).toEqual(bombTrail);
  // Clearing the ship's trail also erased (4, 3), where the trails crossed, so the bomb's colour
  // must be painted there again.
  expect(left["4,3"]).toBe(left["3,3"]);
});

it("moves a ship evenly between ticks while the camera is close", () => {
  const { game, players, match, layer, advance, tickLayer } = openMatch();
  let ship!: Unit;
  advance(() => {
    ship = players.blue.buildUnit(UnitType.TradeShip, game.ref(0, 9));
  });
  tickLayer(layer);
  match.transformHandler.override(0, 0, 10);
  const places: number[] = [];
  // A new tile comes every 5 frames of 20 ms, but a step is spread over 120 ms. The ship is thus
  // at about 0.83 when its second step starts, and goes on from there instead of jumping to 1.
  for (const x of [1, 2, 3, 4, 5, 6]) {
    advance(() => ship.move(game.ref(x, 9)));
    tickLayer(layer);
    for (let frame = 0; frame < 5; frame++) {
      vi.advanceTimersByTime(20);
      places.push(Number.parseFloat(Object.keys(paintedBy(layer, match))[0]));
    }
  }
  const steps = places.slice(1).map((place, i) => place - places[i]);
  // A fifth of a tile, at most a pixel more or less.
  expect(Math.min(...steps)).toBeGreaterThan(0.09);
  expect(Math.max(...steps)).toBeLessThan(0.31);
});

it("selects the player's nearest warship, and sends it to the place of the next click", () => {
  const { game, players, match, layer, end, advance, tickLayer } = openMatch();
  let nearest!: Unit;
  advance(() => {
    players.blue.buildUnit(UnitType.Warship, game.ref(5, 12));
    players.red.buildUnit(UnitType.Warship, game.ref(5, 7));
    nearest = players.red.buildUnit(UnitType.Warship, game.ref(5, 9));
  });
  tickLayer(layer);
  const events: string[] = [];
  match.eventBus.on(UnitSelectionEvent, ({ unit, isSelected }) => {
    events.push(`${isSelected ? "select" : "release"} ${unit?.id()}`);
  });
  match.eventBus.on(MoveWarshipIntentEvent, ({ unitId, tile }) => {
    events.push(`send ${unitId} to ${game.x(tile)},${game.y(tile)}`);
  });
  const click = (x: number, y: number) => match.eventBus.emit(new MouseUpEvent(x, y));

  // The same click selects a ship further down, so here it is the ghost structure that must keep
  // it from doing so.
  match.uiState.ghostStructure = UnitType.City;
  click(5, 12);
  match.uiState.ghostStructure = null;
  // Clicks outside the map, on land and on a lake do nothing.
  click(-1, 5);
  click(0, 0);
  click(7, 19);
  expect(events).toEqual([]);

  // The click hits blue's warship, which must be passed over. Of red's two, the one at (5, 9) is 3
  // tiles away and the other 5. The lake click in between neither sends nor releases the ship.
  const id = nearest.id();
  click(5, 12);
  click(7, 19);
  click(2, 3);
  expect(events.splice(0)).toEqual([`select ${id}`, `send ${id} to 2,3`, `release ${id}`]);

  click(5, 12);
  advance(() => nearest.delete(false));
  advance();
  tickLayer(layer);
  expect(events.splice(0)).toEqual([`select ${id}`, `release ${id}`]);

  // Red still has the warship at (5, 7), so the silence isn't due to a lack of ships.
  end();
  click(5, 12);
  expect(events).toEqual([]);
});
