/*
 * Tests `Transport` through its public methods and event bus, with a fake socket and fake timers
 * in place of the network and the clock. `openTransport` builds a fake page and a connected
 * transport, and can also take it into a running match. A test then acts as the server through
 * `latest()`, the newest socket: it opens it, sends messages or breaks it. The results are read
 * from the messages the socket recorded, from the page events, and from `waitForSocket`, which
 * measures the simulated time until the next socket. `sockets` is shared by these helpers and
 * emptied before each test.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import type { ClientMessage } from "../../../protocol/connection/clientMessages";
import { MIN_RECONNECT_MS } from "../../../protocol/connection/connection";
import type { GameStartInfo } from "../../../protocol/match/gameStart";
import type { RuntimeAuthConfig } from "../../../protocol/site/runtimeAuthConfig";
import { serverConfigForEnv } from "../../../protocol/site/serverConfig";
import { GameType } from "../../../protocol/vocabulary";
import { testStartInfo } from "../../../simulation/testing/testMatch";
import type { RejoinToken } from "../../api/session/gameTokens";
import { openFakePage } from "../../api/testing/fakePage";
import type { LobbyConfig } from "../LobbyConfig";

const gameID = "game0001";

/** Replaces the browser's socket. The test plays the server. */
class FakeSocket {
  /**
   * The states are numbered as in the browser's WebSocket: 0 connecting, 1 open, 3 closed. A new
   * socket stays in state 0 until the test calls `open`.
   */
  readonly CONNECTING = 0;
  readonly OPEN = 1;
  readyState = 0;
  readonly sent: ClientMessage[] = [];
  onopen: (() => void) | null = null;
  onmessage: ((event: { data: string }) => void) | null = null;
  onclose: ((event: { code: number; reason: string }) => void) | null = null;

  constructor(readonly url: string) {
    sockets.push(this);
  }

  send(text: string): void {
    this.sent.push(JSON.parse(text));
  }

  /**
   * Changes the state without calling `onclose`, so a close by the client produces no close event
   * here. A test that needs the event uses `breakWith`.
   */
  close(): void {
    this.readyState = 3;
  }

  open(): void {
    this.readyState = 1;
    this.onopen?.();
  }

  receive(message: object): void {
    this.onmessage?.({ data: JSON.stringify(message) });
  }

  breakWith(code: number, reason = ""): void {
    // The state changes before the handler runs, so code that reacts to the close already sees a
    // closed socket.
    this.readyState = 3;
    this.onclose?.({ code, reason });
  }

  /** One field of all messages that were sent, or only of those with the given type. */
  sentFields(type?: string, field = "type"): unknown[] {
    const messages = this.sent.filter((message) => !type || message.type === type);
    // A message without the field gives `undefined` and keeps its place in the list, which the
    // checkpoint test relies on.
    return messages.map((message) => Object(message)[field]);
  }
}

let sockets: FakeSocket[];
const latest = () => sockets[sockets.length - 1];
/**
 * Runs pending promise callbacks and the timers that are due now, without moving the clock.
 * Sockets and joins depend on promises, so tests call this before they look at the result.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

const joinToken = vi.fn<() => Promise<string>>();
const rejoinToken = vi.fn<() => Promise<RejoinToken>>();
// The arrow functions look up the mocks at each call, so a result that a test sets later still
// applies.
vi.mock("../../api/session/gameTokens", () => ({
  getGameJoinToken: () => joinToken(),
  getRejoinToken: () => rejoinToken(),
  getPlaySessionIdentity: () => ({ persistentId: "me", authLevel: "guest" }),
}));
const ensurePlaySession = vi.fn(async () => ({ ok: true }));
vi.mock("../../api/session/recovery", () => ({ ensurePlaySession: () => ensurePlaySession() }));

const acceptedToken = { ok: true, token: "rejoin-token", authLevel: "guest" } as const;
/**
 * One of the types in `admittingMessages`, so receiving it makes the transport treat the player as
 * accepted.
 */
const admission = { type: "lobby_identity", myClientID: "client01" };

interface Situation extends Partial<RuntimeAuthConfig> {
  inGame?: boolean;
  gameStartInfo?: GameStartInfo;
}

