/*
 * Tests the local server from the side of a client: messages go in through `onMessage`, and the
 * replies are collected in an inbox. `startServer` connects the two and starts the clock, and a
 * test then advances fake time and reports turns as completed, because a new turn normally needs
 * both. The first group covers pauses, the tutorial and the upload of the record. The second one
 * plays a recorded match and compares state hashes with it.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import type { ClientMessage } from "../../../protocol/connection/clientMessages";
import type { ServerMessage } from "../../../protocol/connection/serverMessages";
import { buildGameRecord } from "../../../protocol/match/gameRecord";
import type { GameRecord } from "../../../protocol/match/gameRecordSchema";
import type { Intent } from "../../../protocol/match/intents";
import { GameEnv, ServerConfig } from "../../../protocol/site/serverConfig";
import { testStartInfo } from "../../../simulation/testing/testMatch";
import { openFakePage } from "../../api/testing/fakePage";
import { EventBus } from "../../foundation/EventBus";
import { PlaceOpponentEvent } from "../events/intentEvents";
import { ReplaySpeedChangeEvent } from "../events/screenEvents";
import type { LobbyConfig } from "../LobbyConfig";
import { LocalServer } from "./LocalServer";
import { ReplaySpeedMultiplier } from "./ReplaySpeedMultiplier";

/**
 * Stands in for `fetch`. It answers with status 200 unless a test queues another reply, and its
 * calls show what would have been uploaded.
 */
const upload = vi.fn(async (_url: string, _request: RequestInit) => new Response());

beforeEach(() => {
  vi.useFakeTimers();
  openFakePage();
  vi.stubGlobal("fetch", upload);
  upload.mockClear();
  // Vitest runs the returned function after each test, so the fake clock doesn't outlast it.
  return () => vi.useRealTimers();
});

const attack: Intent = { type: "attack", targetID: null, troops: 5 };
const pause = (paused: boolean): Intent => ({ type: "toggle_pause", paused });

/**
 * Creates a server that is already running. A `gameRecord` in the settings makes it a replay.
 */
function startServer(settings: Partial<LobbyConfig> = {}) {
  const eventBus = new EventBus();
  const lobbyConfig: LobbyConfig = {
    gameID: "testgame",
    serverConfig: new ServerConfig(GameEnv.Dev),
    cosmetics: {},
    turnstileToken: null,
    playerName: "[abc] Alice",
    gameStartInfo: testStartInfo(["alice123"]),
    ...settings,
  };
  const server = new LocalServer(lobbyConfig, lobbyConfig.gameRecord !== undefined, eventBus);
  const inbox: ServerMessage[] = [];
  const rejoin = () =>
    server.onMessage({
      type: "rejoin",
      gameID: "testgame",
      lastTurn: 0,
      token: "00000000-0000-4000-8000-000000000000",
      capabilities: {},
      protocolVersion: "",
      clientVersion: "",
      platform: "",
      flavor: "",
      connectionAttemptId: "",
    });
  server.updateCallback(rejoin, (message) => inbox.push(message));
  server.start(new AbortController().signal);
  // The rejoin within `start` comes too early and is ignored. This second one starts the clock,
  // without which no timed turn would be created.
  rejoin();
  let played = 0;
  const turns = () => inbox.flatMap((message) => (message.type === "turn" ? [message.turn] : []));
  return {
    server,
    inbox,
    eventBus,
    send: (intent: Intent) => server.onMessage({ type: "intent", intent }),
    /** The types of the intents in each turn so far. */
    turns: () => turns().map(({ intents }) => intents.map(({ type }) => type).join()),
    /** Reports all turns that were sent so far as completed. */
    play() {
      // `played` persists between calls, so each turn is reported once, however often a test calls
      // this.
      for (; played < turns().length; played++) server.turnComplete();
    },
  };
}

