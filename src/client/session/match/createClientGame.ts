/*
 * Builds a match step by step: rules, terrain, simulation worker and renderer, game view, voice
 * and input, and finally the runner that receives them all. The terrain comes first because both
 * the worker and the renderer need it. Startup steps that may fail are wrapped, so that the caller
 * gets a `GameStartupError` with a code for the step. Each part that needs removal registers a
 * cleanup as soon as it exists, and a failure runs those registered so far.
 */
import {
  buildPreloadedTerrainMapData,
  loadTerrainMap,
  type TerrainMapData,
} from "../../../simulation/board/terrainMap";
import { Config } from "../../../simulation/rules/Config";
import type { EventBus } from "../../foundation/EventBus";
import { createFullscreenCanvas } from "../../foundation/platform/createFullscreenCanvas";
import type { UserSettings } from "../../foundation/settings/UserSettings";
import { createThemes } from "../colors/PastelTheme";
import type { Transport } from "../connection/Transport";
import type { LobbyConfig } from "../LobbyConfig";
import { cachedMapLoader } from "../stores/cachedMapLoader";
import { mapsBaseUrl } from "../stores/mapsBaseUrl";
import { GameView } from "../view/GameView";
import type { MatchRules } from "../view/MatchRules";
import { WorkerClient } from "../worker/WorkerClient";
import { ClientGameRunner } from "./ClientGameRunner";
import { GameStartupError } from "./GameStartupError";
import type { TurnIntake } from "./intake/TurnIntake";
import type { MatchPage } from "./MatchPage";

export interface ClientGameSetup {
  lobby: LobbyConfig;
  clientID: string | null;
  eventBus: EventBus;
  transport: Transport;
  turns: TurnIntake;
  userSettings: UserSettings;
  page: MatchPage;
  /** Started before the match, to save time. No other match may use the same maps. */
  mapLoad: Promise<TerrainMapData> | null;
  /** Aborted when the player leaves before the match is ready. */
  signal: AbortSignal;
}

/** Creates all parts of a match on the page. If one fails, the others are removed again. */
export async function createClientGame(setup: ClientGameSetup): Promise<ClientGameRunner> {
  const { lobby, clientID, eventBus, userSettings, page, signal } = setup;
  const { gameStartInfo: startInfo, serverConfig } = lobby;
  if (!startInfo) throw new Error("missing gameStartInfo");
  const { config, nationDifficultyTiers } = startInfo;
  // The tiers arrive as a plain object and become a map. If there are none, the value is passed on
  // as it is.
  const rules: MatchRules = new Config(serverConfig, config, {
    appearance: { userSettings, ...createThemes() },
    isReplay: lobby.gameRecord !== undefined,
    nationDifficultyTiers: nationDifficultyTiers && new Map(Object.entries(nationDifficultyTiers)),
  });
  // A preload that was started earlier and failed is reported with the same code, because its
  // promise is awaited inside the wrapper.
  const terrain = await withErrorCode(
    "map_load_failed",
    () => setup.mapLoad ?? loadTerrainMap(config.gameMap, config.gameMapSize, cachedMapLoader),
  );
  // The map load doesn't receive the signal, so a player who left meanwhile is noticed here,
  // before a worker exists that would need a cleanup.
  signal.throwIfAborted();

  const worker = new WorkerClient({
    gameStartInfo: startInfo,
    mapsBaseUrl: mapsBaseUrl(),
    gameEnv: serverConfig.env(),
    preloadedTerrainMapData: buildPreloadedTerrainMapData(terrain),
  });
  // Unlike `signal`, which covers the preparation, this one is handed to the runner together with
  // the parts that listen to it.
  const ending = new AbortController();
  const cleanups = [() => worker.cleanup(), () => ending.abort()];
  try {
    // Both take long on a phone. The simulation has its own thread, so they run at the same time.
    const [, createRenderer] = await Promise.all([
      withErrorCode("worker_init_failed", () => worker.initialize()),
      withErrorCode("renderer_init_failed", () =>
        page.prepareRenderer(terrain.gameMap, rules.theme(), signal),
      ),
    ]);
    // Inside the `try`, so that leaving at this point also removes the worker.
    signal.throwIfAborted();
    const { playerName, gameID } = lobby;
    const { players } = startInfo;
    const gameView = new GameView(worker, rules, terrain, clientID, playerName, gameID, players);
    const canvas = createFullscreenCanvas();
    const renderer = await withErrorCode("renderer_init_failed", () =>
      createRenderer(canvas, gameView, eventBus, ending.signal),
    );
    cleanups.push(() => renderer.destroy());
    const voice = page.createVoice(eventBus, ending.signal);
    cleanups.push(() => voice.teardown());
    console.log(`creating private game got difficulty: ${config.difficulty}`);
    const input = page.createInput(renderer.uiState, canvas, eventBus);
    return new ClientGameRunner({
      ...setup,
      startInfo,
      ending,
      worker,
      gameView,
      renderer,
      input,
      voice,
    });
  } catch (error) {
    // Newest first: voice, renderer, `ending`, then the worker, on which the game view and the
    // renderer were built.
    for (const cleanup of cleanups.reverse()) cleanup();
    throw error;
  }
}

async function withErrorCode<T>(
  code: GameStartupError["code"],
  step: () => T | Promise<T>,
): Promise<T> {
  try {
    // Without `await`, a rejected promise would leave the function before `catch` could add the
    // code.
    return await step();
  } catch (error) {
    throw new GameStartupError(code, error);
  }
}
