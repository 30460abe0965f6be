/**
 * The letters of the logo, whose strokes look like borders on the map. Each has a width and a
 * path through the middle of its strokes, from 0 at the top to 10 at the bottom. Open ends
 * continue beyond these edges, where `writeWord` cuts them off.
 */
const letters: Readonly<Record<string, [width: number, path: string]>> = {
  A: [8, "M0 13V2.4L2.4 0H5.6L8 2.4V13M0 6.4H8"],
  E: [6.6, "M7.4 0H0V10H7.4M0 5H6.4"],
  K: [7, "M0-3V13M9.4-2.2L1.6 5L9.4 12.2"],
  L: [6.2, "M0-3V10H7"],
  M: [9.4, "M0 13V-1L4.7 4.8L9.4-1V13"],
  Q: [8.6, "M2.4 0H6.2L8.6 2.4V7.6L6.2 10H2.4L0 7.6V2.4z"],
  R: [7.4, "M0 13V0H5L7.4 2.2V3.8L5 6H0M3.6 5.6L9.6 12.6"],
  U: [7.6, "M0-3V7.6L2.4 10H5.2L7.6 7.6V-3"],
  0: [6, "M2 0H4L6 2V8L4 10H2L0 8V2z"],
  1: [2.8, "M-.6 2.4L2.8-.4V13"],
  5: [6, "M6.8 0H0V4.4H4L6 6.4V8L4 10H-.8"],
};

/** The width of a stroke. */
export const weight = 2.2;

/** The height of a word, without any margin. */
export const lineHeight = 10 + weight;

export function writeWord(word: string, gap = 3.6): { width: number; paths: string } {
  let x = weight / 2;
  let paths = "";
  for (const character of word) {
    const [width, path] = letters[character];
    paths += `<path transform="translate(${x.toFixed(2)} ${weight / 2})" d="${path}"/>`;
    x += width + gap;
  }
  const width = x - gap + weight / 2;
  const clip = `<clipPath id="line"><path d="M0 0h${width.toFixed(2)}v${lineHeight}H0z"/></clipPath>`;
  return { width, paths: `${clip}<g clip-path="url(#line)">${paths}</g>` };
}
