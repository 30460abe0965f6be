import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { LobbyInfo } from "../../../protocol/connection/lobby";
import { GameType } from "../../../protocol/vocabulary";
import { testGameConfig } from "../../../simulation/testing/testConfig";
import { LobbyInfoEvent } from "../../session/match/LobbyInfoEvent";
import { WaitingLobby } from "./WaitingLobby";

const gameConfig = testGameConfig({ gameType: GameType.Private });

beforeEach(() => {
  vi.useFakeTimers();
});

afterEach(() => {
  vi.useRealTimers();
});

function wait() {
  const reactions = { onChange: vi.fn(), onEntry: vi.fn(), onSilence: vi.fn() };
  const lobby = new WaitingLobby("AbCd1234", reactions);
  const hear = (news: Partial<LobbyInfo>) => {
    const info = { gameID: "AbCd1234", serverTime: Date.now(), ...news };
    lobby.handleLobbyInfo(new LobbyInfoEvent(info, "client01"));
  };
  return { lobby, hear, ...reactions };
}

it("greets once, when the server has let the player in and named the rules", () => {
  const { lobby, hear, onEntry, onSilence } = wait();
  hear({ gameID: "Another1", gameConfig });
  expect(lobby.isConnecting).toBe(true);
  hear({});
  expect(onEntry).not.toHaveBeenCalled();
  hear({ gameConfig });
  hear({ gameConfig });
  expect(onEntry).toHaveBeenCalledOnce();
  vi.advanceTimersByTime(60_000);
  expect(onSilence).not.toHaveBeenCalled();
});

it("gives a silent server up, unless nothing is asked of it", () => {
  const [asked, unasked, forgotten] = [wait(), wait(), wait()];
  unasked.lobby.joinedAt = undefined;
  forgotten.lobby.forget();
  vi.advanceTimersByTime(19_000);
  expect(asked.onSilence).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1000);
  expect(asked.onSilence).toHaveBeenCalledOnce();
  for (const { onSilence } of [unasked, forgotten]) expect(onSilence).not.toHaveBeenCalled();
});

it("counts down by the clock of the server", () => {
  const { lobby, hear, onChange } = wait();
  const serverTime = Date.now() + 5000;
  hear({ serverTime, startsAt: serverTime + 30_000 });
  expect(lobby.lobbyStartAt).toBe(Date.now() + 30_000);
  onChange.mockClear();
  vi.advanceTimersByTime(3000);
  expect(onChange).toHaveBeenCalledTimes(3);
});
