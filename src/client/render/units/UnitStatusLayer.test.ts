/*
 * Checks the bars and the selection frame of UnitStatusLayer by the colours of the painted pixels.
 * `openMatch` puts one red unit at (15, 15) and lets the test change it in the same `advance`
 * call. The table of cases measures the bars of structures with `fillFrom`, and the last test
 * takes a warship through damage, selection, movement and removal.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { UnitType } from "../../../protocol/vocabulary";
import type { Unit } from "../../../simulation/model/Unit";
import { UnitSelectionEvent } from "../../session/events/screenEvents";
import { paintedBy, stubCanvases } from "../testing/PixelCanvas";
import { pageMatch } from "../testing/pageMatch";
import { UnitStatusLayer } from "./UnitStatusLayer";

beforeEach(() => {
  vi.useFakeTimers();
  stubCanvases();
  return () => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

const rows = Array(30).fill("r".repeat(30));

function openMatch(type: UnitType, begin: (unit: Unit) => void) {
  const page = pageMatch({ map: rows, players: { red: {} } }, "red");
  let unit!: Unit;
  page.advance(() => {
    unit = page.players.red.buildUnit(type, page.game.ref(15, 15));
    begin(unit);
  });
  const layer = new UnitStatusLayer(page.match);
  layer.init();
  /** The pixels on the screen after all units have stopped moving. */
  const painted = () => {
    vi.advanceTimersByTime(1000);
    return paintedBy(layer, page.match);
  };
  return { ...page, unit, layer, painted };
}

/** The colour and length of the filled part of a bar, which begins at (x, y). */
function fillFrom(painted: Record<string, string>, x: number, y: number) {
  const color = painted[`${x},${y}`];
  let length = 0;
  // Without the check for undefined, a missing bar would match the empty pixels beside it and the
  // loop would not end.
  while (color !== undefined && painted[`${x + length},${y}`] === color) length++;
  return { color, length };
}

const red = "rgb(232, 25, 25)";
const orange = "rgb(240, 122, 25)";
const yellow = "rgb(202, 231, 15)";
const green = "rgb(44, 239, 18)";

// The number is how many ticks pass before the bar is read. A structure's bar has 12 tiles to
// fill, so a length of 7 means a progress from 7/12 to just under 8/12, which lies in the third
// quarter and is yellow.
it.each<[string, UnitType, (unit: Unit) => void, number, { color?: string; length: number }]>([
  ["a finished city", UnitType.City, () => {}, 1, { length: 0 }],
  [
    "a city just begun",
    UnitType.City,
    (city) => city.setUnderConstruction(true),
    1,
    { color: red, length: 1 },
  ],
  [
    "a city half built",
    UnitType.City,
    (city) => city.setUnderConstruction(true),
    12,
    { color: yellow, length: 7 },
  ],
  [
    "a silo that reloads",
    UnitType.MissileSilo,
    (silo) => silo.launch(),
    30,
    { color: orange, length: 4 },
  ],
  [
    "a port marked for removal",
    UnitType.Port,
    (port) => port.markForDeletion(),
    2,
    { color: green, length: 11 },
  ],
])("shows the progress of %s", (_, type, begin, ticks, expected) => {
  const { layer, advance, tickLayer, painted } = openMatch(type, begin);
  for (let i = 0; i < ticks; i++) advance();
  tickLayer(layer);
  // The fill starts 6 tiles left of the unit and 6 below it, at (15 - 6, 15 + 6).
  expect(fillFrom(painted(), 9, 21)).toEqual({ color: undefined, ...expected });
});

it("shows the health of a damaged warship, and the box around the selected one", () => {
  const { game, unit, match, layer, advance, tickLayer, painted } = openMatch(
    UnitType.Warship,
    () => {},
  );
  tickLayer(layer);
  expect(painted()).toEqual({});
  advance(() => {
    unit.modifyHealth(-300);
    unit.touch();
  });
  tickLayer(layer);
  // A warship's bar has 9 tiles to fill. Six yellow ones put the health between two thirds and
  // three quarters.
  expect(fillFrom(painted(), 11, 9)).toEqual({ color: yellow, length: 6 });

  match.eventBus.emit(new UnitSelectionEvent(match.game.unit(unit.id())!, true));
  // Full health removes the bar, so that the pixels left are those of the frame.
  advance(() => {
    unit.modifyHealth(300);
    unit.move(game.ref(16, 15));
  });
  tickLayer(layer);
  const box = Object.keys(painted()).map((place) => place.split(",").map(Number));
  // Around (16, 15) the dots of a side lie at -5, -3, -1, 1, 3 and 5, which makes 6 on each of 4
  // sides.
  expect(box).toHaveLength(24);
  for (const [x, y] of box) {
    expect(Math.max(Math.abs(x - 16), Math.abs(y - 15))).toBe(6);
    // The dots keep to tiles with an even sum of x and y, so the pattern doesn't shift with the
    // ship.
    expect((x + y) % 2).toBe(0);
  }
  // No release event is sent here. The frame must vanish because the unit is no longer active.
  advance(() => unit.delete(false));
  tickLayer(layer);
  expect(painted()).toEqual({});
});
