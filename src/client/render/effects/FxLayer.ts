/*
 * Plays short animations where units ended, where the player made a conquest and where rails were
 * painted. `tick` and the rail event put effects into one list. `renderLayer` advances them by the
 * real time that has passed, paints them into a buffer as large as the map and copies the visible
 * part to the screen. Between two refreshes, whose interval depends on the render quality, frames
 * reuse the buffer. `init` has to come before drawing, since it creates the buffer through
 * `redraw`.
 */
import { GameUpdateType } from "../../../protocol/match/gameUpdates";
import { isTabHidden } from "../../session/device/deviceProfile";
import { RailTilePaintedEvent } from "../../session/events/screenEvents";
import type { MatchContext } from "../../session/MatchContext";
import {
  coloredSpriteCacheSize,
  fxRefreshIntervalMs,
  renderQualityLevel,
} from "../../session/quality/renderQuality";
import type { UnitRenderRecord } from "../../session/view/UnitRenders";
import { MapCanvas } from "../ground/MapCanvas";
import type { Layer } from "../Layer";
import { AnimatedSpriteLoader } from "../sprites/effects/AnimatedSpriteLoader";
import { createConquestFx } from "../sprites/effects/createConquestFx";
import type { Fx } from "../sprites/effects/Fx";
import { FxType } from "../sprites/effects/fxSprites";
import { SpriteFx } from "../sprites/effects/SpriteFx";
import { createUnitEndFx } from "./createUnitEndFx";
import { createRecentUpdatesReader, MAX_UPDATE_AGE } from "./recentUpdates";

/** How many effects may wait while effects are switched off or the tab is hidden. */
const MAX_WAITING = 100;
/** Tiles that are drawn beyond each edge of the screen. */
const MARGIN = 2;

/** Explosions, sinking ships, fires and dust. Their animations follow real time, not ticks. */
export class FxLayer implements Layer {
  private readonly animatedSpriteLoader = new AnimatedSpriteLoader(() => coloredSpriteCacheSize());
  private readonly readUpdates: ReturnType<typeof createRecentUpdatesReader>;
  /** Oldest first. */
  private readonly allFx: Fx[] = [];
  /** Ids of units whose end was shown, but which stay in the game view for one more tick. */
  private readonly shownEnds = new Set<number>();
  private lastTick = 0;
  private canvas!: MapCanvas;
  private lastRefreshMs = 0;
  /**
   * While false, the next draw with effects refreshes the buffer at once and passes 0 as the
   * elapsed time.
   */
  private hasBufferedFrame = false;

  constructor(private readonly match: MatchContext) {
    this.readUpdates = createRecentUpdatesReader(match.game);
  }

  shouldTransform(): boolean {
    return true;
  }

  init(): void {
    this.redraw();
    const { eventBus, signal } = this.match;
    eventBus.on(RailTilePaintedEvent, this.onRailTilePainted, signal);
    void this.animatedSpriteLoader
      .loadAllAnimatedSpriteImages()
      .then(() => console.log("FX sprites loaded successfully"));
  }

  /**
   * Replaces the buffer but keeps the running effects, which the next frame paints again.
   */
  redraw(): void {
    const { game } = this.match;
    this.animatedSpriteLoader.recolor();
    this.canvas = new MapCanvas(game.width(), game.height());
    this.canvas.context.imageSmoothingEnabled = false;
    this.hasBufferedFrame = false;
  }

  // Updates of the match.

  tick(): void {
    const { game } = this.match;
    const news = this.readUpdates();
    const passedTicks = game.ticks() - this.lastTick;
    // Updated even while effects are hidden, so `passedTicks` is the gap between two calls of
    // `tick`, not the time since effects were last visible.
    this.lastTick = game.ticks();
    if (!this.areEffectsVisible()) return;

    // Records passed over while effects are hidden are not made up for later, because the renderer
    // clears them once the layers have ticked.
    for (const record of game.pendingUnitRenderRecords()) this.onUnitRecord(record, passedTicks);
    for (const conquest of news.flatMap((updates) => updates[GameUpdateType.ConquestEvent])) {
      if (conquest.conquerorId !== game.myPlayer()?.id()) continue;
      const fx = createConquestFx(this.animatedSpriteLoader, conquest, game);
      if (fx) this.allFx.push(fx);
    }
  }

