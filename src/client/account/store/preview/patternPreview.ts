/*
 * Turns a player's pattern into something a lit template can show. A pattern with an animated
 * palette goes to the animated-pattern-preview element, another pattern becomes an image painted
 * once on a detached canvas, and no pattern gives a placeholder. Painted images stay in a
 * module-level map, so rendering the same key again costs a lookup instead of decoding, painting
 * and PNG encoding.
 */
import { html, type TemplateResult } from "lit";
import type { PlayerPattern } from "../../../../protocol/cosmetics/cosmetics";
import { defaultPattern, PatternDecoder } from "../../../../protocol/cosmetics/PatternDecoder";
import { translate } from "../../../foundation/text/translate";
import { paintPatternImage, patternColors, previewCanvasSize } from "./paintPattern";
import "./AnimatedPatternPreview";

/** Data URLs by the name, colours and size of the pattern. */
const paintedPreviews = new Map<string, string>();

/** A preview as a data URL. Empty if the pattern's data is invalid. */
export function patternPreviewDataUrl(
  pattern: PlayerPattern | null,
  width?: number,
  height?: number,
): string {
  const { name, patternData, colorPalette }: PlayerPattern = pattern ?? defaultPattern;
  const { primaryColor = "none", secondaryColor = "none" } = colorPalette ?? {};
  // A pattern "dots" with primary colour "#fff", no secondary colour and a size of 48 by 48 gives
  // "dots-#fff-none-48-48". A missing size leaves its part empty.
  const key = [name, primaryColor, secondaryColor, width ?? "", height ?? ""].join("-");
  const painted = paintedPreviews.get(key);
  if (painted !== undefined) return painted;

  let decoder: PatternDecoder;
  // Invalid data returns before anything is stored, so a later call decodes it and logs the error
  // again.
  try {
    decoder = new PatternDecoder({ patternData });
  } catch (error) {
    console.error("Error decoding pattern", error);
    return "";
  }
  const canvas = document.createElement("canvas");
  // The size has to be set before painting, because assigning a canvas size clears the canvas.
  Object.assign(canvas, previewCanvasSize(decoder, width, height));
  const context = canvas.getContext("2d");
  if (!context) throw new Error("2D context not supported");
  paintPatternImage(context, decoder, canvas.width, canvas.height, patternColors(colorPalette));
  const url = canvas.toDataURL("image/png");
  paintedPreviews.set(key, url);
  return url;
}

export function renderPatternPreview(
  pattern: PlayerPattern | null,
  width: number,
  height: number,
): TemplateResult {
  // Without this check, patternPreviewDataUrl would paint the default pattern for null.
  if (!pattern) return renderEmptySkinPreview();
  if (pattern.colorPalette?.animation) {
    return html`
      <animated-pattern-preview
        .pattern=${pattern}
        .width=${width}
        .height=${height}
      ></animated-pattern-preview>
    `;
  }
  return html`
    <img
      class="pattern-preview"
      src=${patternPreviewDataUrl(pattern, width, height)}
      alt=${translate("territory_patterns.preview")}
      draggable="false"
    />
  `;
}

/** Shown without a pattern. A small screen has room for a symbol only, not for the text. */
export function renderEmptySkinPreview(): TemplateResult {
  return html`
    <span class="empty-skin md:hidden">${[1, 2, 3, 4].map(() => html`<span></span>`)}</span>
    <span class="hidden px-1 text-center text-[10px] leading-tight text-white/60 md:inline">
      ${translate("territory_patterns.select_skin")}
    </span>
  `;
}
