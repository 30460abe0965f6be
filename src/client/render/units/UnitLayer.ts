import { structureTypes, UnitType, UnitTypeSet } from "../../../protocol/vocabulary";
import { clamp } from "../../../simulation/basics/numbers";
import { AlternateViewEvent } from "../../session/events/inputEvents";
import type { MatchContext } from "../../session/MatchContext";
import type { UnitView } from "../../session/view/UnitView";
import { MapCanvas } from "../ground/MapCanvas";
import type { Layer } from "../Layer";
import type { UnitSprites } from "../sprites/UnitSprites";
import { Color } from "../theme/Color";
import type { Theme } from "../theme/Theme";
import { UnitColors } from "./UnitColors";
import { UnitTrails } from "./UnitTrails";
import { WarshipSelection } from "./WarshipSelection";

const dotTypes = new UnitTypeSet([UnitType.Shell, UnitType.MIRVWarhead]);
const ATTACKING_WARSHIP = new Color(200, 0, 0);
/** Of a bomb that nobody can shoot down at the moment. */
const UNREACHABLE_OPACITY = 0.5;
/** They are everywhere. The farther away the player is, the more they stay in the background. */
const trafficTypes = new UnitTypeSet([UnitType.TradeShip, UnitType.Train]);
const TRAFFIC_FULL_ZOOM = 2;
const TRAFFIC_STEPS = 5;
const MIN_TRAFFIC_STEP = 2;

/** Everything that moves over the map. */
export class UnitLayer implements Layer {
  private readonly theme: Theme;
  private readonly colors: UnitColors;
  private readonly trails: UnitTrails;
  private readonly selection: WarshipSelection;
  private canvas!: MapCanvas;
  private trafficOpacity = 1;

  constructor(
    private readonly match: MatchContext,
    private readonly sprites: UnitSprites,
  ) {
    const { game } = match;
    this.theme = game.config().theme();
    this.colors = new UnitColors(game, this.theme);
    this.trails = new UnitTrails(game, this.colors);
    this.selection = new WarshipSelection(match);
  }

  shouldTransform(): boolean {
    return true;
  }

  init(): void {
    this.match.eventBus.on(AlternateViewEvent, this.onAlternateView);
    this.selection.init();
    this.redraw();
    void this.sprites.loadAllSprites();
  }

  destroy(): void {
    this.match.eventBus.off(AlternateViewEvent, this.onAlternateView);
    this.selection.destroy();
  }

  private readonly onAlternateView = ({ alternateView }: AlternateViewEvent): void => {
    this.colors.alternateView = alternateView;
    this.trails.repaint();
    this.drawUnits();
  };

  redraw(): void {
    const { game } = this.match;
    this.canvas = new MapCanvas(game.width(), game.height());
    this.trails.redraw();
    this.drawUnits();
  }

  tick(): void {
    this.selection.tick();
    const records = this.match.game.pendingUnitRenderRecords();
    if (records.length === 0) return;
    this.trails.follow(records);
    this.drawUnits();
  }

  renderLayer(context: CanvasRenderingContext2D): void {
    const { scale } = this.match.transformHandler;
    const trafficOpacity = trafficOpacityAt(scale);
    if (trafficOpacity !== this.trafficOpacity) {
      this.trafficOpacity = trafficOpacity;
      this.drawUnits();
    }
    // From afar a ship has fewer pixels than its sprite: leaving some out would let it flicker.
    context.imageSmoothingEnabled = scale < 1;
    this.trails.drawTo(context);
    this.canvas.drawTo(context);
  }

  /**
   * Nearly every unit moves in every tick. To erase only those that did would save
   * nothing, and would tear holes into the others where they overlap.
   */
  private drawUnits(): void {
    const { game } = this.match;
    this.canvas.context.clearRect(0, 0, game.width(), game.height());
    for (const unit of game.units()) {
      if (structureTypes.has(unit.type())) continue;
      if (dotTypes.has(unit.type())) this.drawDot(unit);
      else this.drawSprite(unit);
    }
  }

  private drawDot(unit: UnitView): void {
    const { game } = this.match;
    const { context } = this.canvas;
    const color = this.colors.relationColor(unit) ?? unit.owner().borderColor();
    context.fillStyle = color.toRgbString();
    context.fillRect(game.x(unit.tile()), game.y(unit.tile()), 1, 1);
  }

  private drawSprite(unit: UnitView): void {
    if (!this.sprites.isSpriteLoaded(unit)) return;
    const { game } = this.match;
    const { context } = this.canvas;
    const relation = this.colors.relationColor(unit);
    const isAttacking = unit.type() === UnitType.Warship && unit.targetUnitId() !== undefined;
    const territory = relation ?? (isAttacking ? ATTACKING_WARSHIP : undefined);
    const sprite = this.sprites.getColoredSprite(unit, this.theme, territory, relation);
    if (trafficTypes.has(unit.type())) context.globalAlpha = this.trafficOpacity;
    else if (!unit.targetable()) context.globalAlpha = UNREACHABLE_OPACITY;
    context.drawImage(
      sprite,
      Math.round(game.x(unit.tile()) - sprite.width / 2),
      Math.round(game.y(unit.tile()) - sprite.height / 2),
    );
    context.globalAlpha = 1;
  }
}

/** In a few steps, since each of them draws all units anew. */
function trafficOpacityAt(scale: number): number {
  const step = Math.round((scale / TRAFFIC_FULL_ZOOM) * TRAFFIC_STEPS);
  return clamp(step, MIN_TRAFFIC_STEP, TRAFFIC_STEPS) / TRAFFIC_STEPS;
}