async function openTransport({ inGame = false, gameStartInfo, ...config }: Situation = {}) {
  const { page } = openFakePage({ deploymentSlot: "blue", ...config });
  // Holds event types in the order of dispatch, so tests can compare order as well as content.
  const pageEvents: string[] = [];
  const note = (event: Event) => pageEvents.push(event.type);
  page.addEventListener("leave-lobby", note);
  for (const name of ["show-message", "auth-required", "game-connection-fatal"]) {
    window.addEventListener(name, note);
  }
  const { Transport } = await import("./Transport");
  const { EventBus } = await import("../../foundation/EventBus");
  // `openFakePage` resets all modules, so these must be the same event classes as the transport's.
  const events = await import("../events/intentEvents");
  const eventBus = new EventBus();
  const emit = {
    spawn: (tile: number) => eventBus.emit(new events.SendSpawnIntentEvent(tile)),
    hash: (tick: number) => eventBus.emit(new events.SendHashEvent(tick, 1)),
    winner: (reportId: string) =>
      eventBus.emit(new events.SendWinnerEvent(["player", "client01"], {}, 9, reportId)),
  };
  const lobby: LobbyConfig = {
    gameID,
    serverConfig: serverConfigForEnv("dev"),
    cosmetics: {},
    turnstileToken: null,
    playerName: "Red Fox",
    gameStartInfo,
  };
  const transport = new Transport(lobby, eventBus);
  const onmessage = vi.fn();
  // The first socket runs this handler when it opens, and so sends a join.
  transport.connect(() => transport.joinGame(), onmessage);
  await settle();
  if (inGame) {
    latest().open();
    await settle();
    latest().receive(admission);
    transport.setInActiveGame(true);
    // The new handler applies from the next socket on, since `prepareSocket` has already copied
    // the old one for this socket. Therefore the first socket sends `join`, and later ones send
    // `rejoin` with turn 7.
    transport.updateCallback(() => transport.rejoinGame(7), onmessage);
  }
  return { transport, emit, onmessage, pageEvents };
}

/** The time until a new socket is created, or infinity if there is none within a minute. */
async function waitForSocket(): Promise<number> {
  const start = Date.now();
  const { length } = sockets;
  // The clock moves in steps of 100 ms, so a result is rounded up to the next multiple of 100. If
  // no socket appears, a full simulated minute has passed when this returns.
  while (sockets.length === length && Date.now() - start < 60_000) {
    await vi.advanceTimersByTimeAsync(100);
  }
  return sockets.length > length ? Date.now() - start : Number.POSITIVE_INFINITY;
}

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 });
  // Fixes any random part of a delay, so that tests can compare exact milliseconds.
  vi.spyOn(Math, "random").mockReturnValue(0);
  sockets = [];
  vi.stubGlobal("WebSocket", FakeSocket);
  vi.stubGlobal("fetch", async () => new Response());
  // Default answers. A test replaces them for one call with the `Once` variants, or for its whole
  // run with `mockReturnValue`.
  joinToken.mockResolvedValue("join-token");
  rejoinToken.mockResolvedValue(acceptedToken);
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

describe("before the server has accepted the player", () => {
  // The queue holds 64 intents and drops the oldest first: of the tiles 0 to 69, the first six (0
  // to 5) are lost and 6 to 69 remain.
  test("the latest 64 intents are queued, and sent after the winner report", async () => {
    const { emit, onmessage } = await openTransport();
    for (let tile = 0; tile < 70; tile++) emit.spawn(tile);
    latest().open();
    await settle();
    emit.winner("report");
    latest().receive({ type: "heartbeat", ts: 1 });
    latest().receive({ type: "error", error: "full-lobby" });
    // A heartbeat and an error don't show that the player was accepted, so the intents still wait.
    // The winner report needs no more than an open socket, so it has gone out already.
    expect(latest().sentFields()).toEqual(["join", "winner"]);

    latest().receive(admission);
    // The second `winner` is the repetition on admission. It precedes the intents because
    // `sendWaitingMessages` calls `repeat` before it empties the queue.
    expect(latest().sentFields().slice(0, 4)).toEqual(["join", "winner", "winner", "intent"]);
    const tiles = latest()
      .sentFields("intent", "intent")
      .map((intent) => Object(intent).tile);
    expect(tiles).toEqual(Array.from({ length: 64 }, (_, i) => i + 6));
    expect(onmessage).toHaveBeenCalledTimes(3);
  });

  test("a token that arrives after its socket was replaced is not used", async () => {
    let grant = (_token: string) => {};
    // Only the first request for a token hangs until `grant` is called. The request of the second
    // socket gets the default `join-token`.
    joinToken.mockReturnValueOnce(new Promise((resolve) => (grant = resolve)));
    await openTransport();
    const first = latest();
    first.open();
    first.breakWith(1006);
    await waitForSocket();
    latest().open();
    grant("late");
    await settle();
    // The late token must reach neither socket: the first is closed, and the second has joined
    // with its own token.
    expect(first.sentFields()).toEqual([]);
    expect(latest().sentFields("join", "token")).toEqual(["join-token"]);
  });

  test("a join without a response is repeated once", async () => {
    await openTransport();
    latest().open();
    // The server never answers here. The first unanswered join leads to a new socket after 5500
    // ms, the second to none.
    expect(await waitForSocket()).toBe(4000 + 1500);
    latest().open();
    expect(await waitForSocket()).toBe(Number.POSITIVE_INFINITY);
  });
});

