/*
 * Runs the join flow against a fake transport and checks what reaches the event bus, the page and
 * the simulation worker. Each test joins through joinRemoteMatch, then plays the server by passing
 * messages to transport.receive or opening the socket again. The start of a match is asynchronous,
 * so the tests wait until a view reports the expected number of ticks before they go on. Several
 * tests finish by counting running workers and event handlers, which shows whether leaving or
 * failing has cleaned up.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { GameMapType } from "../../../protocol/maps";
import { GameMapSize } from "../../../protocol/vocabulary";
import { authState } from "../../api/session/authState";
import { mintToken } from "../../api/testing/FakeServices";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { wait } from "../../foundation/wait";
import { shouldShowOverlay } from "../overlay/connectionOverlay";
import { LobbyInfoEvent } from "./LobbyInfoEvent";
import { emptyTurns, joinRemoteMatch, live, start } from "./testing/joinRemoteMatch";
import { SameThreadWorker } from "./testing/SameThreadWorker";

// Vitest moves this call above the imports, so the factory loads the fake with a dynamic import.
// The driver creates its own Transport, and replacing the module is how the fake gets in.
vi.mock("../connection/Transport", async () => {
  const { FakeTransport } = await import("./testing/FakeTransport");
  return { Transport: FakeTransport };
});

beforeEach(() => {
  // Errors stay visible. A test that expects one has to silence it itself.
  for (const level of ["log", "info", "warn"] as const) {
    vi.spyOn(console, level).mockImplementation(() => {});
  }
});

it("sends the player's id and the state of the lobby to the screens", () => {
  const { eventBus, transport } = joinRemoteMatch();
  const events: LobbyInfoEvent[] = [];
  eventBus.on(LobbyInfoEvent, (event) => events.push(event));
  const lobby = { gameID: "testgame", serverTime: 1 };
  // No client ID is known yet, so the snapshot is only stored. The identity message below then
  // announces it, which is why the first event still has serverTime 1.
  transport.receive({ type: "lobby_snapshot", lobby });
  expect(events).toEqual([]);
  transport.receive({ type: "lobby_identity", myClientID: "client01" });
  transport.receive({
    type: "lobby_info",
    lobby: { ...lobby, serverTime: 2 },
    myClientID: "client02",
  });
  expect(events).toEqual([
    { lobby, myClientID: "client01" },
    { lobby: { ...lobby, serverTime: 2 }, myClientID: "client02" },
  ]);
});

it("reconnects to the lobby as soon as the browser is online again", () => {
  const { transport, leave } = joinRemoteMatch();
  window.dispatchEvent(new Event("offline"));
  expect(shouldShowOverlay()).toBe(true);
  window.dispatchEvent(new Event("online"));
  expect(transport.reconnectNow).toHaveBeenCalledOnce();
  expect(shouldShowOverlay()).toBe(false);
  // Leaving aborts the signal that the network listeners were registered with, so the second
  // online event must leave the count at one.
  leave();
  window.dispatchEvent(new Event("online"));
  expect(transport.reconnectNow).toHaveBeenCalledOnce();
});

it("creates only one match in spite of reconnects, and removes all of its parts", async () => {
  const { eventBus, transport, leave, onPrestart, onJoin, page, views, renderer } =
    joinRemoteMatch();
  expect(transport.joinGame).toHaveBeenCalledOnce();
  transport.receive({
    type: "prestart",
    gameMap: GameMapType.World,
    gameMapSize: GameMapSize.Normal,
  });
  transport.receive(start(emptyTurns(0, 3)));
  transport.receive(live(4));
  // The match is still being created, so there is no runner to ask for its position. The start
  // message has already set gameStartInfo, and the driver therefore asks for all turns from 0.
  transport.open();
  expect(transport.rejoinGame.mock.calls).toEqual([[0]]);
  // A second start message only delivers turns. Turns 0 to 4 are repeated and must not run twice:
  // 0 to 70 are 71 turns, and the range 71 to 72 adds two, which makes 73 ticks.
  transport.receive(start(emptyTurns(0, 70)));
  transport.receive({ type: "noop_turn_range", startTurn: 71, endTurn: 72 });
  await vi.waitFor(() => expect(views[0]?.ticks()).toBe(73));
  // Once for the prestart message and once for the first start message. The repeated start returns
  // before it gets that far.
  expect(onPrestart).toHaveBeenCalledTimes(2);
  expect(onJoin).toHaveBeenCalledOnce();
  expect(views).toHaveLength(1);
  expect(SameThreadWorker.running).toBe(1);

  transport.open();
  // Now the runner exists and continues after turn 72, the last one it has, instead of from 0.
  expect(transport.rejoinGame).toHaveBeenLastCalledWith(73);
  transport.receive(live(73));
  // Turn 73 arrives a second time here, so only turn 74 is new and the total is 75.
  transport.receive(start(emptyTurns(73, 74)));
  await vi.waitFor(() => expect(views[0].ticks()).toBe(75));

  // In the spawn phase, the player is still in the match.
  expect(leave()).toBe(false);
  expect(leave(true)).toBe(true);
  expect(renderer.destroy).toHaveBeenCalledOnce();
  expect(SameThreadWorker.running).toBe(0);
  expect(eventBus.handlers).toEqual([]);
  dispatchWindowEvent("game-connection-fatal", { reason: "of another match" });
  expect(page.showErrorModal).not.toHaveBeenCalled();
});

it.each(["before its map is loaded", "in its last step"])(
  "does not start a match that the player has left %s",
  async (moment) => {
    const { eventBus, transport, leave, page, voice } = joinRemoteMatch();
    transport.receive(start([]));
    if (moment === "before its map is loaded") leave();
    page.createVoice = () => {
      leave();
      return voice;
    };
    // A fixed wait, because nothing signals that a match was not started.
    await wait(100);
    expect(SameThreadWorker.running).toBe(0);
    expect(eventBus.handlers).toEqual([]);
    expect(page.soundManager.playBackgroundMusic).not.toHaveBeenCalled();
    // An aborted start ends in the same catch block as a failed one, but is not reported to the
    // player.
    expect(page.showGameStartError).not.toHaveBeenCalled();
  },
);

it("removes all parts of a match that can't start", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const { document, eventBus, transport, page } = joinRemoteMatch();
  page.prepareRenderer = () => Promise.reject(new Error("no picture"));
  transport.receive(start([]));
  await vi.waitFor(() => expect(page.showGameStartError).toHaveBeenCalledOnce());
  const [failure] = page.showGameStartError.mock.calls[0];
  // The code and message come from a GameStartupError, not from the rejected promise. Other errors
  // would get the code game_startup_failed.
  expect(failure).toMatchObject({
    code: "renderer_init_failed",
    message: "Failed to initialize renderer",
    gameID: "testgame",
    clientID: "client01",
  });
  expect(SameThreadWorker.running).toBe(0);
  expect(eventBus.handlers).toEqual([]);
  expect(transport.leaveGame).toHaveBeenCalled();

  const left = vi.fn();
  document.addEventListener("leave-lobby", left);
  failure.onClose();
  expect(left).toHaveBeenCalledOnce();
});

it("leaves the lobby if the server requires a newer page", () => {
  const { document, transport, page } = joinRemoteMatch();
  const left = vi.fn();
  document.addEventListener("leave-lobby", left);
  transport.receive({ type: "update_required", reason: "update_required" });
  expect(transport.stopReconnect).toHaveBeenCalled();
  const [report] = page.showErrorModal.mock.calls[0];
  expect(report).toMatchObject({ offersReload: true, isClosable: true });
  report.onClose?.();
  expect(left).toHaveBeenCalledOnce();
});

it("closes the error about a lost connection when the connection is restored", async () => {
  const { document, transport, page, views } = joinRemoteMatch();
  transport.receive(start([]));
  // The tick count is undefined until the view exists, so 0 means that the match was created and
  // has not played a turn.
  await vi.waitFor(() => expect(views[0]?.ticks()).toBe(0));
  dispatchWindowEvent("game-connection-fatal", { reason: "" });
  expect(page.showErrorModal).toHaveBeenCalledOnce();
  const modal = { remove: vi.fn() };
  const returnButton = "#error-modal [data-action=return-to-lobby]";
  // The open dialog is found through its return button, and closest then leads to the element to
  // remove.
  const querySelector = (selector: string) => selector === returnButton && { closest: () => modal };
  Object.assign(document, { querySelector });
  transport.open();
  expect(modal.remove).toHaveBeenCalledOnce();
});

it("says that the entry fee is back if the server has ended the match", async () => {
  authState.verifiedToken = await mintToken(7200);
  const { transport, services, page, views } = joinRemoteMatch();
  const refund = { matchId: "testgame", status: "completed", outcome: "refunded_void" };
  services.on("/wallet/match-completion-status", refund);
  // Without a fee above zero, the driver would not ask for the completion status at all.
  transport.receive(start([], { entryFee: 10 }));
  await vi.waitFor(() => expect(views[0]?.ticks()).toBe(0));
  dispatchWindowEvent("game-connection-fatal", { reason: "game_ended" });
  // The status is fetched before the dialog opens, so the call can't be expected at once.
  await vi.waitFor(() => expect(page.showErrorModal).toHaveBeenCalledOnce());
  expect(page.showErrorModal.mock.calls[0][0].message).toBe("win_modal.refunded_void");
});

it("shows after a reconnect that the match stands still, unless it is paused", async () => {
  const { transport, views } = joinRemoteMatch();
  transport.receive(start([]));
  await vi.waitFor(() => expect(views[0]?.ticks()).toBe(0));
  transport.open();
  transport.receive(start(emptyTurns(0, 1)));
  await vi.waitFor(() => expect(views[0].ticks()).toBe(2));
  // The replayed turns alone don't prove that the match goes on. The overlay stays until a live
  // turn arrives.
  expect(shouldShowOverlay()).toBe(true);
  transport.receive(live(2));
  expect(shouldShowOverlay()).toBe(false);

  transport.open();
  expect(shouldShowOverlay()).toBe(true);
  const pause = { type: "toggle_pause", paused: true, clientID: "client01" } as const;
  // Turn 3 follows live turn 2 and contains the pause, so standing still is now intended and the
  // overlay goes away without another live turn.
  transport.receive(start([{ turnNumber: 3, intents: [pause] }]));
  await vi.waitFor(() => expect(shouldShowOverlay()).toBe(false));
});
