import { structureTypes, type UnitType } from "../../../../protocol/vocabulary";
import { clamp } from "../../../../simulation/basics/numbers";
import type { MatchContext } from "../../../session/MatchContext";
import type { UnitView } from "../../../session/view/UnitView";
import { DOT_ZOOM, LEVEL_GROWTH_ZOOM, LEVEL_RAISE, SPRITE_ZOOM } from "../../zoomLimits";
import type { BitmapFont } from "./BitmapFont";
import { drawPicture, type Picture } from "./PictureSheet";
import type { StructureIconFactory } from "./StructureIconFactory";
import { designOf, iconScale } from "./structureShapes";

/** A structure with the pictures for its state at its last update. */
interface StructureRender {
  readonly unit: UnitView;
  readonly icon: Picture;
  readonly dot: Picture;
}

/** Whether structures are marked by dots, by icons, or only by levels above their buildings. */
type Stage = "dot" | "icon" | "level";

/** Pixels of the picture beyond each edge of the screen. The picture can be moved by as much. */
const MARGIN = 128;
const LEVEL_SIZE = 14;
const DIMMED = 0.3;
/** At a smaller scale, icons can't be recognized, and dots take their place. */
const MIN_ICON_SCALE = 0.6;
/** Far from the map, markers get smaller and fainter, as they would otherwise hide it. */
const MIN_DOT_SCALE = 0.4;
const FAR_OPACITY = 0.3;

/**
 * Draws the markers of all structures. They are painted to a separate canvas, which moves with
 * the camera, and is repainted only when the markers change or the camera leaves its margin.
 */
export class StructureMarkers {
  private readonly rendersByUnitId = new Map<number, StructureRender>();
  private picture = document.createElement("canvas");
  /** The scale and size for which the picture was painted. Empty when it must be repainted. */
  private view = "";
  private isEmpty = true;
  private originX = 0;
  private originY = 0;
  private highlightedTypes: readonly UnitType[] | null = null;
  private potentialUpgrade: UnitView | null = null;

  constructor(
    private readonly match: MatchContext,
    private readonly icons: StructureIconFactory,
    private readonly font: BitmapFont,
  ) {}

  /** Dims structures of all other types. Null ends the highlight. */
  highlight(types: readonly UnitType[] | null): void {
    this.highlightedTypes = types;
    this.view = "";
  }

  /** Outlines the structure that the player would upgrade. */
  markUpgrade(unit: UnitView | null): void {
    if (unit === this.potentialUpgrade) return;
    this.potentialUpgrade = unit;
    this.view = "";
  }

  tick(): void {
    const { game } = this.match;
    for (const { unitId, unitType } of game.pendingUnitRenderRecords()) {
      if (!structureTypes.has(unitType)) continue;
      const unit = game.unit(unitId);
      if (unit?.isActive()) this.rendersByUnitId.set(unitId, this.renderOf(unit));
      else this.rendersByUnitId.delete(unitId);
      this.view = "";
    }
  }

  /** Called when icons have changed, or after the canvas context was lost. */
  redraw(): void {
    for (const [id, { unit }] of this.rendersByUnitId) {
      this.rendersByUnitId.set(id, this.renderOf(unit));
    }
    this.picture = document.createElement("canvas");
    this.view = "";
  }

  private renderOf(unit: UnitView): StructureRender {
    const colors = unit.owner().structureColors();
    const state = {
      isUnderConstruction: unit.isUnderConstruction(),
      isMarkedForDeletion: unit.markedForDeletion() !== false,
    };
    return {
      unit,
      icon: this.icons.createTexture(unit.type(), colors, "icon", state),
      dot: this.icons.createTexture(unit.type(), colors, "dot", state),
    };
  }