  private onUnitRecord(record: UnitRenderRecord, passedTicks: number): void {
    const { game } = this.match;
    const unit = game.unit(record.unitId);
    // An ended unit can turn up twice. The first time its id is stored and the effect is created;
    // the next time `delete` finds the id, returns true and so prevents a second effect.
    if (unit?.isActive() || this.shownEnds.delete(record.unitId)) return;
    if (unit) this.shownEnds.add(record.unitId);
    // The unit may have ended long ago.
    else if (passedTicks > MAX_UPDATE_AGE) return;
    // A unit that has left the game view can't be asked for its tile, so the record supplies the
    // place.
    const { x, y } = game.cell(unit?.lastTile() ?? record.latestTile);
    this.allFx.push(...createUnitEndFx(this.animatedSpriteLoader, game, record, x, y));
  }

  private readonly onRailTilePainted = ({ tile }: RailTilePaintedEvent): void => {
    // Lets about one tile in three raise dust, namely when the random number is below 1/3.
    if (Math.random() * 3 >= 1) return;
    // Only `renderAllFx` removes effects, and it doesn't run while they are switched off. Without
    // this limit the list would keep growing. Visible effects have no limit.
    if (this.allFx.length >= MAX_WAITING && !this.areEffectsVisible()) return;
    const { x, y } = this.match.game.cell(tile);
    this.allFx.push(new SpriteFx(this.animatedSpriteLoader, x, y, FxType.Dust));
  };

  private areEffectsVisible(): boolean {
    return this.match.userSettings.fxLayer() && !isTabHidden();
  }

  // Drawing.

  renderLayer(context: CanvasRenderingContext2D): void {
    const now = performance.now();
    if (this.allFx.length === 0 || !this.match.userSettings.fxLayer()) {
      if (this.hasBufferedFrame) this.clear();
      // Together with the new refresh time, this keeps an idle span out of the animations: effects
      // that waited go on where they stopped.
      this.hasBufferedFrame = false;
      this.lastRefreshMs = now;
      return;
    }
    const pendingTurns = this.match.game.pendingTurns();
    const refreshRate = fxRefreshIntervalMs(renderQualityLevel({ pendingTurns }));
    if (!this.hasBufferedFrame || now > this.lastRefreshMs + refreshRate) {
      this.renderAllFx(this.hasBufferedFrame ? now - this.lastRefreshMs : 0);
      this.lastRefreshMs = now;
      this.hasBufferedFrame = true;
    }
    this.drawVisibleFx(context);
  }

  private clear(): void {
    const { game } = this.match;
    this.canvas.context.clearRect(0, 0, game.width(), game.height());
  }

  private renderAllFx(elapsed: number): void {
    this.clear();
    // Backwards, so that older effects are drawn over newer ones.
    for (let i = this.allFx.length - 1; i >= 0; i--) {
      // Going backwards also keeps the removal correct: after index 5 is cut out, index 4 is still
      // the next effect to visit.
      if (!this.allFx[i].renderTick(elapsed, this.canvas.context)) this.allFx.splice(i, 1);
    }
  }

  private drawVisibleFx(context: CanvasRenderingContext2D): void {
    const { game, transformHandler } = this.match;
    const [topLeft, bottomRight] = transformHandler.screenBoundingRect();
    // Clamped to the map: a screen that begins at tile 1 gives max(0, 1 - 2) = 0.
    const left = Math.max(0, topLeft.x - MARGIN);
    const top = Math.max(0, topLeft.y - MARGIN);
    const w = Math.min(game.width(), bottomRight.x + MARGIN) - left;
    const h = Math.min(game.height(), bottomRight.y + MARGIN) - top;
    if (w <= 0 || h <= 0) return;
    // The buffer counts from the corner of the map, the layer from its middle. On a map 1000 tiles
    // wide, column 300 is drawn at x = -200.
    const x = left - game.width() / 2;
    const y = top - game.height() / 2;
    context.drawImage(this.canvas.canvas, left, top, w, h, x, y, w, h);
  }
}
