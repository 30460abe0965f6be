import { expect, it } from "vitest";
import { pageMatch } from "../../render/testing/pageMatch";
import { PauseGameIntentEvent } from "../../session/events/intentEvents";
import { ShowSettingsModalEvent } from "../../session/events/screenEvents";
import { SettingsModal } from "./SettingsModal";

function openModal() {
  const { match } = pageMatch({ map: ["r."], players: { red: {} } }, "red");
  const modal = new SettingsModal();
  const pauses: boolean[] = [];
  match.eventBus.on(PauseGameIntentEvent, ({ paused }) => pauses.push(paused));
  modal.enterMatch(match);
  const show = (...args: ConstructorParameters<typeof ShowSettingsModalEvent>) =>
    match.eventBus.emit(new ShowSettingsModalEvent(...args));
  return { match, modal, pauses, show };
}

it.each([
  ["a match that may stand still", true, false, [true, false]],
  ["one that the player holds already", true, true, []],
  ["a match with others", false, false, []],
])("holds %s", (_, shouldPause, isPaused, expected) => {
  const { pauses, show } = openModal();
  show(true, shouldPause, isPaused);
  show(false);
  show(false);
  expect(pauses).toEqual(expected);
});

it("does not let the next match go on that it never held", () => {
  const { match, modal, pauses, show } = openModal();
  show(true, true);
  modal.destroy();
  modal.enterMatch(match);
  show(false);
  expect(pauses).toEqual([true]);
});
