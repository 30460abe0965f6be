import "../../src/client/kit/styles/main.css";
import "../../src/client/hud/build/MobileBuildLaunchers";
import "../../src/client/hud/build/UnitDisplay";
import "../../src/client/hud/messages/HeadsUpMessage";
import "../../src/client/i18n/LangSelector";
import { pageMatch } from "../../src/client/render/testing/pageMatch";

const texts = document.createElement("lang-selector");
texts.id = "canonical-lang-selector";
document.body.append(texts);
await texts.changeLanguage("en");

const panels = [
  document.querySelector("heads-up-message")!,
  document.querySelector("unit-display")!,
  document.querySelector("mobile-build-launchers")!,
];

/** A small match, with panels that look at it after every tick. */
function startMatch(fromSpawnPhase: boolean) {
  const { game, players, match, advance } = pageMatch(
    { map: ["rrr~"], players: { red: { gold: 600_000n } }, fromSpawnPhase },
    "red",
  );
  Object.assign(match.game.worker, {
    playerBuildables: async () => players.red.buildableUnits(null),
  });
  for (const panel of panels) panel.enterMatch(match);
  const tick = (act?: () => void) => {
    advance(act);
    for (const panel of panels) panel.tick();
  };
  return { game, players, match, tick };
}

declare global {
  var hud: { startMatch: typeof startMatch };
}

globalThis.hud = { startMatch };
