/**
 * The look of Quellmark in one place.
 *
 * Surfaces are calm and dark, type is clear, and one colour calls for a hand:
 * the accent, a French blue. Gold is money, green is safe, red is danger, and
 * nothing else is coloured by taste.
 *
 * The wordmark is cut like a border on the map: straight strokes of one weight
 * with corners at 45 degrees, wide apart. Its Q is the mark that stands alone:
 * a closed border with a spring at its centre, and a stake driven through it.
 */

export const accent = {
  /** Buttons, the chosen thing, progress; carries white text. */
  base: "#1572d4",
  /** Text, rings and thin lines on dark ground. */
  bright: "#5cb0ff",
  /** Quiet fills under accent text. */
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
  /** Outline of things that lie on the map. */
  outline: "#0e141d",
} as const;

export const signal = {
  gold: "#f4bc3f",
  safe: "#3cc47c",
  warn: "#ff9a3c",
  danger: "#ee4b4b",
} as const;

/** Recoloured for the owner at run time; matched exactly. */
export const ownerGrey = {
  territory: "#b4b4b4",
  border: "#464646",
  highlight: "#828282",
} as const;

/** Icons stand on a grid of 24 units. */
export const icon = { size: 24, line: 2.5, radius: 1 } as const;
