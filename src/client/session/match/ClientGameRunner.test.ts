/*
 * Tests a running match from the outside, with a fake transport in place of the connection and the
 * simulation on the same thread. `openMatch` joins, delivers the first turns and waits until the
 * view has caught up. The tests then feed in server messages, updates of the simulation or page
 * events, and check the effects on the transport, the page and the event bus. Most of them end by
 * leaving the match.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import type { ServerMessage } from "../../../protocol/connection/serverMessages";
import type { GameConfig } from "../../../protocol/match/gameConfig";
import {
  type GameUpdate,
  GameUpdateType,
  type HashUpdate,
  type WinUpdate,
} from "../../../protocol/match/gameUpdates";
import { PlayerUpdateEncoder } from "../../../protocol/match/playerChanges";
import { wait } from "../../foundation/wait";
import { SendHashEvent } from "../events/intentEvents";
import { GoToPlayerEvent, TickMetricsEvent } from "../events/screenEvents";
import { getActiveGameSession } from "../overlay/activeGameSession";
import { emptyTurns, joinRemoteMatch, live, start } from "./testing/joinRemoteMatch";
import { SameThreadWorker } from "./testing/SameThreadWorker";

// Vitest moves this call above the imports, so the factory has to load the fake class itself.
vi.mock("../connection/Transport", async () => {
  const { FakeTransport } = await import("./testing/FakeTransport");
  return { Transport: FakeTransport };
});

beforeEach(() => {
  for (const level of ["log", "info", "warn", "error"] as const) {
    vi.spyOn(console, level).mockImplementation(() => {});
  }
});

/** A match that has run for some ticks. */
async function openMatch(ticks: number, config: Partial<GameConfig> = {}) {
  const match = joinRemoteMatch();
  const messages: unknown[] = [];
  window.addEventListener("show-message", ({ detail }) => messages.push(detail.message));
  const places: GoToPlayerEvent[] = [];
  match.eventBus.on(GoToPlayerEvent, (event) => places.push(event));
  match.transport.receive(start(emptyTurns(0, ticks - 1), config));
  // The view is created only after the start message, and the simulation runs asynchronously,
  // hence the repeated check.
  await vi.waitFor(() => expect(match.views[0]?.ticks()).toBe(ticks));
  // The last update that the sound received. It serves as a template for updates made by hand.
  const lastUpdate: GameUpdate = match.gameAudio.processUpdate.mock.lastCall?.[0];
  return { ...match, messages, places, lastUpdate };
}

it("passes an update to all parts in order, and draws the match's end immediately", async () => {
  const match = await openMatch(10);
  const { transport, eventBus, gameAudio, renderer, views, lastUpdate } = match;
  // All parts write to this one list, so it shows their order. The tick of the view at each entry
  // tells whether the view has already been updated.
  const calls: string[] = [];
  transport.turnComplete.mockImplementation(() => calls.push("turn complete"));
  eventBus.on(SendHashEvent, ({ tick }) => calls.push(`hash ${tick}, view ${views[0].ticks()}`));
  gameAudio.processUpdate.mockImplementation(() => calls.push(`sound, view ${views[0].ticks()}`));
  renderer.flushPendingRenderTick.mockImplementation(() => calls.push("draw"));
  eventBus.on(TickMetricsEvent, ({ pendingTurns }) => calls.push(`${pendingTurns} pending`));

  const hash: HashUpdate = { type: GameUpdateType.Hash, tick: 10, hash: 1 };
  const win: WinUpdate = {
    type: GameUpdateType.Win,
    winner: ["player", "client01"],
    allPlayersStats: { client01: { finalTiles: 7 } },
  };
  const updates = {
    ...lastUpdate.updates,
    [GameUpdateType.Hash]: [hash],
    [GameUpdateType.Win]: [win],
  };
  // Hands over tick 11 as if the simulation had just posted it, which allows a win and a hash of
  // the test's choice.
  SameThreadWorker.latest.onmessage({
    data: {
      type: "game_update_batch",
      gameUpdates: [
        new PlayerUpdateEncoder().write({ ...lastUpdate, tick: 11, pendingTurns: 9, updates }),
      ],
    },
  });
  // The hash goes out while the view is still at tick 10, whereas the sound already sees tick 11.
  expect(calls).toEqual([
    "turn complete",
    "hash 10, view 10",
    "sound, view 11",
    "draw",
    "9 pending",
  ]);
  expect(localStorage.getItem("duskward_active_game_sessions")).toBe("{}");
  // The record is stored asynchronously. Until it exists, the destructuring below fails with an
  // exception, and `waitFor` tries again.
  await vi.waitFor(() => {
    const { testgame } = JSON.parse(localStorage.getItem("game-records") ?? "{}");
    expect(testgame.gameRecord.info.players).toMatchObject([{ stats: { finalTiles: 7 } }]);
  });
  match.leave(true);
});

