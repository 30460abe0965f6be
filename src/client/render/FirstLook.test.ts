/*
 * Checks when the camera moves to the player's land, by emitting input events before the first
 * tick and then reading the scale of the map.
 */
import { expect, it, vi } from "vitest";
import { PanEvent, ZoomEvent } from "../session/events/inputEvents";
import { FirstLook } from "./FirstLook";
import { pageMatch } from "./testing/pageMatch";

// Drags add up as vectors: (6, 0) and (-4, 5) make (2, 5), about 5.4 pixels and below the limit of
// 10, while (6, 0) twice makes 12.
it.each([
  { situation: "the player has not moved the map", events: [], flies: true },
  {
    situation: "a click has moved the map by a few pixels",
    events: [new PanEvent(6, 0), new PanEvent(-4, 5)],
    flies: true,
  },
  {
    situation: "the player has dragged the map",
    events: [new PanEvent(6, 0), new PanEvent(6, 0)],
    flies: false,
  },
  { situation: "the player has zoomed", events: [new ZoomEvent(0, 0, -100)], flies: false },
])("flies to the player's land when $situation: $flies", ({ events, flies }) => {
  // With reduced motion the camera uses `lookAt`, so the new scale can be read right after the
  // tick.
  vi.stubGlobal("matchMedia", () => ({ matches: true }));
  const { match, advance, tickLayer } = pageMatch({ map: ["rrr..."], players: { red: {} } }, "red");
  const firstLook = new FirstLook(match);
  firstLook.init();
  for (const event of events) match.eventBus.emit(event);
  const { scale } = match.transformHandler;
  advance();
  tickLayer(firstLook);
  expect(match.transformHandler.scale).toBe(flies ? 4 : scale);
  vi.unstubAllGlobals();
});
