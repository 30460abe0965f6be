/*
 * Draws a half-transparent icon of what is being placed, with an optional price below it and a
 * circle for its reach. The ghost is only read here: its answer from the simulation decides the
 * red outline, the price, the level used for the range and the colour of the circle. Icon and
 * price share the icon scale, while the circle is drawn after that scale is undone, so that its
 * radius follows the zoom of the map alone.
 */
import { UnitType } from "../../../../protocol/vocabulary";
import { formatNumber } from "../../../../simulation/basics/formatNumber";
import type { MatchContext } from "../../../session/MatchContext";
import type { BitmapFont } from "../icons/BitmapFont";
import { drawPicture } from "../icons/PictureSheet";
import type { StructureIconFactory } from "../icons/StructureIconFactory";
import { designOf, iconScale } from "../icons/structureShapes";
import type { Ghost } from "./BuildGhost";

const OPACITY = 0.5;
const PRICE_SIZE = 12;
const priceBox = { height: 18, paddingX: 8, minWidth: 32, distance: 4, radius: 4 };

/** Draws what the player is about to place, centred on a point of the screen. */
export class GhostPicture {
  constructor(
    private readonly match: MatchContext,
    private readonly icons: StructureIconFactory,
    private readonly font: BitmapFont,
  ) {}

  draw(context: CanvasRenderingContext2D, ghost: Ghost, x: number, y: number): void {
    const { transformHandler, userSettings } = this.match;
    context.save();
    context.translate(x, y);
    // The second save lets the first restore drop the icon scale but keep the translation, which
    // the range circle still needs.
    context.save();
    const scale = iconScale(transformHandler.scale);
    context.scale(scale, scale);
    this.drawMarker(context, ghost, scale);
    if (userSettings.cursorCostLabel()) this.drawPrice(context, ghost);
    context.restore();
    this.drawRange(context, ghost);
    context.restore();
  }

  private drawMarker(
    context: CanvasRenderingContext2D,
    { type, owner, isRefused }: Ghost,
    scale: number,
  ): void {
    context.globalAlpha = OPACITY;
    drawPicture(context, this.icons.createTexture(type, owner.structureColors(), "icon"), 0, 0);
    context.globalAlpha = 1;
    // Drawn at full opacity over the faded icon. A ghost that still waits for its first answer is
    // not refused, so it gets no red outline.
    const outline = isRefused && this.icons.createOutline(type, "icon", "red", scale);
    if (outline) drawPicture(context, outline, 0, 0);
  }

  private drawPrice(context: CanvasRenderingContext2D, { type, cost }: Ghost): void {
    const price = formatNumber(cost);
    const { height, paddingX, minWidth, distance, radius } = priceBox;
    // A text 10 wide would need 10 + 16 = 26, so the box stays at 32. A text 30 wide gets 46.
    const width = Math.max(minWidth, this.font.width(price, PRICE_SIZE) + 2 * paddingX);
    const top = designOf(type).size / 2 + distance;
    context.fillStyle = "rgba(0, 0, 0, 0.65)";
    context.beginPath();
    context.roundRect(-width / 2, top, width, height, radius);
    context.fill();
    this.font.draw(context, price, 0, top + height / 2, PRICE_SIZE);
  }

  /** Draws a circle with the range of the structure, or with the blast radius of the bomb. */
  private drawRange(context: CanvasRenderingContext2D, ghost: Ghost): void {
    const radius = this.rangeOf(ghost);
    if (radius === null) return;
    const { breaksAlliance } = ghost;
    const { scale } = this.match.transformHandler;
    context.fillStyle = breaksAlliance ? "rgba(255, 107, 53, 0.35)" : "rgba(255, 255, 255, 0.2)";
    context.strokeStyle = breaksAlliance ? "rgba(255, 68, 68, 0.8)" : "rgba(255, 255, 255, 0.5)";
    // The context is no longer scaled here, so width and radius are both multiplied by the zoom:
    // 30 tiles at scale 2 give a radius of 60.
    context.lineWidth = (breaksAlliance ? 2 : 1) * scale;
    context.beginPath();
    context.arc(0, 0, radius * scale, 0, 2 * Math.PI);
    context.fill();
    context.stroke();
  }

  /** In tiles. */
  private rangeOf({ type, level }: Ghost): number | null {
    // For an upgrade, the level is already the one after it, so the circle of a SAM launcher shows
    // the future range.
    const rules = this.match.game.config();
    switch (type) {
      case UnitType.SAMLauncher:
        return rules.samRange(level);
      case UnitType.Factory:
        return rules.trainStationMaxRange();
      case UnitType.DefensePost:
        return rules.defensePostRange();
      case UnitType.AtomBomb:
      case UnitType.HydrogenBomb:
        return rules.nukeMagnitudes(type).outer;
      default:
        return null;
    }
  }
}
