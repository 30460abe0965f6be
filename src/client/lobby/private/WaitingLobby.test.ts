/*
 * Checks WaitingLobby against a fake clock: entry is reported once, silence only while an answer
 * is expected, and the start is corrected for the server's clock. The tests build lobbies with
 * openLobby, feed them updates through receive and move the time by hand, so both the lobby's
 * interval and Date.now() follow the test.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { LobbyInfo } from "../../../protocol/connection/lobby";
import { GameType } from "../../../protocol/vocabulary";
import { testGameConfig } from "../../../simulation/testing/testConfig";
import { LobbyInfoEvent } from "../../session/match/LobbyInfoEvent";
import { WaitingLobby } from "./WaitingLobby";

const gameConfig = testGameConfig({ gameType: GameType.Private });

// Must run before a lobby is built: the constructor starts an interval and reads Date.now() for
// joinedAt.
beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

function openLobby() {
  const reactions = { onChange: vi.fn(), onEntry: vi.fn(), onSilence: vi.fn() };
  const lobby = new WaitingLobby("AbCd1234", reactions);
  const receive = (changes: Partial<LobbyInfo>) => {
    const info = { gameID: "AbCd1234", serverTime: Date.now(), ...changes };
    lobby.handleLobbyInfo(new LobbyInfoEvent(info, "client01"));
  };
  return { lobby, receive, ...reactions };
}

it("reports the entry once, when the player is in and the configuration has come", () => {
  const { lobby, receive, onEntry, onSilence } = openLobby();
  // An update for another lobby is dropped whole, so neither its configuration nor its client ID
  // is taken over.
  receive({ gameID: "Another1", gameConfig });
  expect(lobby.isConnecting).toBe(true);
  receive({});
  expect(onEntry).not.toHaveBeenCalled();
  receive({ gameConfig });
  receive({ gameConfig });
  expect(onEntry).toHaveBeenCalledOnce();
  vi.advanceTimersByTime(60_000);
  expect(onSilence).not.toHaveBeenCalled();
});

it("reports a silent server only if the page waits for its answer", () => {
  const [asked, unasked, forgotten] = [openLobby(), openLobby(), openLobby()];
  unasked.lobby.joinedAt = undefined;
  forgotten.lobby.forget();
  // The limit lies at the twentieth tick: 19 seconds are still tolerated, 20 are not.
  vi.advanceTimersByTime(19_000);
  expect(asked.onSilence).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1000);
  expect(asked.onSilence).toHaveBeenCalledOnce();
  for (const { onSilence } of [unasked, forgotten]) expect(onSilence).not.toHaveBeenCalled();
});

it("converts the start from the server's clock, and counts down to it", () => {
  const { lobby, receive, onChange } = openLobby();
  // The server is 5 seconds ahead, so startsAt is 35 seconds from now by this device, and
  // subtracting the offset of 5000 leaves 30.
  const serverTime = Date.now() + 5000;
  receive({ serverTime, startsAt: serverTime + 30_000 });
  expect(lobby.lobbyStartAt).toBe(Date.now() + 30_000);
  // The update itself has called onChange, so the count starts afresh for the three ticks.
  onChange.mockClear();
  vi.advanceTimersByTime(3000);
  expect(onChange).toHaveBeenCalledTimes(3);
});
