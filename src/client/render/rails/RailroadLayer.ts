/*
 * Keeps a canvas of rails in step with the railroads of the match and draws its visible part on
 * the map. Update records drive it: a construction starts an animation that lays tiles tick by
 * tick, a snap exchanges one railroad for two, and a destruction lifts what was laid. `init` has
 * to run before the first `tick`, since it loads the railroads that exist already. In a frame,
 * ghost rails and highlights come first and the canvas goes above them.
 */
import { type GameUpdates, GameUpdateType } from "../../../protocol/match/gameUpdates";
import type { TileRef } from "../../../protocol/match/terrain";
import { UnitType } from "../../../protocol/vocabulary";
import { clamp } from "../../../simulation/basics/numbers";
import { AlternateViewEvent } from "../../session/events/inputEvents";
import { RailTilePaintedEvent } from "../../session/events/screenEvents";
import type { MatchContext } from "../../session/MatchContext";
import { MAX_UPDATE_AGE } from "../effects/recentUpdates";
import type { Layer } from "../Layer";
import { RailCanvas, type TileRect } from "./RailCanvas";
import { RailConstructionAnimation } from "./RailConstructionAnimation";
import { bridgeRects, fillRects, railRects } from "./railShapes";
import { railTilesWithTypes, type TypedRailTile } from "./railTypes";

/** Rails appear above this camera scale, and are opaque from `MIN_ZOOM + 1` on. */
const MIN_ZOOM = 1;
/** Tiles that are drawn beyond each edge of the screen. */
const MARGIN = 2;
const COLOR_INTERVAL_MS = 50;

const GHOST_BRIDGE_COLOR = "rgba(197, 69, 72, 0.4)";
const GHOST_RAIL_COLOR = "rgba(0, 0, 0, 0.4)";
const OVERLAP_COLOR = "rgba(0, 255, 0, 0.4)";
const OVERLAP_SIZE = 2.5;

const ghostsWithRails: readonly (UnitType | null)[] = [UnitType.City, UnitType.Port];
/**
 * A factory highlights the railroads it overlaps but shows no ghost rails. `null` is in the
 * element type so that `includes` accepts an absent ghost, which matches nothing.
 */
const ghostsThatJoinRails: readonly (UnitType | null)[] = [...ghostsWithRails, UnitType.Factory];

type RailUpdates = Pick<
  GameUpdates,
  | GameUpdateType.RailroadConstructionEvent
  | GameUpdateType.RailroadSnapEvent
  | GameUpdateType.RailroadDestructionEvent
>;

/** Draws the railroads between stations, and those that a new station would get. */
export class RailroadLayer implements Layer {
  private readonly canvas: RailCanvas;
  private readonly readRecords;
  private readonly railroads = new Map<number, RailConstructionAnimation>();
  /**
   * Those that are still growing. A destroyed railroad has to leave this set as well as the map,
   * or `updatePendingRailroads` would go on laying its tiles.
   */
  private readonly pendingRailroads = new Set<RailConstructionAnimation>();
  private lastColorUpdate = 0;

  constructor(private readonly match: MatchContext) {
    this.canvas = new RailCanvas(match.game);
    this.readRecords = match.game.records.createReader();
  }

  shouldTransform(): boolean {
    return true;
  }

  init(): void {
    const { eventBus, signal } = this.match;
    eventBus.on(AlternateViewEvent, this.onAlternateView, signal);
    // The records up to now are read and dropped, because the next call takes its railroads from
    // the game itself. Applied later, they would lay the same rails again.
    this.readRecords();
    this.loadExistingRailroads();
  }

  redraw(): void {
    this.canvas.redraw();
  }

  private readonly onAlternateView = ({ alternateView }: AlternateViewEvent): void => {
    this.canvas.show(alternateView);
  };

  // Updates of the match.

  tick(): void {
    // Runs before the new records are read, so a railroad gets its first tiles one tick after its
    // record arrives.
    this.updatePendingRailroads();
    const { ticks, fellBehind } = this.readRecords();
    if (fellBehind) {
      this.loadExistingRailroads();
      return;
    }
    const now = this.match.game.ticks();
    for (const { tick, updates } of ticks) this.apply(updates, now - tick <= MAX_UPDATE_AGE);
  }

  private loadExistingRailroads(): void {
    this.railroads.clear();
    this.pendingRailroads.clear();
    this.canvas.removeAll();
    for (const [id, tiles] of this.match.game.railroads()) this.complete(this.add(id, tiles));
  }

  private updatePendingRailroads(): void {
    for (const railroad of this.pendingRailroads) {
      // Each tick adds three tiles per end: a railroad of 20 has 14, 8 and 2 missing after three
      // ticks, and the fourth lays the rest.
      for (const rail of railroad.tick()) {
        this.canvas.lay(rail);
        this.raiseDust(rail);
      }
      if (railroad.isComplete) this.pendingRailroads.delete(railroad);
    }
  }

