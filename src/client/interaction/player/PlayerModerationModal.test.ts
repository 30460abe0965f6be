/*
 * Runs `reportName` against a fake page with the session, the network call and the browser's
 * dialogs replaced, and compares messages, closing and the confirmation for each outcome.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { reportInGameName } from "../../api/services/nameReports";
import { openFakePage } from "../../api/testing/fakePage";
import { pageMatch } from "../../render/testing/pageMatch";
import { PlayerModerationModal } from "./PlayerModerationModal";

/**
 * Mock factories are moved above the imports, so what they use must be hoisted as well. The flag
 * is read at each call, which lets the test sign out halfway.
 */
const session = vi.hoisted(() => ({ isOpen: true }));
vi.mock("../../api/session/session", () => ({ getAccountSession: async () => session.isOpen }));
vi.mock("../../api/services/nameReports", () => ({ reportInGameName: vi.fn() }));

beforeEach(() => void openFakePage());
afterEach(() => void vi.unstubAllGlobals());

/** Reports the name of a player for this reason. Returns what the page then shows. */
async function report(reason: string) {
  const { match, advance } = pageMatch({ map: ["rb"], players: { red: {}, blue: {} } }, "red");
  advance();
  // With invented names switched on, the expected "blue" proves that the report uses the recorded
  // name.
  localStorage.setItem("settings.anonymousNames", "true");
  const confirm = vi.fn(() => true);
  vi.stubGlobal("confirm", confirm);
  vi.stubGlobal("prompt", () => reason);
  const messages: string[] = [];
  window.addEventListener("show-message", ({ detail }) => messages.push(String(detail.message)));

  const dialog = new PlayerModerationModal();
  Object.assign(dialog, { match, target: match.game.player("blue") });
  // The dialog is never attached to the page. Without this, `reportName` would stop before it asks
  // for confirmation.
  Object.defineProperty(dialog, "isConnected", { value: true });
  const close = vi.fn();
  dialog.addEventListener("close", close);
  await dialog.reportName();
  return {
    messages,
    isClosed: close.mock.calls.length > 0,
    wasAsked: confirm.mock.calls.length > 0,
  };
}

it("reports the name that the server recorded, and shows whether that worked", async () => {
  const send = vi.mocked(reportInGameName);
  // The first result is used by the second report, because "  ab " is too short after trimming to
  // reach the mock.
  send.mockResolvedValueOnce("ok").mockRejectedValueOnce(new Error("no network"));
  vi.spyOn(console, "warn").mockImplementation(() => {});
  const asked = { wasAsked: true };
  expect(await report("  ab ")).toEqual({ messages: [], isClosed: false, ...asked });
  expect(await report(" rude ")).toEqual({
    messages: ["player_panel.report_sent"],
    isClosed: true,
    ...asked,
  });
  expect(await report("rude")).toEqual({
    messages: ["player_panel.report_failed"],
    isClosed: false,
    ...asked,
  });
  // The reason " rude " arrives trimmed.
  expect(send.mock.calls[0]).toEqual([
    { gameId: "test", targetClientId: "blue-client", reportedDisplayName: "blue", reason: "rude" },
  ]);

  session.isOpen = false;
  expect(await report("rude")).toEqual({
    messages: ["player_panel.report_sign_in"],
    isClosed: false,
    wasAsked: false,
  });
  // Neither the short reason nor the report without a session was sent.
  expect(send).toHaveBeenCalledTimes(2);
});