it("ends a match whose simulation has failed", async () => {
  const { page } = await openMatch(1);
  SameThreadWorker.latest.onmessage({
    data: { type: "game_update_batch", gameUpdates: [{ errMsg: "no such tile" }] },
  });
  expect(page.showErrorModal.mock.calls).toMatchObject([
    [{ error: "no such tile", message: "missing", showsReportHint: true }],
  ]);
  // The test doesn't leave the match itself, so the failure alone must have stopped the
  // simulation.
  expect(SameThreadWorker.running).toBe(0);
});

it("stops a match whose state differs from the other players'", async () => {
  const { transport, page, views, leave } = await openMatch(5);
  const resyncs = vi.fn();
  window.addEventListener("game-desync-resync", resyncs);
  const desync = { turn: 1, correctHash: 1, yourHash: 2, totalActiveClients: 3 };
  const message = { type: "desync", clientsWithCorrectHash: 2, ...desync } as const;
  // A recoverable difference is announced with a page event instead of an error message.
  transport.receive({ ...message, recoverable: true });
  expect(resyncs).toHaveBeenCalledOnce();
  expect(page.showErrorModal).not.toHaveBeenCalled();
  // Turn 5 would be the next one, and turn 9 would leave a gap. After the difference, neither may
  // advance the view or make the client ask for missing turns.
  transport.receive(live(5));
  transport.receive(live(9));
  // Gives the simulation time to run a turn that was wrongly accepted.
  await wait(50);
  expect(views[0].ticks()).toBe(5);
  expect(transport.resyncOrReconnect).not.toHaveBeenCalled();
  // Without `recoverable`, the same message shows the error to the player.
  transport.receive(message);
  expect(page.showErrorModal).toHaveBeenCalledOnce();
  leave(true);
});

it("continues from the last common turn when the match moves to another site", async () => {
  const { transport, leave } = await openMatch(5);
  const move = { type: "site_failover", gameID: "testgame", epoch: 2, siteId: "b" } as const;
  transport.receive({ ...move, nextTurn: 9 });
  transport.receive({ ...move, nextTurn: 3 });
  // The client has the turns 0 to 4 and expects turn 5. A site that is already at 9 must continue
  // from 5, and one that has only reached 3 continues from there. The second number is the epoch.
  expect(transport.handleSiteFailover.mock.calls).toEqual([
    [5, 2],
    [3, 2],
  ]);
  leave(true);
});

it("reconnects once when the player returns", async () => {
  const { transport, page, leave } = await openMatch(5);
  // With an open socket, there would be no reason to reconnect.
  transport.isSocketOpen = () => false;
  getActiveGameSession()?.onAppBackground();
  getActiveGameSession()?.onAppForeground();
  window.dispatchEvent(new Event("online"));
  expect(page.soundManager.suspendForBackground).toHaveBeenCalledOnce();
  // Returning to the app and regaining the network happen together here, but must cause only one
  // new connection.
  expect(transport.reconnectNow).toHaveBeenCalledOnce();

  // A short absence counts, too.
  getActiveGameSession()?.onAppBackground();
  getActiveGameSession()?.onAppForeground();
  expect(page.soundManager.resumeFromBackground).toHaveBeenCalledTimes(2);
  leave(true);
  // The session that receives these app events is removed together with the match.
  expect(getActiveGameSession()).toBeNull();
});

