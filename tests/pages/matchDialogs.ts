/*
 * Gives tests a page with the dialogs and messages of a match, which they control through
 * globalThis.matchDialogs. A simulated match feeds the panels: each change is made during a tick
 * of the game, and then the panels update. The voice state does not come from the match but is
 * sent as an event on the document.
 */
import "../../src/client/kit/styles/main.css";
import "../../src/client/hud/messages/EventsDisplay";
import "../../src/client/i18n/LangSelector";
import "../../src/client/interaction/result/WinModal";
import { runVoiceOnboarding } from "../../src/client/interaction/voice/runVoiceOnboarding";
import { VoicePttPanel } from "../../src/client/interaction/voice/VoicePttPanel";
import type { VoiceUiState } from "../../src/client/interaction/voice/VoiceUiState";
import type { MatchPanel } from "../../src/client/render/panels";
import { pageMatch } from "../../src/client/render/testing/pageMatch";
import type { GameConfig } from "../../src/protocol/match/gameConfig";
import { PlayerType } from "../../src/protocol/vocabulary";

const texts = document.createElement("lang-selector");
texts.id = "canonical-lang-selector";
document.body.append(texts);
// The module waits here, so matchDialogs does not exist until the English texts have been
// requested and this call has finished.
await texts.changeLanguage("en");

const panels: MatchPanel[] = [
  document.querySelector("win-modal")!,
  document.querySelector("events-display")!,
];

/**
 * Starts a small match of "red" against other players and a nation. `emitted` lists the fields
 * of each event that the page has emitted, which is enough to recognise the event.
 */
function startMatch(config: Partial<GameConfig> = {}) {
  const { game, players, match, advance } = pageMatch(
    {
      map: ["rrrrbbbbbbnnnggggg"],
      players: { red: {}, blue: {}, green: {}, nation: { type: PlayerType.Nation } },
      config,
    },
    "red",
  );
  const emitted: string[] = [];
  // Keeps the original method, bound to its bus. Calling match.eventBus.emit inside the
  // replacement would call the replacement again without end.
  const emit = match.eventBus.emit.bind(match.eventBus);
  match.eventBus.emit = (event) => {
    emitted.push(Object.keys(event).join());
    emit(event);
  };
  VoicePttPanel.eventBus = match.eventBus;
  // The panels enter after emit has been replaced, so events they emit while entering are recorded
  // too.
  for (const panel of panels) panel.enterMatch(match);
  const updatePanels = () => {
    for (const panel of panels) panel.tick?.();
  };
  const tick = (act?: () => void) => {
    advance(act);
    updatePanels();
  };
  tick(() => players.red.setSpawnTile(0));
  const win = (name: "red" | "blue") =>
    tick(() => game.setWinner(players[name], game.stats().stats(), game.ticks()));
  const conquer = (by: "red" | "blue", from: "red" | "blue" | "nation") =>
    tick(() => {
      // Copies the tiles first, because conquering takes them from the very player whose tiles are
      // being listed.
      for (const tile of [...players[from].tiles()]) players[by].conquer(tile);
    });
  return { match, emitted, updatePanels, win, conquer };
}

function setVoiceState(ui: Partial<VoiceUiState>): void {
  // Fields that are left out return to these defaults, not to their last values: after a call with
  // enabled true, a call with only connected true sends enabled false.
  const detail: VoiceUiState = {
    available: true,
    enabled: false,
    connected: false,
    transmitting: false,
    activeSpeakers: [],
    errorKey: null,
    connectPhase: "user",
    ...ui,
  };
  document.dispatchEvent(new CustomEvent("voice-ui-state", { detail }));
}

declare global {
  var matchDialogs: typeof dialogs;
}

const dialogs = { startMatch, setVoiceState, runVoiceOnboarding };
globalThis.matchDialogs = dialogs;
