import type { TileRef } from "../../../protocol/match/terrain";
import { runSoon } from "../../../simulation/basics/runSoon";
import type { TransformHandler } from "../../session/camera/TransformHandler";
import type { Theme } from "../../session/colors/Theme";
import type { GameView } from "../../session/view/GameView";
import type { Layer } from "../Layer";
import { inBands } from "./inBands";
import { MapCanvas, MapImage, packPixel } from "./MapCanvas";
import { TerrainShading } from "./TerrainShading";
import { takeSteps } from "./takeSteps";

/** The width of the shadow around the map, in pixels of the screen. */
const SHADOW_WIDTH = 24;
const SHADOW_STEPS = 8;
const SHADOW_OPACITY = 0.05;
const EDGE_COLOR = "rgba(255, 255, 255, 0.25)";

/** How long the first painting may block the page at a time. */
const FIRST_PAINT_SLICE_MS = 16;
/** How much of each frame a later painting may take. */
const REPAINT_SLICE_MS = 8;

/** Draws land and sea. */
export class TerrainLayer implements Layer {
  private theme!: Theme;
  private canvas: MapCanvas | null = null;
  private readonly image: MapImage;
  private shading!: TerrainShading;
  /** The pixel for each terrain byte. 0 until it is first needed. */
  private colors = new Uint32Array(256);
  /** Paints a new canvas in steps. The old one is shown until the last step. */
  private repainting: Iterator<void> | null = null;
  private isDestroyed = false;

  constructor(
    private readonly game: GameView,
    private readonly transformHandler: TransformHandler,
    private readonly onFirstPainted: () => void,
  ) {
    this.image = new MapImage(game.width(), game.height());
  }

  shouldTransform(): boolean {
    return true;
  }

  init(): void {
    console.log("redrew terrain layer");
    this.runStepsSoon(this.paintFirst());
  }

  /** The page waits for `onFirstPainted`, so it is called even if painting fails. */
  private *paintFirst(): Generator<void> {
    try {
      yield* this.paintAll();
    } finally {
      this.onFirstPainted();
    }
  }

  /** Runs the steps without waiting for frames, because the map is still hidden. */
  private runStepsSoon(steps: Iterator<void>): void {
    runSoon(() => {
      if (this.isDestroyed) return;
      const rest = takeSteps(steps, performance.now() + FIRST_PAINT_SLICE_MS);
      if (rest) this.runStepsSoon(rest);
    });
  }

  destroy(): void {
    this.isDestroyed = true;
  }

  redraw(): void {
    this.repainting = this.paintAll();
  }

  private *paintAll(): Generator<void> {
    const { game } = this;
    this.theme = game.config().theme();
    this.colors = new Uint32Array(256);
    yield* inBands(game, (tile) => this.paint(tile));
    this.shading = new TerrainShading();
    yield* this.shading.paint(game, this.theme.seaDepth());
    const { drawTo } = this.shading;
    const canvas = new MapCanvas(game.width(), game.height(), { alpha: false }, drawTo);
    canvas.markAllStale();
    yield* canvas.copyInSteps(this.image);
    this.canvas = canvas;
  }

  tick(): void {
    const { game, canvas } = this;
    if (!canvas) return;
    if (game.config().theme() !== this.theme) this.redraw();
    // Changes wait until a repainting is done: finished parts of the new canvas would miss them.
    if (this.repainting) return;
    for (const tile of game.drainTerrainUpdatedTiles()) {
      this.paint(tile);
      if (game.isWater(tile)) this.shading.flatten(game.x(tile), game.y(tile));
      canvas.markStale(tile);
    }
    canvas.copy(this.image);
  }

  private paint(tile: TileRef): void {
    const kind = this.game.terrainByte(tile);
    this.colors[kind] ||= packPixel(this.theme.terrainColor(this.game, tile), 255);
    this.image.pixels[tile] = this.colors[kind];
  }

  renderLayer(context: CanvasRenderingContext2D): void {
    if (!this.canvas) return;
    this.repainting = takeSteps(this.repainting, performance.now() + REPAINT_SLICE_MS);
    this.drawShadow(context);
    // Below a scale of 1, several tiles share a pixel. The setting stays for the layers above.
    context.imageSmoothingEnabled = this.transformHandler.scale < 1;
    context.imageSmoothingQuality = "low";
    this.canvas.drawTo(context);
    context.strokeStyle = EDGE_COLOR;
    context.lineWidth = 1 / this.transformHandler.scale;
    this.traceEdge(context);
    context.stroke();
  }

  /** Draws several faint lines, each wider than the last. The map covers their inner halves. */
  private drawShadow(context: CanvasRenderingContext2D): void {
    const step = (2 * SHADOW_WIDTH) / SHADOW_STEPS / this.transformHandler.scale;
    context.strokeStyle = `rgba(0, 0, 0, ${SHADOW_OPACITY})`;
    context.lineJoin = "round";
    this.traceEdge(context);
    for (let i = 1; i <= SHADOW_STEPS; i++) {
      context.lineWidth = i * step;
      context.stroke();
    }
  }

  private traceEdge(context: CanvasRenderingContext2D): void {
    const width = this.game.width();
    const height = this.game.height();
    context.beginPath();
    context.rect(-width / 2, -height / 2, width, height);
  }
}
