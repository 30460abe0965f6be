import { terrainMapFromPreloaded } from "../../../simulation/board/terrainMap";
import { Config } from "../../../simulation/rules/Config";
import { type TestGame, type TestSettings, testGame } from "../../../simulation/testing/testGame";
import { drawnTerrain } from "../../../simulation/testing/testMatch";
import { EventBus } from "../../foundation/EventBus";
import { UserSettings } from "../../foundation/settings/UserSettings";
import { TransformHandler } from "../../session/camera/TransformHandler";
import { createThemes } from "../../session/colors/PastelTheme";
import type { MatchContext } from "../../session/MatchContext";
import { createUiState } from "../../session/UiState";
import { GameView } from "../../session/view/GameView";
import type { MatchQueries } from "../../session/view/MatchQueries";
import type { Layer } from "../Layer";

export interface PageMatch<Name extends string> extends Pick<TestGame<Name>, "game" | "players"> {
  match: MatchContext;
  /** Aborts the signal of the match. */
  end(): void;
  /** Runs `act` in a new tick of the simulation, and updates the page's view of the match. */
  advance(act?: () => void): void;
  /** Ticks the layer, as the renderer does after updates of the match. */
  tickLayer(layer: Layer): void;
}

/**
 * A small match and its view on the page of the player `me`. On the screen, each tile is one
 * pixel with the same coordinates as on the map.
 */
export function pageMatch<Name extends string>(
  settings: TestSettings<Name>,
  me: NoInfer<Name>,
): PageMatch<Name> {
  const { game, players, begin } = testGame(settings);
  const userSettings = new UserSettings();
  const rules = new Config(game.config().serverConfig(), game.config().gameConfig(), {
    appearance: { userSettings, ...createThemes() },
  });
  const terrain = terrainMapFromPreloaded(drawnTerrain(settings.map));
  const view = new GameView({} as MatchQueries, rules, terrain, `${me}-client`, me, "test", []);
  const eventBus = new EventBus();
  const rect = { left: 0, top: 0, width: view.width(), height: view.height() } as DOMRect;
  const canvas = { getBoundingClientRect: () => rect } as HTMLCanvasElement;
  const ending = new AbortController();
  const { signal } = ending;
  const transformHandler = new TransformHandler(view, eventBus, canvas, signal);
  transformHandler.override();

  return {
    game,
    players,
    match: {
      game: view,
      eventBus,
      signal,
      userSettings,
      transformHandler,
      uiState: createUiState(),
    },
    end: () => ending.abort(),
    advance(act = () => {}) {
      const updates = begin({
        init: act,
        tick() {},
        isActive: () => false,
        activeDuringSpawnPhase: () => true,
      });
      const place = { x: 0, y: 0, size: 1 };
      view.update({
        tick: game.ticks(),
        updates,
        packedTileUpdates: game.drainPackedTileUpdates(),
        packedMotionPlans: game.drainPackedMotionPlans() ?? undefined,
        playerNameViewData: Object.fromEntries(
          game.players().map((player) => [player.id(), place]),
        ),
        tickExecutionDuration: 0,
        pendingTurns: 1,
      });
    },
    tickLayer(layer) {
      layer.tick?.();
      view.clearPendingUnitRenderRecords();
    },
  };
}
