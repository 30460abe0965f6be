/*
 * Draws structures as small pictures: a diamond plot with a building on it. `paint` makes a
 * picture pixel by pixel, and `pictures` keeps it for units of the same type and similar colours.
 * `init` must run before `renderLayer`, as it creates that cache and starts loading the buildings.
 * The list of structures is fetched once per tick at most, and only if the layer is drawn.
 */
import { type StructureType, structureTypes, UnitType } from "../../../protocol/vocabulary";
import { Color } from "../../session/colors/Color";
import type { MatchContext } from "../../session/MatchContext";
import { coloredSpriteCacheSize, quantizedColorKey } from "../../session/quality/renderQuality";
import type { UnitView } from "../../session/view/UnitView";
import type { Layer } from "../Layer";
import { ColoredSpriteCache } from "../sprites/ColoredSpriteCache";
import type { Sprite } from "../sprites/colorizeSprite";
import { SPRITE_ZOOM } from "../zoomLimits";
import { loadPictures } from "./loadPictures";

const buildingPaths: Readonly<Record<StructureType, string>> = {
  [UnitType.Port]: "/images/buildings/port1.png",
  [UnitType.City]: "/images/buildings/cityAlt1.png",
  [UnitType.Factory]: "/images/buildings/factoryAlt1.png",
  [UnitType.MissileSilo]: "/images/buildings/silo1.png",
  [UnitType.DefensePost]: "/images/buildings/fortAlt3.png",
  [UnitType.SAMLauncher]: "/images/buildings/silo4.png",
};

const CONSTRUCTION_COLOR = new Color(150, 150, 150);
/**
 * About 0.51, so the ground shows through the plot.
 */
const PLOT_OPACITY = 130 / 255;
/** This length and the next two are in tiles. */
const BORDER_RADIUS = 8.25;
const PLOT_RADIUS = 6.75;
const BUILDING_RAISE = 4;

const PIXELS_PER_TILE = 2;
/** The area of a picture, in tiles relative to the tile of the structure. */
const bounds = { left: -9, top: -9, width: 18, height: 13 };

/** Draws structures as buildings while the camera is close, on plots in their owners' colours. */
export class StructureLayer implements Layer {
  private readonly buildings = new Map<UnitType, Sprite>();
  private pictures!: ColoredSpriteCache;
  /** From the top of the map to the bottom, as buildings cover those above. Null after a tick. */
  private structures: readonly UnitView[] | null = null;

  constructor(private readonly match: MatchContext) {}

  shouldTransform(): boolean {
    return true;
  }

  init(): void {
    this.redraw();
    const pathOf = (type: StructureType) => buildingPaths[type];
    loadPictures(pathOf, (type, building) => {
      console.log(`icon loaded: ${type}, size: ${building.width}x${building.height}`);
      this.buildings.set(type, building);
      // Pictures painted before this image arrived show a bare plot, so they are dropped.
      this.redraw();
    });
  }

  redraw(): void {
    console.log("structure layer redrawing");
    this.pictures = new ColoredSpriteCache(coloredSpriteCacheSize);
  }

  tick(): void {
    this.structures = null;
  }

  renderLayer(context: CanvasRenderingContext2D): void {
    const { game, transformHandler, userSettings } = this.match;
    if (transformHandler.scale <= SPRITE_ZOOM || !userSettings.structureSprites()) return;
    this.structures ??= game.units(...structureTypes.types).sort((a, b) => a.tile() - b.tile());
    const [topLeft, bottomRight] = transformHandler.screenBoundingRect();
    context.save();
    context.translate(-game.width() / 2, -game.height() / 2);
    context.beginPath();
    context.rect(0, 0, game.width(), game.height());
    // A picture reaches nine tiles to the left of its tile and above it, so near the edge it would
    // stick out of the map.
    context.clip();
    for (const unit of this.structures) {
      const left = game.x(unit.tile()) + bounds.left;
      const top = game.y(unit.tile()) + bounds.top;
      // Skips pictures that lie wholly outside the screen. Those that touch its edge are drawn.
      if (left > bottomRight.x || left + bounds.width < topLeft.x) continue;
      if (top > bottomRight.y || top + bounds.height < topLeft.y) continue;
      context.drawImage(this.pictureOf(unit), left, top, bounds.width, bounds.height);
    }
    context.restore();
  }

  private pictureOf(unit: UnitView): HTMLCanvasElement {
    const owner = unit.owner();
    // Unfinished structures are grey for all owners, so they can share one picture per type.
    const [border, plot] = unit.isUnderConstruction()
      ? [CONSTRUCTION_COLOR, CONSTRUCTION_COLOR]
      : [owner.borderColor(), owner.territoryColor()];
    // Owners whose colours give the same key share a picture, painted in the colours of whoever
    // came first. The opacity of the plot is the same for all, so the key leaves it out.
    const key = `${unit.type()}-${quantizedColorKey(border)}-${quantizedColorKey(plot)}`;
    return this.pictures.get(key, () => this.paint(unit.type(), border, plot.alpha(PLOT_OPACITY)));
  }

  private paint(type: UnitType, border: Color, plot: Color): HTMLCanvasElement {
    const picture = document.createElement("canvas");
    // 18 by 13 tiles give 36 by 26 pixels.
    picture.width = bounds.width * PIXELS_PER_TILE;
    picture.height = bounds.height * PIXELS_PER_TILE;
    const context = picture.getContext("2d");
    if (!context) throw new Error("2d context not supported");
    for (let row = 0; row < picture.height; row++) {
      for (let column = 0; column < picture.width; column++) {
        // The middle of the pixel, relative to the tile. Column 32 is at 32.5 / 2 - 9 = 7.25 and
        // row 18 at 0.25, so the distance is 7.75: border, as it lies between 6.75 and 8.25.
        const x = (column + 0.5) / PIXELS_PER_TILE + bounds.left;
        const y = (row + 0.5) / PIXELS_PER_TILE + bounds.top;
        // The plot is a diamond, twice as wide as it is high.
        const distance = Math.abs(x) + 2 * Math.abs(y);
        if (distance > BORDER_RADIUS) continue;
        context.fillStyle = (distance > PLOT_RADIUS ? border : plot).toRgbString();
        context.fillRect(column, row, 1, 1);
      }
    }
    const building = this.buildings.get(type);
    if (building) {
      // Centres the building on pixel 18, 10 of the picture, which is four tiles above the middle
      // of the plot. It is not scaled here, so each of its pixels covers half a tile on the map.
      context.drawImage(
        building,
        -bounds.left * PIXELS_PER_TILE - building.width / 2,
        -(bounds.top + BUILDING_RAISE) * PIXELS_PER_TILE - building.height / 2,
      );
    }
    return picture;
  }
}