  drawTo(context: CanvasRenderingContext2D): void {
    if (this.rendersByUnitId.size === 0 && this.isEmpty) return;
    const { transformHandler, userSettings } = this.match;
    const { picture } = this;
    const width = context.canvas.width + 2 * MARGIN;
    const height = context.canvas.height + 2 * MARGIN;
    const hasBuildings = transformHandler.scale >= SPRITE_ZOOM && userSettings.structureSprites();
    const view = [transformHandler.scale, hasBuildings, width, height].join();
    const origin = transformHandler.worldToScreenCoordinates({ x: 0, y: 0 });
    const isFar = (from: number, to: number) => Math.abs(Math.round(to - from)) > MARGIN;
    if (view !== this.view || isFar(this.originX, origin.x) || isFar(this.originY, origin.y)) {
      this.view = view;
      this.originX = origin.x;
      this.originY = origin.y;
      if (picture.width !== width) picture.width = width;
      if (picture.height !== height) picture.height = height;
      this.paint(hasBuildings);
    }
    context.drawImage(
      picture,
      Math.round(origin.x - this.originX) - MARGIN,
      Math.round(origin.y - this.originY) - MARGIN,
    );
  }

  private paint(hasBuildings: boolean): void {
    const { game, transformHandler } = this.match;
    const { scale } = transformHandler;
    const { width, height } = this.picture;
    const context = this.picture.getContext("2d");
    if (!context) return;
    context.clearRect(0, 0, width, height);
    this.isEmpty = this.rendersByUnitId.size === 0;
    const stage = stageAt(scale, hasBuildings);
    const left = this.originX + MARGIN;
    const top = this.originY + MARGIN - (hasBuildings ? LEVEL_RAISE * scale : 0);
    for (const render of this.rendersByUnitId.values()) {
      const tile = render.unit.tile();
      const size = designOf(render.unit.type()).size;
      const x = Math.round(game.x(tile) * scale + left);
      const y = Math.round(game.y(tile) * scale + top);
      if (x < -size || x > width + size || y < -size || y > height + size) continue;
      this.paintMarker(context, render, stage, x, y);
    }
  }

  private paintMarker(
    context: CanvasRenderingContext2D,
    { unit, icon, dot }: StructureRender,
    stage: Stage,
    x: number,
    y: number,
  ): void {
    const { scale } = this.match.transformHandler;
    if (stage === "level") {
      this.paintLevel(context, unit, x, y, Math.max(1, scale / LEVEL_GROWTH_ZOOM));
      return;
    }
    const isIcon = stage === "icon" && iconScale(scale) >= MIN_ICON_SCALE;
    const markerScale = isIcon ? iconScale(scale) : clamp(scale / DOT_ZOOM, MIN_DOT_SCALE, 1);
    const isHighlighted = this.highlightedTypes?.includes(unit.type());
    const opacity = isHighlighted ? 1 : Math.min(1, FAR_OPACITY + (1 - FAR_OPACITY) * scale);
    context.globalAlpha = isHighlighted === false ? DIMMED * opacity : opacity;
    drawPicture(context, isIcon ? icon : dot, x, y, markerScale);
    const color = unit === this.potentialUpgrade ? "lime" : isHighlighted ? "white" : null;
    const kind = isIcon ? "icon" : "dot";
    const outline = color && this.icons.createOutline(unit.type(), kind, color, markerScale);
    if (outline) drawPicture(context, outline, x, y, markerScale);
    if (isIcon) this.paintLevel(context, unit, x, y, markerScale);
    context.globalAlpha = 1;
  }

  /** Paints the number just above the marker. Level 1 has none. */
  private paintLevel(
    context: CanvasRenderingContext2D,
    unit: UnitView,
    x: number,
    y: number,
    scale: number,
  ): void {
    if (unit.level() <= 1) return;
    const above = Math.round(-designOf(unit.type()).size / 2 - 2);
    this.font.draw(context, String(unit.level()), x, y + above * scale, LEVEL_SIZE * scale);
  }
}

function stageAt(scale: number, hasBuildings: boolean): Stage {
  if (scale <= DOT_ZOOM) return "dot";
  return scale > SPRITE_ZOOM && hasBuildings ? "level" : "icon";
}
