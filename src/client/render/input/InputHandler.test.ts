import { setMaxListeners } from "node:events";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { UnitType } from "../../../protocol/vocabulary";
import { EventBus } from "../../foundation/EventBus";
import { KEYBINDS_KEY } from "../../foundation/settings/keybinds";
import { localStore } from "../../foundation/storage";
import * as inputEvents from "../../session/events/inputEvents";
import { createUiState, type UiState } from "../../session/UiState";
import { InputHandler } from "./InputHandler";

// Node suspects a leak where one signal ends many listeners.
setMaxListeners(0);

let page: EventTarget;
let canvas: EventTarget;
let uiState: UiState;
let input: InputHandler;
/** What the match heard: "PanEvent 3 -2". */
let heard: string[];
/** When the hand acts, in milliseconds. The page may hear of it later. */
let handTime = 0;

class TextField extends EventTarget {
  type = "text";
  id = "";
}

beforeEach(() => {
  vi.useFakeTimers();
  page = new EventTarget();
  canvas = new EventTarget();
  vi.stubGlobal("addEventListener", page.addEventListener.bind(page));
  vi.stubGlobal("document", new EventTarget());
  vi.stubGlobal("HTMLElement", class {});
  vi.stubGlobal("HTMLInputElement", TextField);
  vi.stubGlobal("HTMLTextAreaElement", class {});
  vi.stubGlobal("innerWidth", 1000);
  vi.stubGlobal("innerHeight", 600);
  localStore.remove(KEYBINDS_KEY);
  start();
  return () => {
    input.destroy();
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

function start(): void {
  const bus = new EventBus();
  heard = [];
  for (const [name, eventClass] of Object.entries(inputEvents)) {
    bus.on<object>(eventClass, (event) => {
      heard.push([name.replace(/Event$/, ""), ...Object.values(event)].join(" "));
    });
  }
  uiState = createUiState();
  input = new InputHandler(uiState, canvas as HTMLCanvasElement, bus);
  input.initialize();
}

function send(target: EventTarget, type: string, fields: object): void {
  const event = Object.assign(new Event(type, { cancelable: true }), fields);
  Object.defineProperty(event, "timeStamp", { value: handTime });
  target.dispatchEvent(event);
}

/** A finger, unless the fields say otherwise. */
function pointer(type: "down" | "move" | "up", x: number, y: number, fields: object = {}): void {
  const button = type === "move" ? -1 : 0;
  send(type === "down" ? canvas : page, `pointer${type}`, {
    ...{ x, y, button, pointerId: 1, pointerType: "touch" },
    ...fields,
  });
}

function key(type: "down" | "up", code: string, fields: object = {}): void {
  const { target = page, ...rest } = fields as { target?: EventTarget };
  if (target === page) send(page, `key${type}`, { code, ...rest });
  else {
    // A fake page hands nothing up from its elements.
    const event = Object.assign(new Event(`key${type}`, { cancelable: true }), { code, ...rest });
    Object.defineProperty(event, "target", { value: target });
    page.dispatchEvent(event);
  }
}

function stroke(code: string, fields?: object): void {
  key("down", code, fields);
  key("up", code, fields);
}

const withoutMoves = () => heard.filter((event) => !/^(Pan|MouseMove|MouseDown)/.test(event));

describe("a press on the map", () => {
  const mouse = { pointerType: "mouse" };
  it.each([
    { what: "a click", fields: mouse, distance: 9, means: ["MouseUp 109 100"] },
    { what: "a drag", fields: mouse, distance: 10, means: [] },
    { what: "a tap", ms: 399, means: ["Tap 100 100"] },
    { what: "a long tap", ms: 400, means: ["ContextMenu 100 100"] },
    { what: "Ctrl", fields: { ...mouse, ctrlKey: true }, means: ["OpenBuildMenu 100 100"] },
    { what: "Alt", fields: { ...mouse, altKey: true }, means: ["OpenEmojiMenu 100 100"] },
    { what: "the middle button", fields: { ...mouse, button: 1 }, means: ["AutoUpgrade 100 100"] },
  ])("tells $what", ({ fields = {}, distance = 0, ms = 0, means }) => {
    pointer("down", 100, 100, fields);
    handTime += ms;
    vi.advanceTimersByTime(2000);
    pointer("up", 100 + distance, 100, fields);
    expect(withoutMoves()).toEqual(means);
  });

  it("places a ghost where the finger ends, unless it panned", () => {
    uiState.ghostStructure = UnitType.City;
    for (const wobble of [6, 8]) {
      pointer("down", 100, 100);
      pointer("move", 100 + wobble, 100);
      pointer("move", 100, 100);
      heard = [];
      pointer("up", 130, 100);
      expect(heard).toEqual(wobble === 6 ? ["MouseMove 130 100", "MouseUp 130 100"] : []);
    }
  });

  it("opens the menu where the player wants that, unless a ghost is to be placed", () => {
    localStore.set("settings.leftClickOpensMenu", "true");
    for (const ghost of [null, UnitType.City] as const) {
      uiState.ghostStructure = ghost;
      pointer("down", 100, 100, mouse);
      pointer("up", 100, 100, mouse);
    }
    localStore.remove("settings.leftClickOpensMenu");
    expect(withoutMoves()).toEqual(["ContextMenu 100 100", "MouseUp 100 100"]);
  });

  it("turns a pinch into a zoom, pans on with the finger that stays, and never clicks", () => {
    pointer("down", 100, 100);
    pointer("down", 200, 100, { pointerId: 2 });
    pointer("move", 210, 100, { pointerId: 2 });
    pointer("up", 100, 100);
    pointer("move", 215, 100, { pointerId: 2 });
    pointer("up", 215, 100, { pointerId: 2 });
    expect(heard.filter((event) => !event.startsWith("Mouse"))).toEqual([
      "Zoom 155 100 -20",
      "Pan 5 0",
    ]);
  });

  it("zooms with a trackpad whose pinch is no wheel, and not twice with fingers on a screen", () => {
    const gesture = (type: string, scale: number) =>
      send(canvas, `gesture${type}`, { scale, clientX: 100, clientY: 50 });
    gesture("start", 1);
    gesture("change", 1.5);
    gesture("change", 3);
    expect(heard).toEqual(["Zoom 100 50 -300", "Zoom 100 50 -600"]);
    pointer("down", 100, 100);
    heard = [];
    gesture("start", 1);
    gesture("change", 1.5);
    expect(heard).toEqual([]);
  });

  it("pinches on with the two of three fingers that stay, without a leap", () => {
    pointer("down", 100, 100);
    pointer("down", 200, 100, { pointerId: 2 });
    pointer("down", 500, 100, { pointerId: 3 });
    pointer("up", 100, 100);
    pointer("move", 210, 100, { pointerId: 2 });
    expect(withoutMoves()).toEqual(["Zoom 355 100 20"]);
  });

  it("ignores what began on a panel, and drops the ghost on a right click", () => {
    pointer("up", 100, 100);
    uiState.ghostStructure = UnitType.City;
    send(canvas, "contextmenu", { x: 5, y: 6 });
    send(canvas, "contextmenu", { x: 5, y: 6 });
    expect(heard).toEqual(["GhostStructureChanged ", "ContextMenu 5 6"]);
  });
});

it("turns the wheel into zoom or attack ratio", () => {
  send(canvas, "wheel", { x: 1, y: 2, deltaY: 5 });
  send(canvas, "wheel", { x: 1, y: 2, deltaY: 5, ctrlKey: true });
  key("down", "ControlLeft");
  send(canvas, "wheel", { x: 1, y: 2, deltaY: 5, ctrlKey: true });
  send(canvas, "wheel", { deltaY: 0, deltaX: -1, shiftKey: true });
  expect(heard).toEqual(["Zoom 1 2 5", "Zoom 1 2 50", "Zoom 1 2 5", "AttackRatio 10"]);
});

describe("keys", () => {
  it("move the camera for as long as they are held, and end with the focus of the window", () => {
    key("down", "KeyW");
    key("down", "Equal");
    vi.advanceTimersByTime(1);
    expect(heard).toEqual(["Pan 0 5", "Zoom 500 300 -10"]);
    key("down", "Space");
    key("down", "Space", { repeat: true });
    key("down", "KeyV");
    heard = [];
    send(page, "blur", {});
    vi.advanceTimersByTime(100);
    expect(heard).toEqual(["AlternateView false", "VoiceTransmitStop VoiceTransmitStopEvent"]);
    input.destroy();
    key("down", "KeyW");
    vi.advanceTimersByTime(100);
    expect(heard).toHaveLength(2);
  });

  it("mean nothing in a text field, but for Escape and what began on the map", () => {
    const target = new TextField();
    key("down", "Digit1", { target });
    key("up", "Digit1", { target });
    key("down", "KeyV", { target });
    expect(heard).toEqual([]);
    key("down", "KeyV");
    key("up", "KeyV", { target });
    key("down", "Escape", { target });
    expect(heard.map((event) => event.split(" ")[0])).toEqual([
      "VoiceTransmitStart",
      "VoiceTransmitStop",
      "CloseMenus",
      "GhostStructureChanged",
    ]);
  });

  it("build what the player bound them to", () => {
    const built = (code: string) => {
      uiState.ghostStructure = null;
      stroke(code);
      return uiState.ghostStructure;
    };
    expect([built("Digit1"), built("Numpad3")]).toEqual([UnitType.City, UnitType.Port]);
    input.destroy();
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

  it("turn the bombs round", () => {
    stroke("KeyU");
    expect([uiState.rocketDirectionUp, heard]).toEqual([false, ["SwapRocketDirection false"]]);
  });

  it("redraw with Alt, but not with Ctrl and Alt", () => {
    stroke("KeyR", { altKey: true, ctrlKey: true });
    stroke("KeyR", { altKey: true });
    expect(heard).toEqual(["RedrawGraphics"]);
  });

  it("are the browser's together with Ctrl or Cmd, unless a binding asks for it", () => {
    for (const modifier of [{ ctrlKey: true }, { metaKey: true }]) {
      for (const code of ["KeyG", "Digit1", "Minus", "KeyR"]) stroke(code, modifier);
    }
    vi.advanceTimersByTime(10);
    expect(heard).toEqual([]);
    input.destroy();
    localStore.set(KEYBINDS_KEY, JSON.stringify({ altKey: { value: "ControlLeft" } }));
    start();
    stroke("KeyR", { ctrlKey: true });
    expect(heard).toEqual(["RedrawGraphics"]);
  });

  it("end with Cmd, which keeps their release to itself", () => {
    key("down", "KeyW");
    key("down", "MetaLeft", { metaKey: true });
    key("up", "MetaLeft");
    vi.advanceTimersByTime(10);
    expect(heard).toEqual([]);
  });

  it("mean something only if they were pressed for the match", () => {
    key("up", "KeyG");
    key("down", "KeyG", { ctrlKey: true });
    key("down", "KeyG", { repeat: true });
    key("up", "KeyG");
    expect(heard).toEqual([]);
  });
});
