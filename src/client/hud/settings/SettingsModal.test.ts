/*
 * Checks when the settings dialog pauses and resumes a match, by listening to the pause events
 * that it emits on the event bus.
 */
import { expect, it } from "vitest";
import { pageMatch } from "../../render/testing/pageMatch";
import { PauseGameIntentEvent } from "../../session/events/intentEvents";
import { ShowSettingsModalEvent } from "../../session/events/screenEvents";
import { SettingsModal } from "./SettingsModal";

function openModal() {
  const { match } = pageMatch({ map: ["r."], players: { red: {} } }, "red");
  const modal = new SettingsModal();
  // Collects the requests in order: true for a pause, false for a resume.
  const pauses: boolean[] = [];
  match.eventBus.on(PauseGameIntentEvent, ({ paused }) => pauses.push(paused));
  modal.enterMatch(match);
  const show = (...args: ConstructorParameters<typeof ShowSettingsModalEvent>) =>
    match.eventBus.emit(new ShowSettingsModalEvent(...args));
  return { match, modal, pauses, show };
}

it.each([
  ["pauses a single-player match while it is open", true, false, [true, false]],
  ["doesn't change the pause of a match that is already paused", true, true, []],
  ["doesn't pause a match with other players", false, false, []],
])("%s", (_, shouldPause, isPaused, expected) => {
  const { pauses, show } = openModal();
  show(true, shouldPause, isPaused);
  show(false);
  // Closing a second time must not send another resume.
  show(false);
  expect(pauses).toEqual(expected);
});

it("doesn't resume the next match, which it has not paused", () => {
  const { match, modal, pauses, show } = openModal();
  show(true, true);
  // Ends the match while the dialog is still open and its pause is in force. The later close must
  // then add no false to the list.
  modal.destroy();
  modal.enterMatch(match);
  show(false);
  expect(pauses).toEqual([true]);
});
