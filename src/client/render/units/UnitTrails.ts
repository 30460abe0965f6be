import type { TileRef } from "../../../protocol/match/terrain";
import type { GameView } from "../../session/view/GameView";
import type { UnitRenderRecord } from "../../session/view/UnitRenders";
import type { UnitView } from "../../session/view/UnitView";
import { BresenhamLine } from "../gridLine";
import { MapCanvas } from "../ground/MapCanvas";
import type { UnitColors } from "./UnitColors";
import type { UnitMotion } from "./UnitMotion";

const TRAIL_OPACITY = 150 / 255;

/** Draws the trails of transport ships and bombs. A trail stays until its unit is gone. */
export class UnitTrails {
  /** The tiles of each trail from its start, by unit id. */
  private readonly trails = new Map<number, TileRef[]>();
  /** The newest tiles of each trail, which are painted while the unit moves over them. */
  private readonly ends = new Map<number, TileRef[]>();
  private canvas!: MapCanvas;

  constructor(
    private readonly game: GameView,
    private readonly colors: UnitColors,
    private readonly motion: UnitMotion,
  ) {}

  redraw(): void {
    this.canvas = new MapCanvas(this.game.width(), this.game.height());
    this.repaint();
  }

  /** Called when the colours of all units have changed. */
  repaint(): void {
    this.canvas.context.clearRect(0, 0, this.game.width(), this.game.height());
    for (const [unitId, trail] of this.trails) this.paint(unitId, trail);
  }

  drawTo(context: CanvasRenderingContext2D): void {
    if (this.trails.size === 0) return;
    const now = performance.now();
    for (const [unitId, end] of this.ends) {
      const left = Math.ceil(end.length * (1 - this.motion.share(unitId, now)));
      this.paint(unitId, end.slice(0, end.length - left));
      if (left === 0) this.ends.delete(unitId);
    }
    this.canvas.drawTo(context);
  }

  follow(records: readonly UnitRenderRecord[]): void {
    for (const [unitId, end] of this.ends) this.paint(unitId, end);
    this.ends.clear();
    const cleared = new Set<TileRef>();
    for (const record of records) {
      if (!record.hasTrail) continue;
      const unit = this.game.unit(record.unitId);
      if (unit?.isActive()) this.extend(unit, record.tiles);
      else this.clear(record.unitId, cleared);
    }
    if (cleared.size === 0) return;
    // Paints the tiles again where the removed trails crossed others.
    for (const [unitId, trail] of this.trails) {
      this.paint(
        unitId,
        trail.filter((tile) => cleared.has(tile)),
      );
    }
  }

  private extend(unit: UnitView, passed: readonly TileRef[]): void {
    const trail = this.trails.get(unit.id()) ?? [];
    this.trails.set(unit.id(), trail);
    const painted = trail.length;
    for (const tile of passed) {
      const end = trail.at(-1);
      if (tile === end) continue;
      if (end !== undefined) this.addTilesBetween(trail, end, tile);
      trail.push(tile);
    }
    this.ends.set(unit.id(), trail.slice(painted));
  }

  /** Bombs move many tiles per tick, but their trails must have no gaps. */
  private addTilesBetween(trail: TileRef[], start: TileRef, end: TileRef): void {
    const { game } = this;
    const line = new BresenhamLine(
      { x: game.x(start), y: game.y(start) },
      { x: game.x(end), y: game.y(end) },
    );
    line.increment();
    for (let cell = line.increment(); cell !== true; cell = line.increment()) {
      trail.push(game.ref(cell.x, cell.y));
    }
  }

  private clear(unitId: number, cleared: Set<TileRef>): void {
    for (const tile of this.trails.get(unitId) ?? []) {
      this.canvas.context.clearRect(this.game.x(tile), this.game.y(tile), 1, 1);
      cleared.add(tile);
    }
    this.trails.delete(unitId);
  }

  private paint(unitId: number, tiles: readonly TileRef[]): void {
    const unit = this.game.unit(unitId);
    if (!unit || tiles.length === 0) return;
    const { context } = this.canvas;
    const color =
      this.colors.relationColor(unit) ?? unit.owner().territoryColor().alpha(TRAIL_OPACITY);
    context.fillStyle = color.toRgbString();
    for (const tile of tiles) {
      const x = this.game.x(tile);
      const y = this.game.y(tile);
      // Otherwise the transparent colours of several trails would mix.
      context.clearRect(x, y, 1, 1);
      context.fillRect(x, y, 1, 1);
    }
  }
}
