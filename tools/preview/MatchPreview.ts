/*
 * Runs a match within the page: a worker computes the simulation and the page shows it. `create`
 * loads the map, starts the worker and builds the view, the renderer and the input. After that,
 * `playTurn` sends numbered turns to the worker, and each update that returns passes through
 * `apply` to the view and then to the renderer. `playTo` sends many turns at once and waits for a
 * tick, while `play` sends one every 100 ms; both share one turn counter, so one can carry on from
 * the other.
 */
import { createRenderer } from "../../src/client/app/match/createRenderer";
import { EventBus } from "../../src/client/foundation/EventBus";
import { createFullscreenCanvas } from "../../src/client/foundation/platform/createFullscreenCanvas";
import { UserSettings } from "../../src/client/foundation/settings/UserSettings";
import type { GameRenderer } from "../../src/client/render/GameRenderer";
import { paintTerrain } from "../../src/client/render/ground/TerrainPicture";
import { InputHandler } from "../../src/client/render/input/InputHandler";
import { createThemes } from "../../src/client/session/colors/PastelTheme";
import { AlternateViewEvent } from "../../src/client/session/events/inputEvents";
import { cachedMapLoader } from "../../src/client/session/stores/cachedMapLoader";
import { GameView } from "../../src/client/session/view/GameView";
import { WorkerClient } from "../../src/client/session/worker/WorkerClient";
import type { GameStartInfo } from "../../src/protocol/match/gameStart";
import type { GameUpdate } from "../../src/protocol/match/gameUpdates";
import type { TurnIntent } from "../../src/protocol/match/intents";
import { GameEnv, ServerConfig } from "../../src/protocol/site/serverConfig";
import { SeededRandom } from "../../src/simulation/basics/SeededRandom";
import {
  buildPreloadedTerrainMapData,
  loadTerrainMap,
} from "../../src/simulation/board/terrainMap";
import { Config } from "../../src/simulation/rules/Config";

const TURN_MS = 100;
const SPAWN_TURN = 10;

/** A match without a server, played on this page at full or at normal speed. */
export class MatchPreview {
  /** The players' orders for the next turn, without those to spawn. */
  readonly orders: TurnIntent[] = [];
  /**
   * The number of the next turn to send. It runs ahead of the view's ticks while the worker still
   * computes.
   */
  private turnNumber = 0;
  /**
   * There is room for one waiting call, so a `playTo` has to finish before the next begins.
   */
  private waiting: { tick: number; resolve(): void } | null = null;
  private clock: ReturnType<typeof setInterval> | undefined;

  private constructor(
    readonly game: GameView,
    readonly eventBus: EventBus,
    readonly renderer: GameRenderer,
    private readonly worker: WorkerClient,
    private readonly clientIDs: readonly string[],
  ) {
    worker.start((update) => {
      // An update without a tick carries an error message instead of a new state.
      if (!("tick" in update)) throw new Error(update.errMsg);
      this.apply(update);
      // Comes after `apply`, so whoever waited finds the view already at that tick. Later updates
      // resolve the same promise again, which has no effect.
      if (this.waiting && update.tick >= this.waiting.tick) this.waiting.resolve();
    });
  }

  /** The first player is the one at this page. */
  static async create(startInfo: GameStartInfo): Promise<MatchPreview> {
    const { config, players, gameID } = startInfo;
    const server = new ServerConfig(GameEnv.Dev);
    const userSettings = new UserSettings();
    const rules = new Config(server, config, { appearance: { userSettings, ...createThemes() } });
    const terrain = await loadTerrainMap(config.gameMap, config.gameMapSize, cachedMapLoader);
    const worker = new WorkerClient({
      gameStartInfo: startInfo,
      gameEnv: server.env(),
      preloadedTerrainMapData: buildPreloadedTerrainMapData(terrain),
    });
    // The worker must be ready before the constructor starts it and before any turn is sent.
    await worker.initialize();
    // Without players the view gets no client ID and an empty name.
    const { clientID = null, username = "" } = players[0] ?? {};
    const game = new GameView(worker, rules, terrain, clientID, username, gameID, players);
    const eventBus = new EventBus();
    document.body.classList.add("in-game");
    const canvas = createFullscreenCanvas();
    const land = await paintTerrain(game, rules.theme());
    // The controller is not kept, so nothing here can abort the signal, and the renderer lasts as
    // long as the page.
    const renderer = createRenderer(land, canvas, game, eventBus, new AbortController().signal);
    renderer.initialize();
    // Input and renderer share one `uiState`, so the renderer has to exist first.
    new InputHandler(renderer.uiState, canvas, eventBus).initialize();
    const clientIDs = players.map((player) => player.clientID);
    return new MatchPreview(game, eventBus, renderer, worker, clientIDs);
  }