/**
 * What `waitForSocket` returns if no socket appears, so it proves no more than a minute without
 * one.
 */
const never = Number.POSITIVE_INFINITY;

describe("a socket that closes", () => {
  // Each row gives the time from the close to the next socket, and the page events in order. The
  // outcome depends on code, reason and `inGame` together: `insufficient_funds` sends a player out
  // of the lobby, but during a match a new socket follows after 1000 ms. With `game_ended`, code
  // 1000 ends silently, while code 1002 shows a message and reports a fatal close.
  test.each<[inGame: boolean, code: number, reason: string, waitMs: number, pageEvents: string[]]>([
    [false, 1000, "", never, []],
    [true, 1000, "", 1000, []],
    [true, 1000, "game_ended", never, []],
    [true, 1001, "", 1000, []],
    [true, 1005, "", 5000, []],
    [false, 1006, "", 5000, []],
    [true, 1013, "", 8000, []],
    [true, 4000, "slow_client_rejoin", 8000, []],
    [true, 1002, "reconnect_rate_limited", 8000, ["show-message"]],
    [true, 1002, "whatever", 1000, ["show-message"]],
    [true, 1002, "game_ended", never, ["show-message", "game-connection-fatal"]],
    [false, 1002, "Game not found", never, ["show-message", "leave-lobby"]],
    [true, 1002, "wrong_worker", 1500, []],
    [true, 1002, "Invalid token", 1000, ["show-message"]],
    [false, 1002, "Unauthorized", 1000, []],
    [false, 1002, "insufficient_funds", never, ["show-message", "leave-lobby"]],
    [true, 1002, "insufficient_funds", 1000, ["show-message"]],
  ])("in a match: %s, code %i, reason %j", async (inGame, code, reason, waitMs, expected) => {
    const { pageEvents } = await openTransport({ inGame });
    latest().open();
    await settle();
    // Lobby rows are admitted too before the close, so a row's result is that of an accepted
    // player, not of a failed join.
    latest().receive(admission);
    latest().breakWith(code, reason);
    expect(await waitForSocket()).toBe(waitMs);
    expect(pageEvents).toEqual(expected);
  });

  test("is first replaced by one without the relay, for any reason", async () => {
    const relay = { gameWsRelayEnabled: true, gameWsRelayBase: "https://relay.test" };
    const { pageEvents } = await openTransport(relay);
    expect(latest().url).toMatch(/^wss:\/\/relay\.test/);
    latest().open();
    // Without a relay, this reason is final. Here it leads to a socket on the direct address after
    // 1500 ms, and the page is told nothing. The same close on the direct socket is then final.
    latest().breakWith(1002, "game_ended");
    expect(await waitForSocket()).toBe(1500);
    expect(latest().url).toMatch(/^wss:\/\/game\.test/);
    expect(pageEvents).toEqual([]);
    latest().breakWith(1002, "game_ended");
    expect(await waitForSocket()).toBe(never);
    expect(pageEvents).toEqual(["show-message", "leave-lobby"]);
  });

  test('is not replaced after the second "wrong_worker"', async () => {
    const { pageEvents } = await openTransport({ inGame: true });
    latest().breakWith(1002, "wrong_worker");
    await waitForSocket();
    // This socket is still connecting when it is refused, so a refusal counts even if the socket
    // never opened.
    latest().breakWith(1002, "wrong_worker");
    expect(await waitForSocket()).toBe(never);
    expect(pageEvents).toEqual(["show-message", "game-connection-fatal"]);
  });

  test("requires a sign-in after the fifth refusal during a match", async () => {
    const { pageEvents } = await openTransport({ inGame: true });
    // Four refusals are each followed by a new socket. None of these is opened, so the five
    // refusals follow each other directly.
    for (let failure = 1; failure < 5; failure++) {
      latest().breakWith(1002, "unauthorized");
      expect(await waitForSocket()).toBeLessThan(never);
    }
    expect(pageEvents).not.toContain("auth-required");
    latest().breakWith(1002, "unauthorized");
    expect(await waitForSocket()).toBe(never);
    // Compares the last two events only, because the earlier closes may have added events of their
    // own.
    expect(pageEvents.slice(-2)).toEqual(["auth-required", "game-connection-fatal"]);
  });
});