  /** Only recently built railroads are shown under construction. */
  private apply(updates: RailUpdates, isRecent: boolean): void {
    // Constructions come before snaps and destructions, so that the later loops find a railroad
    // that was built in the same tick.
    for (const { id, tiles } of updates[GameUpdateType.RailroadConstructionEvent]) {
      const railroad = this.add(id, tiles);
      if (isRecent) this.pendingRailroads.add(railroad);
      else this.complete(railroad);
    }
    for (const snap of updates[GameUpdateType.RailroadSnapEvent]) {
      const original = this.railroads.get(snap.originalId);
      if (!original) {
        console.warn(`Could not snap railroad: ${snap.originalId}`);
        continue;
      }
      // Lays the tiles that the animation had not reached and stops it, so that the two new
      // railroads take over a full set of rails.
      this.complete(original);
      this.railroads.delete(snap.originalId);
      // The rails of both new railroads are on the canvas already.
      this.add(snap.newId1, snap.tiles1).complete();
      this.add(snap.newId2, snap.tiles2).complete();
    }
    for (const { id } of updates[GameUpdateType.RailroadDestructionEvent]) {
      const railroad = this.railroads.get(id);
      if (!railroad) {
        console.warn(`Can't remove unexisting railroad: ${id}`);
        continue;
      }
      this.railroads.delete(id);
      this.pendingRailroads.delete(railroad);
      // Only laid tiles are lifted. After one tick of a railroad of 20 tiles, these are 0 to 2 and
      // 17 to 19.
      const rails = railroad.drawnTiles();
      this.canvas.remove(rails);
      if (isRecent) for (const rail of rails) this.raiseDust(rail);
    }
  }

  /**
   * Registers the railroad but lays nothing. The caller decides whether it grows, is laid at once
   * or has its rails on the canvas already.
   */
  private add(id: number, tiles: readonly TileRef[]): RailConstructionAnimation {
    const railroad = new RailConstructionAnimation(railTilesWithTypes(this.match.game, tiles));
    this.railroads.set(id, railroad);
    return railroad;
  }

  private complete(railroad: RailConstructionAnimation): void {
    for (const rail of railroad.complete()) this.canvas.lay(rail);
    this.pendingRailroads.delete(railroad);
  }

  private raiseDust({ tile }: TypedRailTile): void {
    this.match.eventBus.emit(new RailTilePaintedEvent(tile));
  }

  // Drawing.

  renderLayer(context: CanvasRenderingContext2D): void {
    const { scale } = this.match.transformHandler;
    if (scale <= MIN_ZOOM) return;
    const now = performance.now();
    if (now - this.lastColorUpdate >= COLOR_INTERVAL_MS) {
      this.lastColorUpdate = now;
      this.canvas.updateColors();
    }
    const visible = this.visibleTiles();
    if (visible.width <= 0 || visible.height <= 0) return;
    context.save();
    // At a scale of 1.25 the opacity is 0.25. `restore` undoes this and the other settings made
    // below.
    context.globalAlpha = clamp(scale - MIN_ZOOM, 0, 1);
    this.renderGhostRailroads(context);
    if (!this.canvas.isEmpty) {
      this.highlightOverlappingRailroads(context);
      // Below a scale of 2, rails lose pixels. Without smoothing they would flicker.
      context.imageSmoothingEnabled = scale < 2;
      this.canvas.drawTo(context, visible);
    }
    context.restore();
  }

  private visibleTiles(): TileRect {
    const { game, transformHandler } = this.match;
    const [topLeft, bottomRight] = transformHandler.screenBoundingRect();
    // On a map 100 tiles wide, a screen from 120 to 150 gives a left of 118 and a width of -18,
    // which `renderLayer` takes as nothing to draw.
    const left = Math.max(0, topLeft.x - MARGIN);
    const top = Math.max(0, topLeft.y - MARGIN);
    return {
      left,
      top,
      width: Math.min(game.width(), bottomRight.x + MARGIN) - left,
      height: Math.min(game.height(), bottomRight.y + MARGIN) - top,
    };
  }

  private renderGhostRailroads(context: CanvasRenderingContext2D): void {
    const { game, uiState } = this.match;
    if (!ghostsWithRails.includes(uiState.ghostStructure)) return;
    for (const path of uiState.ghostRailPaths) {
      for (const { tile, type } of railTilesWithTypes(game, path)) {
        // The drawing origin is the centre of the map: if it is 100 tiles wide, column 10 starts
        // at -40. Shapes count in half tiles, hence the 0.5 below.
        const x = game.x(tile) - game.width() / 2;
        const y = game.y(tile) - game.height() / 2;
        if (game.isWater(tile)) {
          context.fillStyle = GHOST_BRIDGE_COLOR;
          fillRects(context, bridgeRects(type), x, y, 0.5);
        }
        context.fillStyle = GHOST_RAIL_COLOR;
        fillRects(context, railRects(type), x, y, 0.5);
      }
    }
  }

  private highlightOverlappingRailroads(context: CanvasRenderingContext2D): void {
    const { game, uiState } = this.match;
    if (!ghostsThatJoinRails.includes(uiState.ghostStructure)) return;
    context.fillStyle = OVERLAP_COLOR;
    for (const id of uiState.overlappingRailroads) {
      // An id that is not registered here is skipped, and a railroad under construction is
      // highlighted only where its rails are laid.
      for (const { tile } of this.railroads.get(id)?.drawnTiles() ?? []) {
        const x = game.x(tile) - game.width() / 2 - 1;
        const y = game.y(tile) - game.height() / 2 - 1;
        context.fillRect(x, y, OVERLAP_SIZE, OVERLAP_SIZE);
      }
    }
  }
}
