/*
 * Tests voice chat from key events on the bus to the state that the page receives, with the voice
 * library replaced by `RoomDouble` and the server by `FakeServices`. `join` starts the service for
 * one match and returns functions that send the player's input. Time is faked, so each test moves
 * the clock with `pass` and then reads `ui`, which holds the latest `voice-ui-state` event. The
 * waits are chosen around the room's delays: 500 ms to connect and 100 ms for each switch of the
 * microphone.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import type { PublicGameType } from "../../../protocol/lobby/tiers";
import { GameMode } from "../../../protocol/vocabulary";
import { errorResponse, FakeServices, mintToken } from "../../api/testing/FakeServices";
import { enterPhoneApp, openFakePage } from "../../api/testing/fakePage";
import { wait } from "../../foundation/wait";
import type { VoiceUiState } from "./VoiceUiState";

/** A fake room without a server. Its microphone needs 100 ms to be switched. */
class RoomDouble {
  /**
   * Each new room adds itself here, so the length tells how often a connection was tried.
   */
  static readonly all: RoomDouble[] = [];
  /**
   * While true, `connect` fails after its usual delay. It applies to all rooms and is reset before
   * each test.
   */
  static isDown = false;
  state = "disconnected";
  isMicrophoneOn = false;
  readonly canPlaybackAudio = true;
  readonly remoteParticipants = new Map<string, object>();
  readonly startAudio = vi.fn(async () => {});
  readonly peer = { setEnabled: vi.fn(), track: makeTrack() };
  /**
   * Keeps one handler for each event name, which is enough because `VoiceRoom` registers each
   * event once.
   */
  private readonly handlers = new Map<string, (...args: unknown[]) => void>();
  readonly localParticipant = {
    identity: "me",
    setMicrophoneEnabled: async (on: boolean) => {
      await wait(100);
      this.isMicrophoneOn = on;
    },
  };

  constructor() {
    RoomDouble.all.push(this);
  }

  static get last(): RoomDouble {
    return RoomDouble.all.at(-1)!;
  }

  on(event: string, handler: (...args: unknown[]) => void): this {
    this.handlers.set(event, handler);
    return this;
  }

  async connect(): Promise<void> {
    await wait(500);
    if (RoomDouble.isDown) throw new Error("unreachable");
    this.state = "connected";
    const audioTrackPublications = new Map([["voice", this.peer]]);
    this.remoteParticipants.set("bob", { identity: "bob", audioTrackPublications });
  }

  async disconnect(): Promise<void> {
    this.state = "disconnected";
    this.isMicrophoneOn = false;
    // Tells `VoiceRoom` about the end of the connection, so a test can call this method to
    // simulate a lost one.
    this.handlers.get("disconnected")?.();
  }
}

function makeTrack() {
  const attachedElements: { remove(): void }[] = [];
  return {
    attachedElements,
    attach: () => attachedElements.push({ remove: vi.fn() }),
    // Empties the array that `attachedElements` refers to and returns what was in it, so a test
    // must take an element out before the track is detached.
    detach: () => attachedElements.splice(0),
  };
}

// Vitest moves this call to the top of the file. The factory can still use `RoomDouble`, because
// the library is imported only when a room is joined, long after the class is defined.
vi.mock("livekit-client", () => ({
  Room: RoomDouble,
  RoomEvent: { Disconnected: "disconnected", ActiveSpeakersChanged: "speakers" },
}));

const start = 1_000_000_000;
let services: FakeServices;
let page: EventTarget;
let ui: VoiceUiState;

/**
 * Returns a function, so that the lifetime counts from the moment when it is called and not from
 * when the answer is registered. `expiresAt` is in seconds, while `Date.now()` gives milliseconds.
 */
const grant = (secondsToLive: number) => () => ({
  url: "wss://voice.test",
  token: "t",
  expiresAt: Date.now() / 1000 + secondsToLive,
});

