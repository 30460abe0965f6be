/*
 * Drives an `InputHandler` with made-up browser events and compares what it sends to the event
 * bus. Plain `EventTarget` objects stand in for the window and the canvas, and each bus event is
 * recorded as a line of text in `events`. Before each test, `beforeEach` sets up the globals and
 * fake timers and then calls `start`. Tests that change the stored key bindings destroy the
 * handler and call `start` again, because the new bindings have to be loaded.
 */
import { setMaxListeners } from "node:events";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { UnitType } from "../../../protocol/vocabulary";
import { EventBus } from "../../foundation/EventBus";
import { KEYBINDS_KEY } from "../../foundation/settings/keybinds";
import { localStore } from "../../foundation/storage";
import * as inputEvents from "../../session/events/inputEvents";
import { createUiState, type UiState } from "../../session/UiState";
import { InputHandler } from "./InputHandler";

// Node warns of a memory leak when many listeners share a signal.
setMaxListeners(0);

let page: EventTarget;
let canvas: EventTarget;
let uiState: UiState;
let input: InputHandler;
/** The events sent to the match, such as "Pan 3 -2". */
let events: string[];
/** The time stamp of the browser's next event, in milliseconds. The page may receive it later. */
let timeStamp = 0;

/**
 * Replaces the global `HTMLInputElement`, so that an `instanceof` check takes it for a real input
 * field.
 */
class TextField extends EventTarget {
  type = "text";
  id = "";
}