describe("the budget of reconnects", () => {
  test("allows twelve attempts, and is restored when the player returns", async () => {
    const { transport, pageEvents } = await openTransport({ inGame: true });
    const waits: number[] = [];
    for (let attempt = 0; attempt < 13; attempt++) {
      latest().breakWith(1011);
      waits.push(await waitForSocket());
    }
    // The wait doubles from 1 to 16 seconds and then stays at 30: five waits plus seven make
    // twelve sockets, and the thirteenth close gets none. Multiplying `never` by 1000 leaves it
    // infinite.
    expect(waits).toEqual([1, 2, 4, 8, 16, ...Array(7).fill(30), never].map((s) => s * 1000));
    expect(pageEvents).toEqual(["game-connection-fatal"]);
    expect(transport.hasExhaustedReconnects()).toBe(true);
    // The server relies on this time, also when it has closed the sockets itself.
    const triedMs = waits.slice(0, -1).reduce((sum, waitMs) => sum + waitMs);
    // The last wait is infinite and therefore left out of the sum. The others add up to 31 + 210 =
    // 241 seconds.
    expect(triedMs).toBeGreaterThanOrEqual(MIN_RECONNECT_MS);

    transport.reconnectNow();
    // `reconnectNow` doesn't restore the budget by itself. `resetReconnectBudget` has to come
    // first.
    expect(await waitForSocket()).toBe(never);
    transport.resetReconnectBudget();
    transport.reconnectNow();
    expect(await waitForSocket()).toBe(1500);
  });

  test("is not reduced by waits that the server requests", async () => {
    const { transport } = await openTransport({ inGame: true });
    // Fourteen closes are more than the twelve attempts of the budget, and the wait stays at 8000
    // ms instead of doubling.
    for (let close = 0; close < 14; close++) {
      latest().breakWith(1013);
      expect(await waitForSocket()).toBe(8000);
    }
    expect(transport.hasExhaustedReconnects()).toBe(false);
  });

  test("is restored by a stable socket", async () => {
    await openTransport({ inGame: true });
    for (const expected of [1000, 2000, 4000]) {
      latest().breakWith(1011);
      expect(await waitForSocket()).toBe(expected);
    }
    latest().open();
    await vi.advanceTimersByTimeAsync(15_001);
    // The message arrives after the socket has been open for just over 15 seconds. The next wait
    // is then 1000 ms again, where a fourth failure in a row would give 8000.
    latest().receive({ type: "heartbeat", ts: 1 });
    latest().breakWith(1011);
    expect(await waitForSocket()).toBe(1000);
  });

  test("a returning player skips a long wait, but not one that the server requested", async () => {
    const { transport } = await openTransport({ inGame: true });
    for (let close = 0; close < 6; close++) {
      latest().breakWith(1011);
      // The sixth close is not waited for, so its wait of 30 seconds is still running when the
      // player returns.
      if (close < 5) await waitForSocket();
    }
    transport.reconnectNow();
    // A second call while the short wait is running doesn't change it.
    transport.reconnectNow();
    expect(await waitForSocket()).toBe(1500);
    latest().breakWith(1013);
    transport.reconnectNow();
    // Skipping the wait would give 1500 ms again. After six failures, code 1013 leads to 30
    // seconds instead of the 8 seconds of a match without earlier failures.
    expect(await waitForSocket()).toBe(30_000);
  });
});