describe("a match against computer players", () => {
  it("gets a turn when the last one is completed and the interval has passed", () => {
    const { inbox, turns, play, send } = startServer();
    // One start message comes from `start` itself and one is the reply to the rejoin.
    expect(inbox.map((message) => message.type)).toEqual(["start", "start"]);
    expect(inbox[0]).toMatchObject({ myClientID: "alice123", turns: [] });
    vi.advanceTimersByTime(1000);
    // A whole second yields a single turn, because that turn hasn't been completed yet.
    expect(turns()).toEqual([""]);
    send(attack);
    play();
    // The interval has long passed, so the next check of the clock, at most 5 ms later, sends the
    // turn.
    vi.advanceTimersByTime(5);
    expect(turns()).toEqual(["", "attack"]);
    play();
    vi.advanceTimersByTime(100);
    // The time since the last turn must exceed the interval, so 100 ms are not enough here. The
    // spawn below doesn't wait for the clock at all.
    expect(turns()).toHaveLength(2);
    send({ type: "spawn", tile: 3 });
    expect(turns()).toEqual(["", "attack", "spawn"]);
  });

  it("accepts no other intents during a pause", () => {
    const { turns, play, send } = startServer();
    send(attack);
    send(pause(true));
    play();
    send(attack);
    vi.advanceTimersByTime(1000);
    // The pause closes the open turn at once, together with the attack that was waiting in it. The
    // second attack is dropped, not kept for later.
    expect(turns()).toEqual(["attack,toggle_pause"]);
    send(pause(false));
    expect(turns()).toEqual(["attack,toggle_pause", "toggle_pause"]);
    play();
    vi.advanceTimersByTime(105);
    expect(turns()).toHaveLength(3);
  });

  it("waits in a tutorial until the player spawns, and then spawns the opponent", () => {
    const gameStartInfo = { ...testStartInfo(["learner1"]), aiControlledClientIDs: ["trainer1"] };
    const { server, eventBus, turns, play, send, inbox } = startServer({
      sessionKind: "tutorial",
      gameStartInfo,
    });
    // There is time for 100 turns, but the server stops at 80 because the player hasn't spawned.
    for (let i = 0; i < 100; i++) {
      play();
      vi.advanceTimersByTime(105);
    }
    expect(turns()).toHaveLength(80);
    send({ type: "spawn", tile: 3 });
    eventBus.emit(new PlaceOpponentEvent(25));
    // In a tutorial, the spawn leaves the turn open until the next check. That gives the
    // opponent's spawn time to get into the same turn.
    vi.advanceTimersByTime(5);
    expect(inbox.at(-1)).toMatchObject({
      turn: {
        intents: [
          { type: "spawn", clientID: "learner1", tile: 3 },
          { type: "spawn", clientID: "trainer1", tile: 25 },
        ],
      },
    });
    play();
    vi.advanceTimersByTime(105);
    expect(turns()).toHaveLength(82);
    server.endGame();
  });

  it("uploads one record, even if the page is closed, unless the record is too long", async () => {
    const stats = { alice123: { gold: [5n] } };
    const winner = {
      type: "winner",
      winner: ["player", "alice123"],
      allPlayersStats: stats,
      reportId: "r",
      outcomeDigest: "d",
    } as const satisfies ClientMessage;

    const { server, send } = startServer();
    // The spawn ends turn 0 immediately, so the hash below finds a turn to which it can be added.
    send({ type: "spawn", tile: 3 });
    server.onMessage({ type: "hash", turnNumber: 0, hash: 7 });
    server.onMessage(winner);
    // A short record waits for the end of the match. The second `endGame` must not send it again.
    expect(upload).not.toHaveBeenCalled();
    server.endGame();
    server.endGame();
    expect(upload).toHaveBeenCalledTimes(1);
    const [url, request] = upload.mock.calls[0];
    expect([url, request.keepalive]).toEqual(["/w0/api/archive_singleplayer_game", true]);
    expect(recordIn(request)).toMatchObject({
      info: {
        num_turns: 1,
        winner: ["player", "alice123"],
        players: [{ clanTag: "ABC", username: "[abc] Alice", stats: { gold: ["5"] } }],
      },
      turns: [{ turnNumber: 0, hash: 7, intents: [{ type: "spawn", clientID: "alice123" }] }],
    });

    upload.mockResolvedValueOnce(new Response(null, { status: 503 }));
    const long = startServer();
    // Each spawn makes a turn of its own, so 1500 of them push the record over the 60,000 bytes up
    // to which `keepalive` is used. It is therefore sent as soon as the winner is known.
    for (let i = 0; i < 1500; i++) long.send({ type: "spawn", tile: i });
    long.server.onMessage(winner);
    long.server.endGame();
    expect(upload).toHaveBeenCalledTimes(2);
    expect(upload.mock.calls[1][1].keepalive).toBe(false);
    // The upload is repeated after an error of the server.
    await vi.advanceTimersByTimeAsync(600_000);
    // The first retry comes after 60 seconds and succeeds. The ten minutes exceed all waits
    // together (420 seconds), so a further attempt would show up here.
    expect(upload).toHaveBeenCalledTimes(3);

    const tutorial = startServer({ sessionKind: "tutorial" });
    tutorial.server.endGame();
    expect(upload).toHaveBeenCalledTimes(3);
  });
});

