import { structureTypes, UnitType, UnitTypeSet } from "../../../protocol/vocabulary";
import { clamp } from "../../../simulation/basics/numbers";
import { Color } from "../../session/colors/Color";
import type { Theme } from "../../session/colors/Theme";
import { AlternateViewEvent } from "../../session/events/inputEvents";
import type { MatchContext } from "../../session/MatchContext";
import type { PlayerView } from "../../session/view/PlayerView";
import type { UnitView } from "../../session/view/UnitView";
import { MapCanvas } from "../ground/MapCanvas";
import type { Layer } from "../Layer";
import type { UnitSprites } from "../sprites/UnitSprites";
import { UnitColors } from "./UnitColors";
import { UnitMotion } from "./UnitMotion";
import { UnitTrails } from "./UnitTrails";
import { WarshipSelection } from "./WarshipSelection";

const dotTypes = new UnitTypeSet([UnitType.Shell, UnitType.MIRVWarhead]);
const ATTACKING_WARSHIP = new Color(200, 0, 0);
/** The opacity of a bomb while it can't be shot down. */
const UNTARGETABLE_OPACITY = 0.5;
/** These units are numerous, so they get fainter as the camera moves away. */
const trafficTypes = new UnitTypeSet([UnitType.TradeShip, UnitType.Train]);
const TRAFFIC_FULL_ZOOM = 2;
const TRAFFIC_STEPS = 5;
const MIN_TRAFFIC_STEP = 2;
/** From this camera scale on, all units move smoothly between tiles. */
const GLIDE_ZOOM = 1.5;
/** These units move many tiles per tick, so they move smoothly at any camera scale. */
const fastTypes = new UnitTypeSet([
  UnitType.AtomBomb,
  UnitType.HydrogenBomb,
  UnitType.MIRV,
  UnitType.MIRVWarhead,
  UnitType.SAMMissile,
  UnitType.Shell,
]);
/** In tiles. Parts of units that are this far outside the screen may still be visible. */
const SPRITE_REACH = 10;

/** A unit with its sprite, or with the colour of its dot. */
interface Figure {
  readonly unit: UnitView;
  readonly look: HTMLCanvasElement | string;
  readonly opacity: number;
}

/** Draws all moving units and their trails. */
export class UnitLayer implements Layer {
  private readonly theme: Theme;
  private readonly colors: UnitColors;
  private readonly trails: UnitTrails;
  private readonly selection: WarshipSelection;
  private readonly motion: UnitMotion;
  /** Units that jump from tile to tile, because their steps are too small to see. */
  private canvas!: MapCanvas;
  private gliding: Figure[] = [];
  /** The sprites of trade ships by owner, which hundreds of ships share until the next redraw. */
  private readonly tradeShips = new Map<PlayerView, HTMLCanvasElement>();
  private isNear = false;
  private trafficOpacity = 1;

  constructor(
    private readonly match: MatchContext,
    private readonly sprites: UnitSprites,
  ) {
    const { game } = match;
    this.theme = game.config().theme();
    this.colors = new UnitColors(game, this.theme);
    this.motion = new UnitMotion(game);
    this.trails = new UnitTrails(game, this.colors, this.motion);
    this.selection = new WarshipSelection(match);
  }

  shouldTransform(): boolean {
    return true;
  }

  init(): void {
    const { eventBus, signal } = this.match;
    eventBus.on(AlternateViewEvent, this.onAlternateView, signal);
    this.selection.init();
    this.redraw();
    void this.sprites.loadAllSprites();
  }

  private readonly onAlternateView = ({ alternateView }: AlternateViewEvent): void => {
    this.colors.alternateView = alternateView;
    this.trails.repaint();
    this.drawUnits();
  };

  redraw(): void {
    const { game } = this.match;
    this.sprites.recolor();
    this.canvas = new MapCanvas(game.width(), game.height());
    this.trails.redraw();
    this.drawUnits();
  }

  tick(): void {
    this.selection.tick();
    const records = this.match.game.pendingUnitRenderRecords();
    if (records.length === 0) return;
    this.motion.follow(records);
    this.trails.follow(records);
    this.drawUnits();
  }