describe("rejoining", () => {
  test("calls during a rejoin are combined into one for the highest turn", async () => {
    const { transport } = await openTransport({ inGame: true });
    // The calls are not awaited, so they overlap. Turn 5 starts at once, 10 and 3 arrive during
    // that rejoin, and only the higher of the two is sent afterwards.
    for (const turn of [5, 10, 3]) void transport.rejoinGame(turn);
    await settle();
    expect(latest().sentFields("rejoin", "lastTurn")).toEqual([5, 10]);
  });

  test("there is a minimum time between resyncs over an open socket", async () => {
    const { transport } = await openTransport({ inGame: true });
    for (const turn of [100, 120, 110]) {
      transport.resyncOrReconnect(turn);
      await settle();
    }
    expect(latest().sentFields("rejoin", "lastTurn")).toEqual([100]);
    // The clock has not moved since the resync for turn 100, so these two steps test the limit of
    // 4000 ms exactly. Of the held turns 120 and 110, the higher is sent.
    await vi.advanceTimersByTimeAsync(3999);
    expect(latest().sentFields("rejoin", "lastTurn")).toEqual([100]);
    await vi.advanceTimersByTimeAsync(1);
    expect(latest().sentFields("rejoin", "lastTurn")).toEqual([100, 120]);
  });

  test("an open socket that receives nothing is replaced", async () => {
    const { transport } = await openTransport({ inGame: true });
    latest().breakWith(1011);
    await waitForSocket();
    latest().open();
    // Exactly 20 seconds without a message are still tolerated, so the resync uses the open
    // socket. Its two rejoins are the one on opening and this one. One millisecond later the
    // socket is replaced.
    await vi.advanceTimersByTimeAsync(20_000);
    transport.resyncOrReconnect(5);
    await settle();
    expect(latest().sentFields("rejoin")).toHaveLength(2);
    await vi.advanceTimersByTimeAsync(1);
    transport.resyncOrReconnect(5);
    // The close at the start used the first wait of 1000 ms, so this is the second step of the
    // doubling.
    expect(await waitForSocket()).toBe(2000);
  });

  test("in a lobby, a socket that receives nothing is replaced, and a message shown", async () => {
    await openTransport();
    const phases: string[] = [];
    window.addEventListener("game-connection-state", ({ detail }) => phases.push(detail.phase));
    latest().open();
    await settle();
    latest().receive(admission);
    // The timers of a hidden page run once a minute.
    vi.setSystemTime(Date.now() + 60_000);
    await vi.advanceTimersByTimeAsync(5000);
    latest().receive({ type: "ping" });
    const waited = await waitForSocket();
    // The transport checks for silence every 5 seconds, so the new socket comes somewhat later
    // than the 20 seconds of silence that are tolerated.
    expect(waited).toBeGreaterThan(20_000);
    expect(waited).toBeLessThan(30_000);
    latest().open();
    expect(phases).toEqual(["reconnecting", "hidden"]);
  });

  test.each(["temporary_network", "session_expired"] as const)(
    "a match continues after a failure to get a token: %s",
    async (reason) => {
      const { transport } = await openTransport({ inGame: true });
      rejoinToken.mockResolvedValueOnce({ ok: false, reason });
      await transport.rejoinGame(5);
      expect(transport.isSocketOpen()).toBe(false);
      expect(await waitForSocket()).toBe(1000);
      latest().open();
      await settle();
      // The new socket rejoins with turn 7 from the handler set in `openTransport`, not with turn
      // 5 of the failed call.
      expect(latest().sentFields("rejoin", "lastTurn")).toEqual([7]);
    },
  );

  test("a reloaded page tries again if a guest gets no token", async () => {
    const { transport } = await openTransport();
    latest().open();
    await settle();
    rejoinToken.mockResolvedValueOnce({ ok: false, reason: "guest_session_required" });
    await transport.rejoinGame(0);
    expect(await waitForSocket()).toBe(1000);
  });

  test("after a reload, the player can still rejoin a match that is decided", async () => {
    // This promise never settles, so the join started by the opening socket is never sent.
    joinToken.mockReturnValue(new Promise(() => {}));
    const { transport } = await openTransport();
    const { pinGameSession, unpinGameSession } = await import("../../api/routing/gameSessionPins");
    pinGameSession(gameID, { persistentId: "me", authLevel: "guest" });
    latest().open();
    transport.setInActiveGame(true);
    await transport.rejoinGame(0);
    // The pin is gone before the second call, and the rejoin for turn 9 must still be sent.
    unpinGameSession(gameID);
    await transport.rejoinGame(9);
    expect(latest().sentFields("rejoin", "lastTurn")).toEqual([0, 9]);
  });

  test("a checkpoint is sent only after the page has reached it", async () => {
    const { transport } = await openTransport({ inGame: true });
    const { saveReconnectCheckpoint } = await import("../stores/reconnectCheckpoints");
    const checkpoint = { simulationVersion: 1, nextTurn: 100, sha256: "a".repeat(64) };
    saveReconnectCheckpoint(gameID, checkpoint);
    await transport.rejoinGame(0);
    await transport.rejoinGame(100);
    // At turn 0 the page is behind the checkpoint's turn 100, so the field is absent. At turn 100
    // it is included.
    expect(latest().sentFields("rejoin", "checkpoint")).toEqual([undefined, checkpoint]);
  });
});