beforeEach(() => {
  vi.useFakeTimers({ now: start });
  vi.spyOn(console, "warn").mockReturnValue();
  // Empties the array in place, as `all` can't be assigned again.
  RoomDouble.all.length = 0;
  RoomDouble.isDown = false;
  // In app mode, the page checks no signatures of tokens, which fake timers can't wait for.
  page = openFakePage({ appMode: true, parityCapabilities: { voicePtt: true } }).page;
  vi.stubGlobal("navigator", {
    mediaDevices: { getUserMedia: async () => ({ getTracks: () => [] }) },
  });
  page.addEventListener("voice-ui-state", (event) => {
    ui = (event as CustomEvent<VoiceUiState>).detail;
  });
  services = new FakeServices()
    .on("/voice/config", { enabled: true, tiers: ["public_10", "public_500"] })
    .on("/voice/token", grant(3600));
});

afterEach(() => vi.useRealTimers());

/**
 * The modules are imported here and not at the top, so that they load after `beforeEach` has set
 * up the page and the clock.
 */
async function join(tier?: PublicGameType, gameMode = GameMode.Team) {
  const { authState } = await import("../../api/session/authState");
  authState.verifiedToken = await mintToken(7200);
  const { EventBus } = await import("../../foundation/EventBus");
  const events = {
    ...(await import("../../session/events/inputEvents")),
    ...(await import("../../session/events/screenEvents")),
  };
  const { VoiceService } = await import("./VoiceService");
  const bus = new EventBus();
  const voice = new VoiceService(bus, new AbortController().signal);
  voice.attachToGame({ gameId: "game0001", gameMode, publicGameType: tier });
  // Moves no time but lets waiting promises finish, so the answer about the configuration is in
  // before a test looks at `ui`.
  await vi.advanceTimersByTimeAsync(0);
  const press = () => bus.emit(new events.VoiceTransmitStartEvent());
  const release = () => bus.emit(new events.VoiceTransmitStopEvent());
  const mute = (name: string) => bus.emit(new events.VoiceMuteTeammateEvent(name));
  return { voice, press, release, mute };
}

const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

