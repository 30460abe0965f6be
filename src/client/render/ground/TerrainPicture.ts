import type { TileRef } from "../../../protocol/match/terrain";
import { runSoon } from "../../../simulation/basics/runSoon";
import type { ReadonlyGameMap } from "../../../simulation/board/ReadonlyGameMap";
import type { Theme } from "../../session/colors/Theme";
import { inBands } from "./inBands";
import { MapCanvas, MapImage, packPixel } from "./MapCanvas";
import { TerrainShading } from "./TerrainShading";
import { takeSteps } from "./takeSteps";

const SLICE_MS = 16;

/** Land and sea in the colours of one theme. */
export class TerrainPicture {
  /** The pixel for each terrain byte. 0 until it is first needed. */
  private readonly colors = new Uint32Array(256);
  private readonly shading = new TerrainShading();
  private readonly image: MapImage;
  private readonly canvas: MapCanvas;

  constructor(
    private readonly map: ReadonlyGameMap,
    readonly theme: Theme,
  ) {
    const width = map.width();
    const height = map.height();
    this.image = new MapImage(width, height);
    this.canvas = new MapCanvas(width, height, { alpha: false }, this.shading.drawTo);
  }

  /** Paints the whole map in several steps. The picture can be used after the last one. */
  *paint(): Generator<void> {
    const { map, canvas } = this;
    yield* inBands(map, (tile) => this.paintTile(tile));
    yield* this.shading.paint(map, this.theme.seaDepth());
    canvas.markAllStale();
    yield* canvas.copyInSteps(this.image);
  }

  /** Paints tiles again that have turned from land into water, or back. */
  update(tiles: Iterable<TileRef>): void {
    const { map, canvas } = this;
    for (const tile of tiles) {
      this.paintTile(tile);
      if (map.isWater(tile)) this.shading.flatten(map.x(tile), map.y(tile));
      canvas.markStale(tile);
    }
    canvas.copy(this.image);
  }

  private paintTile(tile: TileRef): void {
    const kind = this.map.terrainByte(tile);
    this.colors[kind] ||= packPixel(this.theme.terrainColor(this.map, tile), 255);
    this.image.pixels[tile] = this.colors[kind];
  }

  /** Expects a context in map coordinates, in which the middle of the map is (0, 0). */
  drawTo(context: CanvasRenderingContext2D): void {
    this.canvas.drawTo(context);
  }
}

/**
 * Paints a whole map, with breaks in which the page can react to the player. `signal` is aborted if
 * the player leaves meanwhile.
 */
export async function paintTerrain(
  map: ReadonlyGameMap,
  theme: Theme,
  signal?: AbortSignal,
): Promise<TerrainPicture> {
  const picture = new TerrainPicture(map, theme);
  let steps: Iterator<void> | null = picture.paint();
  while (steps) {
    steps = takeSteps(steps, performance.now() + SLICE_MS);
    await new Promise<void>(runSoon);
    signal?.throwIfAborted();
  }
  return picture;
}