describe("a replay", () => {
  const gameStartInfo = testStartInfo();
  const spawn = { type: "spawn", clientID: "bobby123", tile: 3 } as const;
  // Turn 2 has the only intent and turn 50 the only hash, so the tests can tell whether turns keep
  // their numbers.
  const gameRecord: GameRecord = buildGameRecord({
    gameID: "testgame",
    config: gameStartInfo.config,
    players: [],
    start: 0,
    end: 0,
    turns: Array.from({ length: 100 }, (_, turnNumber) => ({
      turnNumber,
      intents: turnNumber === 2 ? [spawn] : [],
      ...(turnNumber === 50 && { hash: 7 }),
    })),
  });

  it("sends the recorded turns, at the highest speed if the player chooses that", () => {
    const { inbox, turns, play, send, eventBus, server } = startServer({
      gameStartInfo,
      gameRecord,
    });
    expect(inbox[0]).toMatchObject({ type: "start", myClientID: undefined });
    send(attack);
    eventBus.emit(new ReplaySpeedChangeEvent(ReplaySpeedMultiplier.fastest));
    vi.advanceTimersByTime(5000);
    // At the highest speed, the server runs ahead of the simulation, but by no more than 60 turns.
    // Once these are completed, the remaining 40 follow.
    expect(turns()).toHaveLength(60);
    play();
    vi.advanceTimersByTime(5000);
    expect(turns()).toHaveLength(100);
    expect(turns().slice(0, 4)).toEqual(["", "", "spawn", ""]);
    // The check after the last recorded turn ends the replay and stops the clock, before `endGame`
    // is called below.
    expect(vi.getTimerCount()).toBe(0);
    server.endGame();
    expect(upload).not.toHaveBeenCalled();
  });

  it("reports a state that differs from the recorded one", () => {
    const { inbox, server } = startServer({ gameStartInfo, gameRecord });
    inbox.length = 0;
    // Turn 50 matches its recorded hash, and turn 51 has none to compare with. Neither causes a
    // message.
    for (const turnNumber of [50, 51]) server.onMessage({ type: "hash", turnNumber, hash: 7 });
    expect(inbox).toEqual([]);
    server.onMessage({ type: "hash", turnNumber: 50, hash: 8 });
    expect(inbox).toMatchObject([{ type: "desync", turn: 50, correctHash: 7, yourHash: 8 }]);
  });
});

/**
 * The record is uploaded as UTF-8 bytes, not as a string.
 */
function recordIn({ body }: RequestInit): unknown {
  return JSON.parse(new TextDecoder().decode(body as Uint8Array));
}
