import type { TileRef } from "../../../protocol/match/terrain";
import type { GameView } from "../../session/view/GameView";
import type { TransformHandler } from "../camera/TransformHandler";
import type { Layer } from "../Layer";
import type { Theme } from "../theme/Theme";
import { MapCanvas, MapImage, packPixel } from "./MapCanvas";

/** Land and sea. */
export class TerrainLayer implements Layer {
  private theme!: Theme;
  private canvas!: MapCanvas;
  private image!: MapImage;
  /** By terrain byte, as far as met. */
  private colors: (number | undefined)[] = [];

  constructor(
    private readonly game: GameView,
    private readonly transformHandler: TransformHandler,
  ) {}

  shouldTransform(): boolean {
    return true;
  }

  init(): void {
    console.log("redrew terrain layer");
    this.redraw();
  }

  redraw(): void {
    const { game } = this;
    this.theme = game.config().theme();
    this.colors = [];
    this.canvas = new MapCanvas(game.width(), game.height(), { alpha: false });
    this.image = new MapImage(game.width(), game.height());
    game.forEachTile((tile) => this.paint(tile));
    this.canvas.markAllStale();
    this.canvas.copy(this.image);
  }

  tick(): void {
    const tiles = this.game.drainTerrainUpdatedTiles();
    if (this.game.config().theme() !== this.theme) {
      this.redraw();
      return;
    }
    for (const tile of tiles) {
      this.paint(tile);
      this.canvas.markStale(tile);
    }
    this.canvas.copy(this.image);
  }

  private paint(tile: TileRef): void {
    const kind = this.game.terrainByte(tile);
    this.colors[kind] ??= packPixel(this.theme.terrainColor(this.game, tile), 255);
    this.image.pixels[tile] = this.colors[kind];
  }

  renderLayer(context: CanvasRenderingContext2D): void {
    // Seen from afar several tiles share a pixel. The layers above take this over.
    context.imageSmoothingEnabled = this.transformHandler.scale < 1;
    context.imageSmoothingQuality = "low";
    this.canvas.drawTo(context);
  }
}