  renderLayer(context: CanvasRenderingContext2D): void {
    const { scale } = this.match.transformHandler;
    const trafficOpacity = trafficOpacityAt(scale);
    const isNear = scale >= GLIDE_ZOOM;
    if (trafficOpacity !== this.trafficOpacity || isNear !== this.isNear) {
      this.trafficOpacity = trafficOpacity;
      this.isNear = isNear;
      this.drawUnits();
    }
    // Below a scale of 1, sprites lose pixels. Without smoothing, moving ships would flicker.
    context.imageSmoothingEnabled = scale < 1;
    this.trails.drawTo(context);
    if (!isNear) this.canvas.drawTo(context);
    this.drawGliding(context);
  }

  /**
   * Draws all units again, because nearly all of them move in every tick. Erasing single units
   * would also erase parts of the units that they overlap.
   */
  private drawUnits(): void {
    const { game } = this.match;
    const { context } = this.canvas;
    context.clearRect(0, 0, game.width(), game.height());
    this.gliding = [];
    this.tradeShips.clear();
    for (const unit of game.units()) {
      const figure = structureTypes.has(unit.type()) ? null : this.figureOf(unit);
      if (!figure) continue;
      if (this.isNear || fastTypes.has(unit.type())) this.gliding.push(figure);
      else drawFigure(context, figure, game.x(unit.tile()), game.y(unit.tile()));
    }
  }

  private drawGliding(context: CanvasRenderingContext2D): void {
    const { game, transformHandler } = this.match;
    const [topLeft, bottomRight] = transformHandler.screenBoundingRect();
    const now = performance.now();
    context.save();
    context.translate(-game.width() / 2, -game.height() / 2);
    for (const figure of this.gliding) {
      const { x, y } = this.motion.place(figure.unit, transformHandler.scale, now);
      if (x < topLeft.x - SPRITE_REACH || x > bottomRight.x + SPRITE_REACH) continue;
      if (y < topLeft.y - SPRITE_REACH || y > bottomRight.y + SPRITE_REACH) continue;
      drawFigure(context, figure, x, y);
    }
    context.restore();
  }

  /** Null until the sprite of the unit is loaded. */
  private figureOf(unit: UnitView): Figure | null {
    const relation = this.colors.relationColor(unit);
    if (dotTypes.has(unit.type())) {
      const color = relation ?? unit.owner().borderColor();
      return { unit, look: color.toRgbString(), opacity: 1 };
    }
    if (!this.sprites.isSpriteLoaded(unit)) return null;
    const look = this.spriteOf(unit, relation);
    const opacity = unit.targetable() ? 1 : UNTARGETABLE_OPACITY;
    return { unit, look, opacity: trafficTypes.has(unit.type()) ? this.trafficOpacity : opacity };
  }

  private spriteOf(unit: UnitView, relation: Color | undefined): HTMLCanvasElement {
    const isTradeShip = unit.type() === UnitType.TradeShip && !relation;
    const known = isTradeShip && this.tradeShips.get(unit.owner());
    if (known) return known;
    const isAttacking = unit.type() === UnitType.Warship && unit.targetUnitId() !== undefined;
    const territory = relation ?? (isAttacking ? ATTACKING_WARSHIP : undefined);
    const sprite = this.sprites.getColoredSprite(unit, this.theme, territory, relation);
    if (isTradeShip) this.tradeShips.set(unit.owner(), sprite);
    return sprite;
  }
}

function drawFigure(
  context: CanvasRenderingContext2D,
  { look, opacity }: Figure,
  x: number,
  y: number,
): void {
  if (typeof look === "string") {
    context.fillStyle = look;
    context.fillRect(x, y, 1, 1);
    return;
  }
  context.globalAlpha = opacity;
  context.drawImage(look, x + Math.round(-look.width / 2), y + Math.round(-look.height / 2));
  context.globalAlpha = 1;
}

/** Changes only in a few steps, because after each of them all units are drawn again. */
function trafficOpacityAt(scale: number): number {
  const step = Math.round((scale / TRAFFIC_FULL_ZOOM) * TRAFFIC_STEPS);
  return clamp(step, MIN_TRAFFIC_STEP, TRAFFIC_STEPS) / TRAFFIC_STEPS;
}