  /** Like a real match, draws only the last of many updates while the page catches up. */
  apply(update: GameUpdate): void {
    // The view takes in every update, even when drawing is put off. With three or more turns
    // pending, the drawing is only scheduled.
    this.game.update(update);
    if (update.pendingTurns > 2) this.renderer.scheduleCoalescedRenderTick();
    else this.renderer.tick();
  }

  async playTo(tick: number): Promise<void> {
    // Without this return, a call for a tick already reached could wait for an update that never
    // comes.
    if (this.game.ticks() >= tick) return;
    await new Promise<void>((resolve) => {
      // Registers the wait before sending anything. On a fresh match, a tick of 6000 sends turns 0
      // to 5999 at once; if enough turns were sent earlier, the loop sends none and only waits.
      this.waiting = { tick, resolve };
      while (this.turnNumber < tick) this.playTurn();
    });
  }

  /** Plays on at normal speed. */
  play(): void {
    // Only one timer is remembered, so call `pause` before calling this again, or the first timer
    // can no longer be stopped.
    this.clock = setInterval(() => this.playTurn(), TURN_MS);
  }

  pause(): void {
    // Does nothing if `play` was not called, and turns already sent are still computed.
    clearInterval(this.clock);
  }

  private playTurn(): void {
    const turnNumber = this.turnNumber++;
    // `splice(0)` empties the list while returning its content, so an order is sent once and
    // callers can keep adding to the same array. Orders present at the spawn turn stay in the list
    // and go out with the turn after it.
    this.worker.sendTurn({
      turnNumber,
      intents: turnNumber === SPAWN_TURN ? this.spawnHumans() : this.orders.splice(0),
    });
  }

  /** Humans have to choose where they spawn, so this chooses random free land for them. */
  private spawnHumans(): TurnIntent[] {
    const { game } = this;
    // The fixed seed makes repeated previews of the same match choose the same land.
    const random = new SeededRandom(1);
    const tiles = game.width() * game.height();
    const freeLand = () => {
      let tile = random.nextInt(0, tiles);
      // Draws again until the tile is land without an owner, so the map must have some free land
      // or this would not end.
      while (!game.isLand(tile) || game.hasOwner(tile)) tile = random.nextInt(0, tiles);
      return tile;
    };
    return this.clientIDs.map((clientID) => ({ type: "spawn", clientID, tile: freeLand() }));
  }

  /** "light", "dark" or "alternate". */
  setAppearance(appearance: string): void {
    new UserSettings().set("settings.darkMode", appearance === "dark");
    // Sent for every appearance, because the value false is what leaves the alternate view again.
    this.eventBus.emit(new AlternateViewEvent(appearance === "alternate"));
    // Redraws at once, so the change also shows while the match is paused.
    this.renderer.tick();
  }

  /** Puts a tile in the middle of the screen. A scale of 0 shows the whole map. */
  showTile(scale: number, x = this.game.width() / 2, y = this.game.height() / 2): void {
    // The coordinates play no part here, as the whole map is fitted to the screen. For other
    // scales they default to the middle of the map.
    if (scale === 0) {
      this.renderer.transformHandler.centerAll(0.9);
      return;
    }
    this.renderer.transformHandler.lookAt({ x, y }, scale);
  }
}
