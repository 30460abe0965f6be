import { beforeEach, expect, it, vi } from "vitest";
import { GameMapType } from "../../../protocol/maps";
import { GameMapSize } from "../../../protocol/vocabulary";
import { dispatchWindowEvent } from "../../foundation/page/pageEvents";
import { LobbyInfoEvent } from "./LobbyInfoEvent";
import { emptyTurns, joinRemoteMatch, live, start } from "./testing/joinRemoteMatch";
import { NearWorker } from "./testing/NearWorker";

vi.mock("../connection/Transport", async () => {
  const { FakeTransport } = await import("./testing/FakeTransport");
  return { Transport: FakeTransport };
});

beforeEach(() => {
  for (const level of ["log", "info", "warn"] as const) {
    vi.spyOn(console, level).mockImplementation(() => {});
  }
});

it("tells the lobby's screens who the player is and who else is there", () => {
  const { eventBus, transport } = joinRemoteMatch();
  const news: LobbyInfoEvent[] = [];
  eventBus.on(LobbyInfoEvent, (event) => news.push(event));
  const lobby = { gameID: "testgame", serverTime: 1 };
  transport.say({ type: "lobby_snapshot", lobby });
  expect(news).toEqual([]);
  transport.say({ type: "lobby_identity", myClientID: "client01" });
  transport.say({ type: "lobby_info", lobby: { ...lobby, serverTime: 2 }, myClientID: "client02" });
  expect(news).toEqual([
    { lobby, myClientID: "client01" },
    { lobby: { ...lobby, serverTime: 2 }, myClientID: "client02" },
  ]);
});

it("builds one match, whatever the connection does meanwhile, and leaves nothing behind", async () => {
  const { eventBus, transport, leave, onPrestart, onJoin, page, views, renderer } =
    joinRemoteMatch();
  expect(transport.joinGame).toHaveBeenCalledOnce();
  transport.say({
    type: "prestart",
    gameMap: GameMapType.World,
    gameMapSize: GameMapSize.Normal,
  });
  transport.say(start(emptyTurns(0, 3)));
  transport.say(live(4));
  transport.open();
  expect(transport.rejoinGame.mock.calls).toEqual([[0]]);
  transport.say(start(emptyTurns(0, 70)));
  transport.say({ type: "noop_turn_range", startTurn: 71, endTurn: 72 });
  await vi.waitFor(() => expect(views[0]?.ticks()).toBe(73));
  expect(onPrestart).toHaveBeenCalledTimes(2);
  expect(onJoin).toHaveBeenCalledOnce();
  expect(views).toHaveLength(1);
  expect(NearWorker.running).toBe(1);

  transport.open();
  expect(transport.rejoinGame).toHaveBeenLastCalledWith(73);
  transport.say(live(73));
  transport.say(start(emptyTurns(73, 74)));
  await vi.waitFor(() => expect(views[0].ticks()).toBe(75));

  // Everybody is still choosing a place.
  expect(leave()).toBe(false);
  expect(leave(true)).toBe(true);
  expect(renderer.destroy).toHaveBeenCalledOnce();
  expect(NearWorker.running).toBe(0);
  expect(eventBus.handlers).toEqual([]);
  dispatchWindowEvent("game-connection-fatal", { reason: "of another match" });
  expect(page.showErrorModal).not.toHaveBeenCalled();
});

it.each(["before its map is there", "with its last step"])(
  "starts no match that was left %s",
  async (moment) => {
    const { eventBus, transport, leave, page, voice } = joinRemoteMatch();
    transport.say(start([]));
    if (moment === "before its map is there") leave();
    page.createVoice = () => {
      leave();
      return voice;
    };
    await new Promise((resolve) => setTimeout(resolve, 100));
    expect(NearWorker.running).toBe(0);
    expect(eventBus.handlers).toEqual([]);
    expect(page.soundManager.playBackgroundMusic).not.toHaveBeenCalled();
    expect(page.showGameStartError).not.toHaveBeenCalled();
  },
);

it("gives back what it took for a match that cannot begin", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const { document, eventBus, transport, page } = joinRemoteMatch();
  page.createRenderer = () => {
    throw new Error("no picture");
  };
  transport.say(start([]));
  await vi.waitFor(() => expect(page.showGameStartError).toHaveBeenCalledOnce());
  const [failure] = page.showGameStartError.mock.calls[0];
  expect(failure).toMatchObject({
    code: "renderer_init_failed",
    message: "Failed to initialize renderer",
    gameID: "testgame",
    clientID: "client01",
  });
  expect(NearWorker.running).toBe(0);
  expect(eventBus.handlers).toEqual([]);
  expect(transport.leaveGame).toHaveBeenCalled();

  const left = vi.fn();
  document.addEventListener("leave-lobby", left);
  failure.onClose();
  expect(left).toHaveBeenCalledOnce();
});

it("leads out of the lobby when the server wants a newer page", () => {
  const { document, transport, page } = joinRemoteMatch();
  const left = vi.fn();
  document.addEventListener("leave-lobby", left);
  transport.say({ type: "update_required", reason: "update_required" });
  expect(transport.stopReconnect).toHaveBeenCalled();
  const [report] = page.showErrorModal.mock.calls[0];
  expect(report).toMatchObject({ offersReload: true, isClosable: true });
  report.onClose?.();
  expect(left).toHaveBeenCalledOnce();
});

it("takes back that the connection is lost for good once it is there again", async () => {
  const { document, transport, page, views } = joinRemoteMatch();
  transport.say(start([]));
  await vi.waitFor(() => expect(views[0]?.ticks()).toBe(0));
  dispatchWindowEvent("game-connection-fatal", { reason: "" });
  expect(page.showErrorModal).toHaveBeenCalledOnce();
  const modal = { remove: vi.fn() };
  const wayOut = "#error-modal [data-action=return-to-lobby]";
  const querySelector = (selector: string) => selector === wayOut && { closest: () => modal };
  Object.assign(document, { querySelector });
  transport.open();
  expect(modal.remove).toHaveBeenCalledOnce();
});
