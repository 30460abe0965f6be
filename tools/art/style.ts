/**
 * The colours and measures of the game's look.
 *
 * Surfaces are dark, and text is light. The accent, a blue, marks elements that a player can use.
 * Gold means money, green means safe, and red means danger. Use no other colours.
 *
 * The logo is the name of the game in straight strokes of one width, with corners at 45 degrees.
 * Its letter Q is also used alone: a closed border with a spring in its middle and a stake.
 */

export const accent = {
  /** For buttons, selected elements and progress. White text is readable on it. */
  base: "#1572d4",
  /** For text, rings and thin lines on a dark background. */
  bright: "#5cb0ff",
  /** For backgrounds of text in an accent colour. */
  deep: "#0d3c70",
} as const;

export const surface = {
  page: "#0b121c",
  card: "#121c29",
  raised: "#1b2838",
  line: "#2c3c50",
} as const;

export const ink = {
  strong: "#f2f6fa",
  normal: "#c9d5e2",
  quiet: "#8c9eb3",
  /** For the outlines of units, buildings and icons on the map. */
  outline: "#0e141d",
} as const;

export const signal = {
  gold: "#f4bc3f",
  safe: "#3cc47c",
  warn: "#ff9a3c",
  danger: "#ee4b4b",
} as const;

/** The game replaces exactly these greys by the colours of the owner. */
export const ownerGrey = {
  territory: "#b4b4b4",
  border: "#464646",
  highlight: "#828282",
} as const;

/** In units of an icon's view box: its size, the width of lines and the radius of corners. */
export const icon = { size: 24, line: 2.5, radius: 1 } as const;
