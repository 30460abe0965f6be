import { type StructureType, structureTypes, UnitType } from "../../../../protocol/vocabulary";
import { ICON_FULL_SIZE_ZOOM, ICON_GROWTH_ZOOM, SPRITE_ZOOM } from "../../zoomLimits";

type Shape = "circle" | "pentagon" | "octagon" | "square" | "triangle" | "cross";

/** The look of a marker for a structure, or for what the player is about to place. */
export interface MarkerDesign {
  readonly shape: Shape;
  /** In pixels, at full size. */
  readonly size: number;
  readonly icon?: { readonly path: string; readonly x: number; readonly y: number };
}

export const markerDesigns: Readonly<Record<StructureType, Required<MarkerDesign>>> = {
  [UnitType.City]: { shape: "circle", size: 28, icon: icon("CityIcon", 6, 6) },
  [UnitType.Factory]: { shape: "circle", size: 28, icon: icon("FactoryUnit", 6, 6) },
  [UnitType.Port]: { shape: "pentagon", size: 30, icon: icon("AnchorIcon", 7, 7) },
  [UnitType.DefensePost]: { shape: "octagon", size: 28, icon: icon("ShieldIcon", 6, 6) },
  [UnitType.SAMLauncher]: { shape: "square", size: 28, icon: icon("SamLauncherUnit", 5, 5) },
  [UnitType.MissileSilo]: { shape: "triangle", size: 28, icon: icon("MissileSiloUnit", 6, 11) },
};

const crosshair: MarkerDesign = { shape: "cross", size: 20 };

/** Weapons share a crosshair, which is shown only while the player aims. */
export function designOf(type: UnitType): MarkerDesign {
  return structureTypes.has(type) ? markerDesigns[type] : crosshair;
}

function icon(name: string, x: number, y: number) {
  return { path: `/images/${name}.png`, x, y };
}

/** Icons shrink with the map, and grow when the camera is close to it. */
export function iconScale(scale: number): number {
  return scale >= SPRITE_ZOOM
    ? Math.max(1, scale / ICON_GROWTH_ZOOM)
    : Math.min(1, scale / ICON_FULL_SIZE_ZOOM);
}

/** Begins a path with a shape that fits into a square with the given side. */
export function traceShape(context: CanvasRenderingContext2D, shape: Shape, side: number): void {
  const center = side / 2;
  context.beginPath();
  switch (shape) {
    case "circle":
      context.arc(center, center, center - 1, 0, 2 * Math.PI);
      break;
    case "square":
      context.rect(1, 1, side - 3, side - 3);
      break;
    case "triangle":
      context.moveTo(center, 1);
      context.lineTo(side - 1, side - 1);
      context.lineTo(0, side - 1);
      context.closePath();
      break;
    case "pentagon":
      tracePolygon(context, center, 5, -90);
      break;
    case "octagon":
      tracePolygon(context, center, 8, -22.5);
      break;
    case "cross":
      for (const [x, y] of [
        [1, 0],
        [-1, 0],
        [0, 1],
        [0, -1],
      ]) {
        context.moveTo(center + x * 0.18 * side, center + y * 0.18 * side);
        context.lineTo(center + x * center, center + y * center);
      }
  }
}

function tracePolygon(
  context: CanvasRenderingContext2D,
  center: number,
  corners: number,
  firstAngle: number,
): void {
  for (let corner = 0; corner < corners; corner++) {
    const angle = ((firstAngle + (corner * 360) / corners) * Math.PI) / 180;
    context.lineTo(
      center + (center - 1) * Math.cos(angle),
      center + (center - 1) * Math.sin(angle),
    );
  }
  context.closePath();
}