it("shows a player without a network that it reconnects, until a message arrives", async () => {
  const { transport, leave } = await openMatch(5);
  const phases: string[] = [];
  window.addEventListener("game-connection-state", ({ detail }) => phases.push(detail.phase));
  window.dispatchEvent(new Event("offline"));
  window.dispatchEvent(new Event("online"));
  // The return of the network alone doesn't clear the notice. The heartbeat below does, as proof
  // that the server can be reached again.
  expect(phases.at(-1)).toBe("reconnecting");
  transport.receive({ type: "heartbeat", ts: 1 });
  expect(phases.at(-1)).toBe("hidden");
  leave(true);
});

describe("an error message of the server", () => {
  // The expected toasts consist of text keys. A detail such as `http_500` is left out, while
  // another key or plain text is appended after a colon. An error that isn't such a key gets no
  // toast but the error dialog.
  it.each([
    ["reincarnate.taken", "http_500", "reincarnate.taken"],
    ["reincarnate.taken", "reincarnate.by_whom", "reincarnate.taken: reincarnate.by_whom"],
    ["reincarnate.taken", "Bob was first", "reincarnate.taken: Bob was first"],
    ["out of order", "later", null],
  ])("%s (%s)", async (error, detail, toast) => {
    const { transport, messages, page, leave } = await openMatch(1);
    const onRefusal = vi.fn();
    window.addEventListener("nation-takeover-refused", onRefusal);
    transport.receive({ type: "error", error, message: detail } satisfies ServerMessage);
    expect(messages).toEqual(toast === null ? [] : [toast]);
    // The refusal event accompanies the toast, so both occur once or not at all.
    expect(onRefusal).toHaveBeenCalledTimes(messages.length);
    expect(page.showErrorModal).toHaveBeenCalledTimes(toast === null ? 1 : 0);
    leave(true);
  });
});

it("shows no message about the spawn if the player has chosen it before a reload", async () => {
  const { transport, places, messages, views, leave } = await openMatch(4, {
    autoSpawnUnplacedHumans: true,
  });
  // The choice arrives in a turn from the server, not through an input on this page, just as it
  // does after a reload.
  const choice = { type: "spawn", tile: 820, clientID: "client01" } as const;
  transport.receive({ type: "turn", turn: { turnNumber: 4, intents: [choice] } });
  for (let turn = 5; turn < 303; turn++) {
    transport.receive(live(turn));
    // Polls every millisecond. With the default of 50, the 298 turns could take about 15 seconds.
    await vi.waitFor(() => expect(views[0].ticks()).toBe(turn + 1), { interval: 1 });
  }
  expect(views[0].myPlayer()?.hasSpawned()).toBe(true);
  // The match is now at tick 303, past the point at which the last test below sees an automatic
  // spawn.
  expect([...places, ...messages]).toEqual([]);
  leave(true);
});

describe("a player who did not choose a spawn", () => {
  // A random spawn is visible within 4 ticks, but the automatic one only after the spawn phase,
  // hence the 302 ticks.
  it.each([
    ["at random", 4, { randomSpawn: true }],
    ["at the end of the spawn phase", 302, { autoSpawnUnplacedHumans: true }],
  ])("sees the place that was chosen %s", async (_when, ticks, config) => {
    const { places, views, leave } = await openMatch(ticks, config);
    // The view moves to the player exactly once. `toEqual` ignores classes, so a plain object can
    // be compared with the event.
    expect(places).toEqual([{ player: views[0].myPlayer() }]);
    leave(true);
  });
});
