import type { StructureType, UnitType } from "../../../../protocol/vocabulary";
import type { ColorPair } from "../../../session/colors/Theme";
import {
  prefersReducedStaticDetail,
  quantizedColorKey,
} from "../../../session/quality/renderQuality";
import type { Sprite } from "../../sprites/colorizeSprite";
import { loadPictures } from "../loadPictures";
import { type Picture, PictureSheet } from "./PictureSheet";
import { designOf, type MarkerDesign, markerDesigns, traceShape } from "./structureShapes";

/** An icon is a shape with a symbol in it. A dot is the same shape, smaller and empty. */
export type MarkerKind = "icon" | "dot";

export interface MarkerState {
  isUnderConstruction: boolean;
  isMarkedForDeletion: boolean;
}

const finished: MarkerState = { isUnderConstruction: false, isMarkedForDeletion: false };
/** The size of a dot relative to that of an icon. */
const DOT_SCALE = 1 / 2.5;
/** In pixels of the screen. */
const OUTLINE_WIDTH = 2;
const constructionColors = { fill: "rgb(198, 198, 198)", outline: "rgb(127, 127, 127)" };
const crosshairColors = { fill: "black", outline: "black" };
const DELETION_COLOR = "rgba(255, 64, 64, 0.95)";

/** Creates the markers of structures on the map. Structures that look the same share a picture. */
export class StructureIconFactory {
  private readonly images = new Map<UnitType, Sprite>();
  private readonly textures = new Map<string, Picture>();
  private sheet = new PictureSheet();

  /** Loads the symbols. `onLoad` is called after each, because all pictures are then outdated. */
  load(onLoad: () => void): void {
    const pathOf = (type: StructureType) => markerDesigns[type].icon.path;
    loadPictures(pathOf, (type, image) => {
      this.images.set(type, image);
      this.clear();
      onLoad();
    });
  }

  /** Removes all pictures. Each is created again when it is next needed. */
  clear(): void {
    this.textures.clear();
    this.sheet = new PictureSheet();
  }

  createTexture(
    type: UnitType,
    owner: ColorPair,
    kind: MarkerKind,
    { isUnderConstruction, isMarkedForDeletion }: MarkerState = finished,
  ): Picture {
    const colors = isUnderConstruction
      ? "construction"
      : `${quantizedColorKey(owner.light)}-${quantizedColorKey(owner.dark)}`;
    return this.cached(`${colors}-${type}-${kind}-${isMarkedForDeletion}`, () => {
      const design = designOf(type);
      const side = sideOf(design, kind);
      const { fill, outline } = isUnderConstruction
        ? constructionColors
        : design.shape === "cross"
          ? crosshairColors
          : { fill: owner.light.toRgbString(), outline: owner.dark.toRgbString() };
      return this.sheet.add(Math.ceil(side), Math.ceil(side), (context) => {
        traceShape(context, design.shape, side);
        context.fillStyle = fill;
        context.fill();
        context.strokeStyle = outline;
        context.stroke();
        const image = this.images.get(type);
        if (kind === "icon" && design.icon && image) {
          context.drawImage(this.tint(image, outline), design.icon.x, design.icon.y);
        }
        if (isMarkedForDeletion) crossOut(context, side);
      });
    });
  }

  /** An outline for a marker that is drawn at `scale`. Null while render quality is reduced. */
  createOutline(type: UnitType, kind: MarkerKind, color: string, scale: number): Picture | null {
    if (prefersReducedStaticDetail()) return null;
    const thickness = Math.max(1, Math.round(OUTLINE_WIDTH / scale));
    return this.cached(`outline-${type}-${kind}-${color}-${thickness}`, () => {
      const design = designOf(type);
      const side = sideOf(design, kind);
      const width = Math.ceil(side) + 2 * thickness;
      return this.sheet.add(width, width, (context) => {
        context.translate(thickness, thickness);
        traceShape(context, design.shape, side);
        context.lineJoin = "round";
        context.strokeStyle = color;
        context.lineWidth = 1 + 2 * thickness;
        context.stroke();
        // Erases the inside of the shape, where the marker is.
        context.globalCompositeOperation = "destination-out";
        context.lineWidth = 1;
        context.stroke();
        context.fill();
      });
    });
  }

  private cached(key: string, create: () => Picture): Picture {
    const known = this.textures.get(key);
    if (known) return known;
    const picture = create();
    this.textures.set(key, picture);
    return picture;
  }

  private tint(image: Sprite, color: string): HTMLCanvasElement {
    const tinted = document.createElement("canvas");
    tinted.width = image.width;
    tinted.height = image.height;
    const context = tinted.getContext("2d");
    if (!context) throw new Error("2d context not supported");
    context.drawImage(image, 0, 0);
    context.globalCompositeOperation = "source-in";
    context.fillStyle = color;
    context.fillRect(0, 0, tinted.width, tinted.height);
    return tinted;
  }
}

function sideOf({ size }: MarkerDesign, kind: MarkerKind): number {
  return kind === "dot" ? size * DOT_SCALE : size;
}

function crossOut(context: CanvasRenderingContext2D, side: number): void {
  const margin = Math.max(2, 0.12 * side);
  const end = side - margin;
  context.strokeStyle = DELETION_COLOR;
  context.lineWidth = Math.max(2, Math.round(0.12 * side));
  context.lineCap = "round";
  context.beginPath();
  context.moveTo(margin, margin);
  context.lineTo(end, end);
  context.moveTo(end, margin);
  context.lineTo(margin, end);
  context.stroke();
}
