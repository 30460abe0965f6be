/*
 * Runs the markers on a small match and compares what they paint. The stubbed document hands out
 * canvases that record names and texts instead of pixels, and the replaced icon factory and font
 * supply those. The single test follows one city through capture, panning, zooming and deletion,
 * so its steps depend on their order.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { UnitType } from "../../../../protocol/vocabulary";
import type { ColorPair } from "../../../session/colors/Theme";
import { PanEvent } from "../../../session/events/inputEvents";
import { pageMatch } from "../../testing/pageMatch";
import type { BitmapFont } from "./BitmapFont";
import type { MarkerKind, MarkerState, StructureIconFactory } from "./StructureIconFactory";
import { StructureMarkers } from "./StructureMarkers";

/** A canvas that lists the pictures and texts drawn since it was last cleared. */
class DrawingList {
  width = 0;
  height = 0;
  drawn: string[] = [];
  getContext = () => this;
  /**
   * A repaint begins by clearing the canvas, so the list holds just the latest painting.
   */
  clearRect = () => {
    this.drawn = [];
  };
  drawImage({ name }: { name: string }, ...place: number[]): void {
    // The last four arguments are the target rectangle. Its centre minus the 128 pixel margin is
    // the position: a 28 pixel icon with left at 115 gives 115 + 14 - 128 = 1.
    const [left, top, width, height] = place.slice(-4);
    this.drawn.push(`${name} at ${left + width / 2 - 128},${top + height / 2 - 128}`);
  }
}

let picture: DrawingList;
beforeEach(() => {
  vi.stubGlobal("document", {
    createElement: () => {
      picture = new DrawingList();
      return picture;
    },
  });
  return () => vi.unstubAllGlobals();
});

const icons = {
  createTexture(type: UnitType, { dark }: ColorPair, kind: MarkerKind, state: MarkerState) {
    const name = [dark.toHex(), kind, type, state.isMarkedForDeletion ? "crossed out" : ""];
    return { sheet: { name: name.join(" ").trim() }, x: 0, y: 0, width: 28, height: 28 };
  },
} as unknown as StructureIconFactory;
const font = {
  draw: (context: DrawingList, text: string) => context.drawn.push(text),
} as unknown as BitmapFont;

it("shows every structure as it is now, and repaints only after a change", () => {
  const { game, players, match, advance } = pageMatch(
    { map: ["rrrrr", "bbbbb"], players: { red: {}, blue: {} } },
    "red",
  );
  const markers = new StructureMarkers(match, icons, font);
  const screen = { canvas: { width: 5, height: 2 }, drawImage: vi.fn() };
  const shown = () => {
    markers.tick();
    // Records that stayed pending would make the next tick demand a repaint without any change.
    match.game.clearPendingUnitRenderRecords();
    markers.drawTo(screen as unknown as CanvasRenderingContext2D);
    return picture.drawn;
  };
  const colorOf = (id: string) => match.game.player(id).structureColors().dark.toHex();

  advance(() => {
    players.red.buildUnit(UnitType.City, game.ref(1, 0));
    players.red.buildUnit(UnitType.Warship, game.ref(2, 0));
  });
  // The warship is no structure and gets no marker, and a city at level 1 shows no number.
  expect(shown()).toEqual([`${colorOf("red")} icon City at 1,0`]);

  const city = players.red.units(UnitType.City)[0];
  advance(() => {
    city.setOwner(players.blue);
    city.increaseLevel();
  });
  const captured = [`${colorOf("blue")} icon City at 1,0`, "2"];
  expect(shown()).toEqual(captured);

  // A repaint would replace this entry, so it survives only if the finished canvas is merely
  // moved.
  picture.drawn = ["untouched"];
  match.eventBus.emit(new PanEvent(1, 1));
  expect(shown()).toEqual(["untouched"]);
  match.eventBus.emit(new PanEvent(-1, -1));
  match.transformHandler.override(0, 0, 0.5);
  expect(shown()).toEqual([expect.stringContaining("dot City")]);

  // The last painting was not empty, so drawTo still runs once without structures and wipes the
  // old marker.
  advance(() => city.delete(false));
  expect(shown()).toEqual([]);
});
