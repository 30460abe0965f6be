/*
 * Finds the shape of a picture by parsing its SVG source, and loads it as an image only if that
 * gives null. Ratios are kept in a map by URL for as long as the page is open. Failures are not
 * kept, so a later call for the same URL tries again.
 */
import { abortAfter } from "../timeLimit";

const ratios = new Map<string, number>();
const timeoutMs = 5000;

/** The width divided by the height, or null if the picture can't be loaded. */
export async function svgAspectRatio(url: string): Promise<number | null> {
  const known = ratios.get(url);
  if (known !== undefined) return known;
  const ratio = (await ratioFromSource(url)) ?? (await ratioFromImage(url));
  if (ratio !== null) ratios.set(url, ratio);
  return ratio;
}

async function ratioFromSource(url: string): Promise<number | null> {
  try {
    const reply = await fetch(url, { signal: abortAfter(timeoutMs) });
    return reply.ok ? readAspectRatio(await reply.text()) : null;
  } catch {
    return null;
  }
}

export function readAspectRatio(svg: string): number | null {
  const viewBox = /\sviewBox\s*=\s*["']([^"']*)["']/i.exec(svg)?.[1];
  const box =
    viewBox
      ?.trim()
      .split(/[\s,]+/)
      .map(Number) ?? [];
  // Comparisons with NaN are false, so unreadable numbers also lead to the attributes below.
  if (box.length === 4 && box[2] > 0 && box[3] > 0) return box[2] / box[3];

  const tag = /<svg\b[^>]*>/i.exec(svg)?.[0] ?? "";
  // The whitespace before the name keeps `stroke-width` from counting as `width`. "40px" becomes
  // 40, and a missing attribute becomes NaN.
  const length = (name: string) =>
    Number(
      new RegExp(`\\s${name}\\s*=\\s*["']([^"']*)["']`, "i").exec(tag)?.[1].replace(/[^\d.]/g, ""),
    );
  const ratio = length("width") / length("height");
  return Number.isFinite(ratio) && ratio > 0 ? ratio : null;
}

function ratioFromImage(url: string): Promise<number | null> {
  return new Promise((resolve) => {
    const image = new Image();
    image.onload = () => {
      const ratio = image.naturalWidth / image.naturalHeight;
      resolve(Number.isFinite(ratio) && ratio > 0 ? ratio : null);
    };
    image.onerror = () => resolve(null);
    image.src = url;
  });
}
