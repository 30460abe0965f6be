import type { TransformHandler } from "../../session/camera/TransformHandler";
import type { Theme } from "../../session/colors/Theme";
import type { GameView } from "../../session/view/GameView";
import type { Layer } from "../Layer";
import { TerrainPicture } from "./TerrainPicture";
import { takeSteps } from "./takeSteps";

/** The width of the shadow around the map, in pixels of the screen. */
const SHADOW_WIDTH = 24;
const SHADOW_STEPS = 8;
const SHADOW_OPACITY = 0.05;
const EDGE_COLOR = "rgba(255, 255, 255, 0.25)";

/** How much of each frame a repainting may take. */
const REPAINT_SLICE_MS = 8;

/** Draws land and sea. */
export class TerrainLayer implements Layer {
  private theme: Theme;
  /** Paints a new picture in steps. The old one is shown until the last step. */
  private repainting: Iterator<void> | null = null;

  constructor(
    private readonly game: GameView,
    private readonly transformHandler: TransformHandler,
    /** Already painted, so that the match never begins with names on a grey area. */
    private picture: TerrainPicture,
  ) {
    this.theme = picture.theme;
  }

  shouldTransform(): boolean {
    return true;
  }

  init(): void {
    console.log("redrew terrain layer");
  }

  redraw(): void {
    this.theme = this.game.config().theme();
    this.repainting = this.paintAgain();
  }

  private *paintAgain(): Generator<void> {
    const picture = new TerrainPicture(this.game, this.theme);
    yield* picture.paint();
    this.picture = picture;
  }

  tick(): void {
    const { game } = this;
    if (game.config().theme() !== this.theme) this.redraw();
    // Changes wait until a repainting is done: finished parts of the new picture would miss them.
    if (!this.repainting) this.picture.update(game.drainTerrainUpdatedTiles());
  }

  renderLayer(context: CanvasRenderingContext2D): void {
    this.repainting = takeSteps(this.repainting, performance.now() + REPAINT_SLICE_MS);
    this.drawShadow(context);
    // Below a scale of 1, several tiles share a pixel. The setting stays for the layers above.
    context.imageSmoothingEnabled = this.transformHandler.scale < 1;
    context.imageSmoothingQuality = "low";
    this.picture.drawTo(context);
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
