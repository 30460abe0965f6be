/*
 * Sends step events over a match's event bus and reads the attack ratio back from the shared UI
 * state. The cases cover the starting value, the limits of the steps, and what is kept after a
 * change of match or a reload.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { openFakePage } from "../../api/testing/fakePage";
import { pageMatch } from "../../render/testing/pageMatch";
import { AttackRatioEvent } from "../../session/events/inputEvents";
import { createUiState } from "../../session/UiState";
import { ControlPanel } from "./ControlPanel";

const startMatch = () => pageMatch({ map: ["r"], players: { red: {} } }, "red").match;

beforeEach(() => void openFakePage());
afterEach(() => void vi.unstubAllGlobals());

it.each([
  ["0.01", [10, 10, -10, -10, -10], [0.1, 0.2, 0.1, 0.01, 0.01]],
  ["0.95", [10, -5], [1, 0.95]],
  ["0.01", [5], [0.06]],
  ["a lot", [], []],
])("steps the attack ratio from %s by %j", (stored, steps, ratios) => {
  localStorage.setItem("settings.attackRatio", stored);
  const panel = new ControlPanel();
  const { eventBus, uiState, ...match } = startMatch();
  panel.enterMatch({ eventBus, uiState, ...match });
  panel.init();
  expect(uiState.attackRatio).toBe(Number(stored) || 0.2);
  for (const [index, step] of steps.entries()) {
    eventBus.emit(new AttackRatioEvent(step));
    expect(uiState.attackRatio).toBeCloseTo(ratios[index], 10);
  }
});

it("resets the ratio for each match but not after a reload, and handles every step once", () => {
  const panel = new ControlPanel();
  const [first, second] = [startMatch(), startMatch()];
  vi.spyOn(second.game, "gameID").mockReturnValue("next");
  // Both matches share one bus. A listener left over from the first match would apply the second
  // step twice and give 0.4.
  const next = { ...second, eventBus: first.eventBus };
  for (const match of [first, next]) {
    panel.enterMatch(match);
    panel.init();
    first.eventBus.emit(new AttackRatioEvent(10));
  }
  expect(next.uiState.attackRatio).toBeCloseTo(0.3, 10);
  expect(first.uiState.attackRatio).toBeCloseTo(0.3, 10);

  // A fresh UI state with the same game id acts as a reload.
  const reloaded = { ...next, uiState: createUiState() };
  panel.enterMatch(reloaded);
  panel.init();
  expect(reloaded.uiState.attackRatio).toBeCloseTo(0.3, 10);
});
