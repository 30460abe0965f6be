/*
 * Checks the rail types of a path, then runs a `RailroadLayer` on a test match and reads the tiles
 * back from the pixels it painted. The functions of `openRailroads` add one update and advance the
 * game, but the layer reacts only when `tickLayer` is called. The stubbed `document` gives the
 * tests access to the canvas of the layer.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { drawnMap } from "../../../simulation/testing/drawnMaps";
import { RailTilePaintedEvent } from "../../session/events/screenEvents";
import { PixelCanvas } from "../testing/PixelCanvas";
import { pageMatch } from "../testing/pageMatch";
import { RailroadLayer } from "./RailroadLayer";
import { RailType, railTilesWithTypes } from "./railTypes";

it("finds the type of each rail from the path of its railroad", () => {
  const map = drawnMap("....", "....", "....", "....");
  const { HORIZONTAL, VERTICAL, TOP_LEFT, TOP_RIGHT, BOTTOM_LEFT, BOTTOM_RIGHT } = RailType;
  const typesOf = (...path: [number, number][]) =>
    railTilesWithTypes(
      map,
      path.map(([x, y]) => map.ref(x, y)),
    ).map(({ type }) => type);

  // A path around a square, in both directions.
  const square: [number, number][] = [
    [1, 0],
    [2, 0],
    [2, 1],
    [2, 2],
    [1, 2],
    [0, 2],
    [0, 1],
    [0, 0],
    [1, 0],
  ];
  const corners = [
    HORIZONTAL,
    BOTTOM_LEFT,
    VERTICAL,
    TOP_LEFT,
    HORIZONTAL,
    TOP_RIGHT,
    VERTICAL,
    BOTTOM_RIGHT,
    HORIZONTAL,
  ];
  expect(typesOf(...square)).toEqual(corners);
  // `reverse` changes both arrays in place. The types merely swap their order, because a corner
  // does not depend on the direction of travel.
  expect(typesOf(...square.reverse())).toEqual(corners.reverse());
  expect(typesOf()).toEqual([]);
  expect(typesOf([1, 1])).toEqual([VERTICAL]);
  // The diagonal step fits neither a straight rail nor a corner, so the tiles on both sides of it
  // fall back to vertical.
  expect(typesOf([0, 0], [1, 1], [2, 1])).toEqual([VERTICAL, VERTICAL, HORIZONTAL]);
});

let canvas: PixelCanvas | undefined;

beforeEach(() => {
  canvas = undefined;
  // Remembers the canvas that was created last, which `rails` inspects. The function returned
  // below runs after each test.
  vi.stubGlobal("document", { createElement: () => (canvas = new PixelCanvas()) });
  return () => vi.unstubAllGlobals();
});

const row = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, i) => from + i);

/** A match on one row of land, with functions that build and destroy railroads. */
function openRailroads() {
  // Paths along a single row have horizontal rails, and the canvas has two pixels per tile: the
  // rail of tile 5 covers pixels 9 and 10 at height -1, so `rails` looks for `10,-1`.
  const page = pageMatch({ map: ["r".repeat(30)], players: { red: {} } }, "red");
  const { game, advance } = page;
  const dust: number[] = [];
  page.match.eventBus.on(RailTilePaintedEvent, ({ tile }) => dust.push(tile));
  return {
    ...page,
    build: (id: number, tiles: number[]) =>
      advance(() => game.addUpdate({ type: GameUpdateType.RailroadConstructionEvent, id, tiles })),
    snap: (
      originalId: number,
      newId1: number,
      tiles1: number[],
      newId2: number,
      tiles2: number[],
    ) =>
      advance(() =>
        game.addUpdate({
          type: GameUpdateType.RailroadSnapEvent,
          originalId,
          newId1,
          newId2,
          tiles1,
          tiles2,
        }),
      ),
    destroy: (id: number) =>
      advance(() => game.addUpdate({ type: GameUpdateType.RailroadDestructionEvent, id })),
    /** The tiles that have rails on the canvas. */
    rails: () => row(0, 29).filter((x) => `${2 * x},-1` in (canvas?.painted() ?? {})),
    // Empties the list, so that a call sees only the dust raised since the previous one. Sorting
    // is needed because tiles arrive from both ends.
    dust: () => dust.splice(0).sort((a, b) => a - b),
  };
}

it("builds a railroad from both ends, and keeps rails that another railroad uses", () => {
  const { match, tickLayer, advance, build, snap, destroy, rails, dust } = openRailroads();
  const layer = new RailroadLayer(match);
  layer.init();
  const tick = () => {
    advance();
    tickLayer(layer);
  };
  build(1, row(0, 19));
  tickLayer(layer);
  expect(rails()).toEqual([]);
  tick();
  expect(rails()).toEqual([...row(0, 2), ...row(17, 19)]);
  tick();
  expect(dust()).toEqual([...row(0, 5), ...row(14, 19)]);

  // Another tick of the layer without an update builds nothing twice.
  tickLayer(layer);
  destroy(1);
  tickLayer(layer);
  expect(rails()).toEqual([]);
  expect(dust().length).toBeGreaterThan(0);

  build(2, row(0, 19));
  tickLayer(layer);
  tick();
  // Only the outer tiles of railroad 2 are laid at this point, and the snap has to fill in the
  // middle at once.
  snap(2, 3, row(0, 9), 4, row(10, 19));
  tickLayer(layer);
  expect(rails()).toEqual(row(0, 19));
  // Shares tiles 5 to 9 with railroad 3 and 10 to 12 with railroad 4, so these have to outlast the
  // removal of both.
  build(5, row(5, 12));
  tickLayer(layer);
  tick();
  tick();
  destroy(3);
  tickLayer(layer);
  expect(rails()).toEqual(row(5, 19));
  destroy(4);
  tickLayer(layer);
  expect(rails()).toEqual(row(5, 12));
});

it("shows railroads from before its first tick, and those it has missed for a while", () => {
  const { match, tickLayer, advance, build, destroy, rails, dust } = openRailroads();
  build(1, row(0, 9));
  const layer = new RailroadLayer(match);
  layer.init();
  tickLayer(layer);
  expect(rails()).toEqual(row(0, 9));

  // The layer misses the next ticks.
  build(2, row(20, 29));
  // The layer has to reach the final state in a single tick, with no gradual growth and no dust
  // for either change.
  destroy(1);
  for (let i = 0; i < 20; i++) advance();
  tickLayer(layer);
  expect(rails()).toEqual(row(20, 29));
  expect(dust()).toEqual([]);
});
