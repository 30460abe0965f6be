import { accent } from "../style";
import { lineHeight, weight, writeWord } from "./lettering";

/** Parts of the letter Q: the spring in its middle, and its tail, a stake. */
const spring = "M4.3 3.1L6.2 5L4.3 6.9L2.4 5z";
const stake = "M6 7.2L9.4 11";

interface MarkColours {
  ring: string;
  spring: string;
}

/** The Q as a logo without the other letters. Its ring is 8.6 by 10 units in size. */
export function mark({ ring, spring: water }: MarkColours): string {
  return `<path fill="none" stroke="${ring}" stroke-width="${weight}" d="M2.4 0H6.2L8.6 2.4V7.6L6.2 10H2.4L0 7.6V2.4z${stake}"/><path fill="${water}" d="${spring}"/>`;
}

export function wordmark(colour: string): { svg: string; width: number } {
  const word = writeWord("QUELLMARK");
  const { width } = word;
  const height = lineHeight + 1.6;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width.toFixed(2)} ${height}"><g fill="none" stroke="${colour}" stroke-width="${weight}">${word.paths}</g><g transform="translate(${weight / 2} ${weight / 2})"><path fill="none" stroke="${colour}" stroke-width="${weight}" d="${stake}"/><path fill="${colour}" d="${spring}"/></g></svg>`;
  return { svg, width };
}

/** Rings around the spring, each fainter than the one inside of it. */
function ripples(): string {
  return [1.85, 2.7, 3.6, 4.6]
    .map((size, index) => {
      const at = `translate(4.3 5) scale(${size}) translate(-4.3 -5)`;
      const strength = [0.85, 0.5, 0.28, 0.14][index];
      return `<path transform="${at}" fill="none" stroke="${accent.bright}" stroke-opacity="${strength}" stroke-width="${(0.7 / size).toFixed(3)}" d="M2.4 0H6.2L8.6 2.4V7.6L6.2 10H2.4L0 7.6V2.4z"/>`;
    })
    .join("");
}

/** The icon fills the whole square, because operating systems cut it to their own shape. */
export function appIcon(corner = 0): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24"><defs><linearGradient id="ground" x2="0" y2="1"><stop stop-color="${accent.base}"/><stop offset="1" stop-color="${accent.deep}"/></linearGradient><clipPath id="edge"><rect width="24" height="24" rx="${corner}"/></clipPath></defs><g clip-path="url(#edge)"><path fill="url(#ground)" d="M0 0h24v24H0z"/><g transform="translate(7.7 7)">${ripples()}${mark({ ring: "#ffffff", spring: "#ffffff" })}</g></g></svg>`;
}

/** The same logo without a background, for the loading screen. */
export function loadingMark(): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-3.4 -2.6 15.2 15.2">${mark({ ring: "#ffffff", spring: accent.bright })}</svg>`;
}