beforeEach(() => {
  vi.useFakeTimers();
  page = new EventTarget();
  canvas = new EventTarget();
  // Bound to `page`, because a bare call of the global function would otherwise have no event
  // target as `this`.
  vi.stubGlobal("addEventListener", page.addEventListener.bind(page));
  vi.stubGlobal("document", new EventTarget());
  vi.stubGlobal("HTMLElement", class {});
  vi.stubGlobal("HTMLInputElement", TextField);
  vi.stubGlobal("HTMLTextAreaElement", class {});
  vi.stubGlobal("innerWidth", 1000);
  vi.stubGlobal("innerHeight", 600);
  localStore.remove(KEYBINDS_KEY);
  start();
  // Vitest runs the returned function after each test. The handler is destroyed while the fake
  // globals are still in place.
  return () => {
    input.destroy();
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

/**
 * Destroy the previous handler before calling this a second time. It would still listen to the
 * same page, and its bus would write into the new `events` too, since the listeners look that
 * variable up on each event.
 */
function start(): void {
  const bus = new EventBus();
  events = [];
  for (const [name, eventClass] of Object.entries(inputEvents)) {
    bus.on<object>(eventClass, (event) => {
      // The name without "Event", then the values of the event's fields. `join` turns null into an
      // empty string, so an event with a null field ends in a space.
      events.push([name.replace(/Event$/, ""), ...Object.values(event)].join(" "));
    });
  }
  uiState = createUiState();
  input = new InputHandler(uiState, canvas as HTMLCanvasElement, bus);
  input.initialize();
}

function send(target: EventTarget, type: string, fields: object): void {
  const event = Object.assign(new Event(type, { cancelable: true }), fields);
  // `timeStamp` has only a getter on `Event`, so `Object.assign` couldn't set it.
  Object.defineProperty(event, "timeStamp", { value: timeStamp });
  target.dispatchEvent(event);
}

/** Sends a pointer event, by default of a finger. */
function pointer(type: "down" | "move" | "up", x: number, y: number, fields: object = {}): void {
  // Browsers report button -1 for a move, since no button has changed.
  const button = type === "move" ? -1 : 0;
  // Only the press goes to the canvas. Moves and releases go to the page, as they can happen
  // outside the canvas.
  send(type === "down" ? canvas : page, `pointer${type}`, {
    ...{ x, y, button, pointerId: 1, pointerType: "touch" },
    ...fields,
  });
}

function key(type: "down" | "up", code: string, fields: object = {}): void {
  const { target = page, ...rest } = fields as { target?: EventTarget };
  if (target === page) send(page, `key${type}`, { code, ...rest });
  else {
    // Events on elements of the fake page don't bubble up to the page.
    const event = Object.assign(new Event(`key${type}`, { cancelable: true }), { code, ...rest });
    // Dispatching would make the page the target, so an own property hides the inherited getter.
    Object.defineProperty(event, "target", { value: target });
    page.dispatchEvent(event);
  }
}

function pressKey(code: string, fields?: object): void {
  key("down", code, fields);
  key("up", code, fields);
}

/**
 * Leaves the events that show how a press was understood. Panning is hidden too, which is why a
 * drag is expected to give an empty list.
 */
const withoutMoves = () => events.filter((event) => !/^(Pan|MouseMove|MouseDown)/.test(event));

describe("a press on the map", () => {
  const mouse = { pointerType: "mouse" };
  // The pairs sit on both sides of a limit: 9 pixels are still a click and 10 a drag, 399 ms are a
  // tap and 400 a long tap.
  it.each([
    { press: "a click", fields: mouse, distance: 9, expected: ["MouseUp 109 100"] },
    { press: "a drag", fields: mouse, distance: 10, expected: [] },
    { press: "a tap", ms: 399, expected: ["Tap 100 100"] },
    { press: "a long tap", ms: 400, expected: ["ContextMenu 100 100"] },
    { press: "Ctrl", fields: { ...mouse, ctrlKey: true }, expected: ["OpenBuildMenu 100 100"] },
    { press: "Alt", fields: { ...mouse, altKey: true }, expected: ["OpenEmojiMenu 100 100"] },
    {
      press: "the middle button",
      fields: { ...mouse, button: 1 },
      expected: ["AutoUpgrade 100 100"],
    },
  ])("recognizes $press", ({ fields = {}, distance = 0, ms = 0, expected }) => {
    pointer("down", 100, 100, fields);
    // The event times differ by `ms`, while the timers always run for 2000 ms. A tap of 399 ms
    // must stay a tap even if the page handles its release late.
    timeStamp += ms;
    vi.advanceTimersByTime(2000);
    pointer("up", 100 + distance, 100, fields);
    expect(withoutMoves()).toEqual(expected);
  });

  it("places a ghost where the finger is lifted, unless it has panned the map", () => {
    uiState.ghostStructure = UnitType.City;
    for (const wobble of [6, 8]) {
      pointer("down", 100, 100);
      pointer("move", 100 + wobble, 100);
      // Returning to the start shows that a pan is remembered: the last position alone would look
      // like no movement.
      pointer("move", 100, 100);
      events = [];
      pointer("up", 130, 100);
      expect(events).toEqual(wobble === 6 ? ["MouseMove 130 100", "MouseUp 130 100"] : []);
    }
  });

  it("opens the menu on a left click if the player has set that, but places a ghost first", () => {
    localStore.set("settings.leftClickOpensMenu", "true");
    for (const ghost of [null, UnitType.City] as const) {
      uiState.ghostStructure = ghost;
      pointer("down", 100, 100, mouse);
      pointer("up", 100, 100, mouse);
    }
    // Removed before the check, so that a failure can't leave the setting to later tests.
    // `beforeEach` clears only the key bindings.
    localStore.remove("settings.leftClickOpensMenu");
    expect(withoutMoves()).toEqual(["ContextMenu 100 100", "MouseUp 100 100"]);
  });

  it("zooms on a pinch, pans with the remaining finger, and never clicks", () => {
    pointer("down", 100, 100);
    pointer("down", 200, 100, { pointerId: 2 });
    pointer("move", 210, 100, { pointerId: 2 });
    pointer("up", 100, 100);
    pointer("move", 215, 100, { pointerId: 2 });
    pointer("up", 215, 100, { pointerId: 2 });
    // The fingers move from 100 to 110 pixels apart, which zooms by -20 around their middle, (100
    // + 210) / 2 = 155. Then the second finger goes from 210 to 215 alone and pans by 5.
    expect(events.filter((event) => !event.startsWith("Mouse"))).toEqual([
      "Zoom 155 100 -20",
      "Pan 5 0",
    ]);
  });

  it("zooms on Safari's gestures on a trackpad, but not on those on a touch screen", () => {
    const gesture = (type: string, scale: number) =>
      send(canvas, `gesture${type}`, { scale, clientX: 100, clientY: 50 });
    gesture("start", 1);
    gesture("change", 1.5);
    gesture("change", 3);
    // The zoom follows the ratio to the previous scale, not the difference: 1.5 / 1 gives -300,
    // and 3 / 1.5 = 2 gives -600.
    expect(events).toEqual(["Zoom 100 50 -300", "Zoom 100 50 -600"]);
    pointer("down", 100, 100);
    events = [];
    gesture("start", 1);
    gesture("change", 1.5);
    expect(events).toEqual([]);
  });

  it("continues a pinch without a jump when one of three fingers is lifted", () => {
    pointer("down", 100, 100);
    pointer("down", 200, 100, { pointerId: 2 });
    pointer("down", 500, 100, { pointerId: 3 });
    pointer("up", 100, 100);
    pointer("move", 210, 100, { pointerId: 2 });
    // The remaining fingers are 300 pixels apart, then 290, which gives 20. Measured against the
    // 100 pixels between the first two fingers, the zoom would jump.
    expect(withoutMoves()).toEqual(["Zoom 355 100 20"]);
  });

  it("ignores a press that began on a panel, and removes the ghost on a right click", () => {
    pointer("up", 100, 100);
    uiState.ghostStructure = UnitType.City;
    send(canvas, "contextmenu", { x: 5, y: 6 });
    send(canvas, "contextmenu", { x: 5, y: 6 });
    // The first right click only sets the ghost to null, hence the space at the end. The second
    // one opens the menu.
    expect(events).toEqual(["GhostStructureChanged ", "ContextMenu 5 6"]);
  });
});

it("zooms with the wheel, and with Shift changes the attack ratio", () => {
  send(canvas, "wheel", { x: 1, y: 2, deltaY: 5 });
  // Browsers report a pinch on a trackpad as a wheel event with `ctrlKey` set, though no key is
  // down. It zooms ten times as much. Once the Control key is really held, the same event counts
  // as a normal wheel.
  send(canvas, "wheel", { x: 1, y: 2, deltaY: 5, ctrlKey: true });
  key("down", "ControlLeft");
  send(canvas, "wheel", { x: 1, y: 2, deltaY: 5, ctrlKey: true });
  // With Shift held, some browsers report the wheel as horizontal scrolling, so only `deltaX` is
  // set.
  send(canvas, "wheel", { deltaY: 0, deltaX: -1, shiftKey: true });
  expect(events).toEqual(["Zoom 1 2 5", "Zoom 1 2 50", "Zoom 1 2 5", "AttackRatio 10"]);
});

describe("keys", () => {
  it("move the camera while they are held, and stop when the window loses focus", () => {
    key("down", "KeyW");
    key("down", "Equal");
    vi.advanceTimersByTime(1);
    // The keys zoom around the middle of the window of 1000 by 600.
    expect(events).toEqual(["Pan 0 5", "Zoom 500 300 -10"]);
    key("down", "Space");
    key("down", "Space", { repeat: true });
    key("down", "KeyV");
    events = [];
    send(page, "blur", {});
    vi.advanceTimersByTime(100);
    // Losing focus ends what the held keys had started, and no further pan or zoom follows in 100
    // ms.
    expect(events).toEqual(["AlternateView false", "VoiceTransmitStop VoiceTransmitStopEvent"]);
    input.destroy();
    key("down", "KeyW");
    vi.advanceTimersByTime(100);
    expect(events).toHaveLength(2);
  });

  it("do nothing in a text field, except Escape and keys that were pressed before", () => {
    const target = new TextField();
    key("down", "Digit1", { target });
    key("up", "Digit1", { target });
    key("down", "KeyV", { target });
    expect(events).toEqual([]);
    key("down", "KeyV");
    // The release must count although the focus is now in a text field, or the voice would stay
    // on.
    key("up", "KeyV", { target });
    key("down", "Escape", { target });
    expect(events.map((event) => event.split(" ")[0])).toEqual([
      "VoiceTransmitStart",
      "VoiceTransmitStop",
      "CloseMenus",
      "GhostStructureChanged",
    ]);
  });

  it("build what the player has bound to them", () => {
    const built = (code: string) => {
      uiState.ghostStructure = null;
      pressKey(code);
      return uiState.ghostStructure;
    };
    expect([built("Digit1"), built("Numpad3")]).toEqual([UnitType.City, UnitType.Port]);
    input.destroy();
    // Three kinds of stored values: a new key, "Null" for no key, and a malformed value. The last
    // one falls back to the default, so Digit2 still builds a factory, while Digit1 and Digit3 do
    // nothing.
    const stored = {
      buildCity: { value: "KeyZ" },
      buildPort: "Null",
      buildFactory: { value: [1] },
    };
    localStore.set(KEYBINDS_KEY, JSON.stringify(stored));
    start();
    expect(["KeyZ", "Digit1", "Digit3", "Digit2"].map(built)).toEqual([
      UnitType.City,
      null,
      null,
      UnitType.Factory,
    ]);
  });

  it("swap the direction of bombs", () => {
    pressKey("KeyU");
    expect([uiState.rocketDirectionUp, events]).toEqual([false, ["SwapRocketDirection false"]]);
  });

  it("redraw the map with Alt, but not with Ctrl and Alt", () => {
    // Windows browsers report AltGr as Ctrl and Alt together, so this may be someone typing a
    // character.
    pressKey("KeyR", { altKey: true, ctrlKey: true });
    pressKey("KeyR", { altKey: true });
    expect(events).toEqual(["RedrawGraphics"]);
  });

  it("are left to the browser with Ctrl or Cmd, unless the player has bound them", () => {
    for (const modifier of [{ ctrlKey: true }, { metaKey: true }]) {
      for (const code of ["KeyG", "Digit1", "Minus", "KeyR"]) pressKey(code, modifier);
    }
    vi.advanceTimersByTime(10);
    expect(events).toEqual([]);
    input.destroy();
    // With the Alt action bound to Ctrl, Ctrl+R belongs to the game.
    localStore.set(KEYBINDS_KEY, JSON.stringify({ altKey: { value: "ControlLeft" } }));
    start();
    pressKey("KeyR", { ctrlKey: true });
    expect(events).toEqual(["RedrawGraphics"]);
  });

  it("are released together with Cmd, which hides their own release", () => {
    key("down", "KeyW");
    key("down", "MetaLeft", { metaKey: true });
    // No release of W is sent: macOS browsers leave it out while Cmd is held. Without the shared
    // release, the camera would keep moving.
    key("up", "MetaLeft");
    vi.advanceTimersByTime(10);
    expect(events).toEqual([]);
  });

  it("do something only if they were pressed for the match", () => {
    key("up", "KeyG");
    key("down", "KeyG", { ctrlKey: true });
    // A repeat without Ctrl, as when Ctrl is let go first while G stays down. It must not count as
    // a new press.
    key("down", "KeyG", { repeat: true });
    key("up", "KeyG");
    expect(events).toEqual([]);
  });
});
