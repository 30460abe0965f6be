/*
 * Connects the panels of the match display to a small test match and exposes the controls as
 * `hud`. The panels are looked up once, after the English texts have loaded, and each started
 * match enters the same elements. A tick advances the match before the panels, so they draw the
 * new state.
 */
import "../../src/client/kit/styles/main.css";
import "../../src/client/hud/building/MobileBuildLaunchers";
import "../../src/client/hud/building/UnitDisplay";
import "../../src/client/hud/messages/HeadsUpMessage";
import "../../src/client/hud/messages/EventsDisplay";
import "../../src/client/hud/performance/PerformanceOverlay";
import "../../src/client/hud/tabs/MultiTabModal";
import "../../src/client/i18n/LangSelector";
import type { MatchPanel } from "../../src/client/render/panels";
import { pageMatch } from "../../src/client/render/testing/pageMatch";
import {
  notifyReconnecting,
  notifyWsOpen,
} from "../../src/client/session/overlay/connectionOverlay";
import { setGhostStructure } from "../../src/client/session/UiState";
import { UnitType } from "../../src/protocol/vocabulary";

const texts = document.createElement("lang-selector");
texts.id = "canonical-lang-selector";
document.body.append(texts);
await texts.changeLanguage("en");

/**
 * The page must already contain these elements. A missing one would be null here and fail only
 * when a match starts.
 */
const panels: MatchPanel[] = [
  document.querySelector("heads-up-message")!,
  document.querySelector("events-display")!,
  document.querySelector("performance-overlay")!,
  document.querySelector("multi-tab-modal")!,
  document.querySelector("unit-display")!,
  document.querySelector("mobile-build-launchers")!,
];

/** Starts a small match with panels. In the spawn phase, red has no land yet. */
function startMatch(fromSpawnPhase: boolean) {
  const map = [fromSpawnPhase ? "...~bg" : "rrr~bg"];
  const { game, players, match, advance } = pageMatch(
    { map, players: { red: { gold: 600_000n }, blue: {}, green: {} }, fromSpawnPhase },
    "red",
  );
  // Questions about what can be built are answered directly from red's player in this match, in
  // place of the worker's own method.
  Object.assign(match.game.worker, {
    playerBuildables: async () => players.red.buildableUnits(null),
  });
  // All panels enter the match before the first one is initialised.
  for (const panel of panels) panel.enterMatch(match);
  for (const panel of panels) panel.init?.();
  const tick = (act?: () => void) => {
    advance(act);
    for (const panel of panels) panel.tick?.();
  };
  const chooseCity = () => setGhostStructure(match.uiState, match.eventBus, UnitType.City);
  return { game, players, match, tick, chooseCity };
}

const tools = { startMatch, notifyReconnecting, notifyWsOpen };

declare global {
  var hud: typeof tools;
}

globalThis.hud = tools;
