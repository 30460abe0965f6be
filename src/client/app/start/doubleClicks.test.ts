/*
 * Runs the double click guard without a browser. A plain `EventTarget` plays the window, and
 * `onTop` is the one element under the pointer. A recorder added after the guard notes the events
 * that get through, so a dropped event shows up as a missing entry. Each test sends presses with
 * chosen times and places and compares these notes.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { installDoubleClickGuard } from "./doubleClicks";

/**
 * Has just the methods that the guard calls on elements. `closest` finds no button, so the guard
 * remembers the part itself, and `matches` lets the part named "map" pass for the canvas.
 */
class Part {
  constructor(readonly name: string) {}
  closest = () => null;
  contains = (other: unknown) => other === this;
  matches = () => this.name === "map";
}

const [answer, nextAnswer, map] = ["answer", "next answer", "map"].map((name) => new Part(name));
let page: EventTarget;
let onTop: Part;
let received: string[];

beforeEach(() => {
  page = new EventTarget();
  received = [];
  vi.stubGlobal("Element", Part);
  vi.stubGlobal("document", { elementFromPoint: () => onTop });
  vi.stubGlobal("addEventListener", page.addEventListener.bind(page));
  installDoubleClickGuard();
  for (const type of ["pointerdown", "mousedown", "click"]) {
    page.addEventListener(type, () => received.push(`${type} ${onTop.name}`));
  }
});
afterEach(() => void vi.unstubAllGlobals());

function send(type: string, fields: object = {}): void {
  const event = new Event(type, { cancelable: true });
  // `target` and `timeStamp` can't be assigned on an `Event`, and `x` and `y` don't exist there,
  // so own properties are defined over them.
  for (const [name, value] of Object.entries({ target: onTop, ...fields })) {
    Object.defineProperty(event, name, { value });
  }
  page.dispatchEvent(event);
}

function press(part: Part, timeStamp: number, x = 100): string[] {
  onTop = part;
  send("pointerdown", { timeStamp, x, y: 100 });
  send("mousedown");
  send("click");
  // Also empties the list, so that each press reports only its own events.
  return received.splice(0);
}

const all = ({ name }: Part) => [`pointerdown ${name}`, `mousedown ${name}`, `click ${name}`];

// The limits are 250 ms and 30 pixels. A press after 150 ms and 4 pixels away is a second half,
// one after 400 ms is too late, and one 100 pixels away is too far.
it.each([
  ["no second half of a double click if its element has gone", nextAnswer, 150, 104, []],
  ["the second half if its element is still there", answer, 150, 104, all(answer)],
  ["the next press soon after the first", nextAnswer, 400, 100, all(nextAnswer)],
  ["a press at another place", map, 150, 200, all(map)],
])("delivers %s", (_, part, time, x, expected) => {
  expect(press(answer, 0)).toEqual(all(answer));
  expect(press(part, time, x)).toEqual(expected);
});

it("delivers a fast second press in the menu that the map has opened", () => {
  press(map, 0);
  expect(press(answer, 150)).toEqual(all(answer));
});

it("drops a second tap when the page changes under the finger", () => {
  press(answer, 0);
  // The element is still there, so this event gets through. Only `detail: 2` tells the guard later
  // that the click belongs to a double click.
  send("pointerdown", { timeStamp: 150, x: 100, y: 100 });
  onTop = nextAnswer;
  send("mousedown", { detail: 2 });
  send("click", { detail: 2 });
  expect(received).toEqual(["pointerdown answer"]);
});

it("also drops a third click, but not a click by the keyboard", () => {
  press(answer, 0);
  // The third press comes 300 ms after the first, but only 150 ms after the dropped second one,
  // from which the guard then measures.
  expect([...press(map, 150), ...press(map, 300)]).toEqual([]);
  send("keydown");
  send("click");
  expect(received).toEqual(["click map"]);
});
