/*
 * Paints a pattern again on each animation frame while the element is in view. A change of the
 * pattern or size decodes it and works out the canvas size before rendering, so that the canvas
 * gets its new size in the same update. The frame loop then reads the decoder, size and colours
 * that were prepared. An observer starts and stops the loop as the element enters and leaves the
 * view.
 */
import { html, LitElement, type PropertyValues } from "lit";
import { customElement, property, query } from "lit/decorators.js";
import type { PlayerPattern } from "../../../../protocol/cosmetics/cosmetics";
import { PatternDecoder } from "../../../../protocol/cosmetics/PatternDecoder";
import { animatePaletteColor } from "../../../session/colors/patternColors";
import {
  type PatternColors,
  paintPatternImage,
  patternColors,
  previewCanvasSize,
} from "./paintPattern";

export const PATTERN_PREVIEW_SIZE = 150;

/** A preview of a pattern whose colours are animated. */
@customElement("animated-pattern-preview")
export class AnimatedPatternPreview extends LitElement {
  @property({ attribute: false }) pattern?: PlayerPattern;
  /**
   * The requested size. The canvas takes whole repetitions instead: with a repetition of 32
   * pixels, 150 gives 128.
   */
  @property({ type: Number }) width = PATTERN_PREVIEW_SIZE;
  @property({ type: Number }) height = PATTERN_PREVIEW_SIZE;

  @query("canvas") private readonly canvas!: HTMLCanvasElement | null;
  private frame = 0;
  /**
   * Null without a pattern or after a decoding error; the loop then paints nothing.
   */
  private decoder: PatternDecoder | null = null;
  private canvasSize = { width: 0, height: 0 };
  private colors: PatternColors = patternColors(undefined);
  private visibility?: IntersectionObserver;

  override createRenderRoot(): this {
    return this;
  }

  override connectedCallback(): void {
    super.connectedCallback();
    this.visibility = new IntersectionObserver((entries) => {
      // Cancelling first keeps a repeated report of visibility from starting a second loop beside
      // the running one.
      cancelAnimationFrame(this.frame);
      // Several changes can arrive together, and only the last tells the present state.
      if (entries.at(-1)?.isIntersecting) this.frame = requestAnimationFrame(this.paint);
    });
    this.visibility.observe(this);
  }

  override disconnectedCallback(): void {
    super.disconnectedCallback();
    // Each frame requests the next, so the loop would go on after removal if it were not
    // cancelled.
    cancelAnimationFrame(this.frame);
    this.visibility?.disconnect();
  }

  protected override willUpdate(changed: PropertyValues<this>): void {
    if (changed.has("pattern") || changed.has("width") || changed.has("height")) this.prepare();
  }

  private prepare(): void {
    this.decoder = null;
    if (!this.pattern) return;
    try {
      const decoder = new PatternDecoder(this.pattern);
      this.canvasSize = previewCanvasSize(decoder, this.width, this.height);
      this.colors = patternColors(this.pattern.colorPalette);
      // Assigned last, so a decoder is present only when its size and colours are ready too.
      this.decoder = decoder;
    } catch (error) {
      console.error("Error decoding animated pattern preview", error);
    }
  }

  private readonly paint = (time: number): void => {
    // Requested before the checks below, so the loop survives frames in which the pattern or
    // canvas is not ready and starts painting once they are.
    this.frame = requestAnimationFrame(this.paint);
    const animation = this.pattern?.colorPalette?.animation;
    const context = this.canvas?.getContext("2d");
    if (!this.decoder || !context || !animation) return;
    const { width, height } = this.canvasSize;
    paintPatternImage(context, this.decoder, width, height, {
      primary: animatePaletteColor(this.colors.primary, animation, time),
      secondary: animatePaletteColor(this.colors.secondary, animation, time),
    });
  };

  override render() {
    const { width, height } = this.canvasSize;
    return html`<canvas class="pattern-preview" width=${width} height=${height}></canvas>`;
  }
}

declare global {
  interface HTMLElementTagNameMap {
    "animated-pattern-preview": AnimatedPatternPreview;
  }
}