test("the winner is reported until the server has decided", async () => {
  const { transport, emit, onmessage } = await openTransport({ inGame: true });
  latest().breakWith(1000);
  // A hash is dropped while the socket is closed, whereas the winner report is kept. That is why
  // the new socket sends no `hash`.
  emit.hash(10);
  emit.winner(" report ");
  await waitForSocket();
  latest().open();
  await settle();
  // Opening alone doesn't repeat the report. The turn range below admits the player, and that
  // sends it for the first time.
  expect(latest().sentFields()).toEqual(["rejoin"]);
  latest().receive({ type: "noop_turn_range", startTurn: 7, endTurn: 8 });
  const answer = { type: "winner_ack", reportId: "report" };
  for (const state of ["received", "pending"]) latest().receive({ ...answer, state });
  await vi.advanceTimersByTimeAsync(5000);
  // Neither `received` nor `pending` is a decision, so the timer sends the report once more. The
  // spaces around the id were trimmed.
  expect(latest().sentFields("winner", "reportId")).toEqual(["report", "report"]);
  latest().receive({ ...answer, state: "confirmed" });
  await vi.advanceTimersByTimeAsync(20_000);
  expect(latest().sentFields("winner")).toHaveLength(2);
  // The two calls are for the admission and the turn range. Each `winner_ack` goes to
  // `WinnerReport` instead of this handler.
  expect(onmessage).toHaveBeenCalledTimes(2);
  transport.leaveGame();
});

test("a match on this device needs no socket", async () => {
  const gameStartInfo = testStartInfo(["client01"], { gameType: GameType.Singleplayer });
  const { transport, emit, onmessage } = await openTransport({ gameStartInfo });
  await transport.rejoinGame(0);
  emit.spawn(7);
  transport.reconnectNow();
  transport.resyncOrReconnect(0);
  // The constructor has stopped reconnecting for a local match, so the two calls above open
  // nothing.
  expect(await waitForSocket()).toBe(never);
  const messages = onmessage.mock.calls.map(([message]) => message);
  expect(messages.slice(0, 3)).toMatchObject([
    { type: "start" },
    { type: "start" },
    { type: "turn", turn: { intents: [{ type: "spawn", tile: 7, clientID: "client01" }] } },
  ]);
  transport.leaveGame();
  expect(vi.getTimerCount()).toBe(0);
});

test("nothing is sent and no socket opened after the player has left the match", async () => {
  const { transport, emit } = await openTransport({ inGame: true });
  const socket = latest();
  // Leaves a reconnect pending, which `leaveGame` has to cancel.
  socket.breakWith(1011);
  transport.leaveGame();
  transport.leaveGame();
  emit.spawn(1);
  emit.winner("report");
  transport.resetReconnectBudget();
  transport.reconnectNow();
  expect(await waitForSocket()).toBe(never);
  // Neither the reconnect, the ping interval nor the repetition of the report may still be
  // scheduled.
  expect(vi.getTimerCount()).toBe(0);
});