describe("voice", () => {
  // An empty object keeps the configuration from `beforeEach`. The rows expect a failure with
  // status 500 to leave voice chat available, but a 501 or an `enabled` that isn't a boolean to
  // turn it off.
  test.each<[PublicGameType | undefined, GameMode, object, boolean]>([
    ["public_500", GameMode.Team, {}, true],
    ["public_100", GameMode.Team, {}, false],
    ["public_10", GameMode.Team, {}, false],
    ["public_500", GameMode.FFA, {}, false],
    [undefined, GameMode.Team, {}, false],
    ["public_100", GameMode.Team, errorResponse(500), true],
    ["public_100", GameMode.Team, errorResponse(501), false],
    ["public_500", GameMode.Team, { enabled: "yes", tiers: ["public_500"] }, false],
  ])("in a %s lobby of mode %s, with the configuration %j: %s", async (tier, mode, answer, has) => {
    // A `Response` has no keys of its own, so without the second check an error answer would be
    // taken for the empty object.
    if (Object.keys(answer).length > 0 || answer instanceof Response) {
      services.on("/voice/config", answer);
    }
    const { press } = await join(tier, mode);
    expect(ui.available).toBe(has);
    press();
    await pass(1000);
    expect(RoomDouble.all).toHaveLength(has ? 1 : 0);
  });

  test("transmits while the key is held", async () => {
    const { voice, press, release } = await join("public_500");
    press();
    // A held key repeats its event. The second press must not open a second room.
    press();
    await pass(1000);
    expect(RoomDouble.all).toHaveLength(1);
    expect(ui).toMatchObject({ enabled: true, connected: true, transmitting: true });
    const { last: room } = RoomDouble;
    release();
    await pass(200);
    expect(room.isMicrophoneOn).toBe(false);
    // The key is released before the microphone is on.
    press();
    // Releases halfway through the 100 ms switch. `VoiceRoom` finishes switching on and then
    // switches off, which takes 200 ms in all, so 500 ms are enough.
    await pass(50);
    release();
    await pass(500);
    expect(room.isMicrophoneOn).toBe(false);
    const { attachedElements } = room.peer.track;
    // Taken before `teardown`, because detaching empties the array.
    const [sound] = attachedElements;
    voice.teardown();
    expect(sound.remove).toHaveBeenCalled();
    expect(ui).toMatchObject({ available: false, connected: false });
  });

  test("stays silent if the key is released before the room is joined", async () => {
    const { press, release } = await join("public_500");
    press();
    // The room needs 500 ms to connect, so the release comes while joining is still under way.
    await pass(100);
    release();
    await pass(2000);
    expect(ui).toMatchObject({ connected: true, transmitting: false });
    expect(RoomDouble.last.isMicrophoneOn).toBe(false);
  });

  test("leaves a room if the match ended while joining it", async () => {
    const { voice, press } = await join("public_500");
    press();
    await pass(100);
    voice.teardown();
    // Long enough for `connect` to finish and set the state to "connected". Finding "disconnected"
    // afterwards shows that the room was left once joining was done.
    await pass(2000);
    expect(RoomDouble.last.state).toBe("disconnected");
    expect(ui.connected).toBe(false);
  });

  test("reconnects after the connection was lost, and keeps a teammate muted", async () => {
    const { press, release, mute } = await join("public_500");
    press();
    await pass(1000);
    release();
    mute("bob");
    const { last: first } = RoomDouble;
    expect(first.peer.setEnabled).toHaveBeenLastCalledWith(false);
    await first.disconnect();
    expect(ui).toMatchObject({ enabled: true, connected: false });
    press();
    await pass(1000);
    expect(RoomDouble.all).toHaveLength(2);
    expect(ui.transmitting).toBe(true);
    // The second room has its own `peer`, so this call can't come from the first one. The muting
    // has to be applied again on joining.
    expect(RoomDouble.last.peer.setEnabled).toHaveBeenLastCalledWith(false);
  });

  test("renews its token, even if the service fails for a while", async () => {
    services.on("/voice/token", grant(90), errorResponse(403), grant(3600));
    const { press, release } = await join("public_500");
    press();
    await pass(1000);
    release();
    RoomDouble.isDown = true;
    services.on("/voice/token", errorResponse(500));
    await pass(60_000);
    // Failing requests for a token must not end a connection that still works.
    expect(ui.connected).toBe(true);
    services.on("/voice/token", grant(3600));
    await pass(10_000);
    // Now there is a new token, but rooms can't be reached, so the change to a new connection
    // fails. Ten seconds after rooms are back, the player must be connected again without a
    // visible error.
    expect(ui.connected).toBe(false);
    RoomDouble.isDown = false;
    await pass(10_000);
    expect(ui).toMatchObject({ enabled: true, connected: true, errorKey: null });
  });

  // The last column counts the requests within 10 seconds: 1 means that the service gave up at
  // once, 5 that it tried again. Reasons are found within longer text and in any case, as with
  // "Sorry: VERIFIED account required".
  test.each([
    [errorResponse(501), "service_unavailable", 1],
    [new Response("Sorry: VERIFIED account required", { status: 403 }), "verified_required", 1],
    [new Response(" GAME_NOT_STARTED ", { status: 403 }), "game_not_started", 5],
    [new Response("no", { status: 403 }), "connect_failed", 1],
    [new Response("{"), "connect_failed", 5],
  ])("shows why it is unavailable (%#)", async (answer, key, requests) => {
    services.on("/voice/token", answer);
    const { press } = await join("public_500");
    press();
    await pass(10_000);
    expect(ui).toMatchObject({ enabled: false, errorKey: `voice_ptt.${key}` });
    expect(services.requestsTo("/voice/token")).toHaveLength(requests);
  });

  test("connects by itself in the phone app, without messages about failures", async () => {
    enterPhoneApp();
    const checkMicrophone = vi.fn(async () => ({ granted: true }));
    Object.assign(globalThis.phoneBridge!.plugins, { VoicePermissions: { checkMicrophone } });
    services.on("/voice/token", errorResponse(500));
    const { voice } = await join("public_500");
    voice.tryAutoEnableVoice();
    await pass(1000);
    // Without stored consent, the automatic start must not even check the microphone.
    expect(checkMicrophone).not.toHaveBeenCalled();

    localStorage.setItem("voice_ptt.consent.v1", "true");
    voice.tryAutoEnableVoice();
    await pass(9000);
    // The attempts fail, but the phase "auto" goes with no error key, so the panel has nothing to
    // show.
    expect(ui).toMatchObject({ connected: false, errorKey: null, connectPhase: "auto" });
    services.on("/voice/token", grant(3600));
    await pass(5000);
    expect(ui).toMatchObject({ connected: true, errorKey: null, connectPhase: "idle" });
  });
});
