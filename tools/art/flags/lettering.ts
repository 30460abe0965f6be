// Words on flags are drawn as lines, so that no flag needs a font. Each letter is 4 units wide and
// 6 units high.

const strokes: Record<string, string> = {
  A: "M0 6 2 0l2 6M.7 4h2.6",
  B: "M0 0v6h2.4q1.6 0 1.6-1.6T2.4 2.8H0h2.1q1.5 0 1.5-1.4T2.1 0z",
  C: "M4 1Q3.2 0 2.2 0 0 0 0 3t2.2 3Q3.2 6 4 5",
  D: "M0 0v6h1.6Q4 6 4 3T1.6 0z",
  E: "M4 0H0v6h4M0 3h3.2",
  F: "M4 0H0v6M0 3h3.2",
  G: "M4 1Q3.2 0 2.2 0 0 0 0 3t2.2 3Q4 6 4 3.4H2.2",
  H: "M0 0v6M4 0v6M0 3h4",
  I: "M2 0v6",
  J: "M3.6 0v4.2Q3.6 6 1.9 6 .4 6 .2 4.4",
  K: "M0 0v6M4 0 0 3.8M1.5 2.4 4 6",
  L: "M0 0v6h4",
  M: "M0 6V0l2 4 2-4v6",
  N: "M0 6V0l4 6V0",
  O: "M2 0Q0 0 0 3t2 3 2-3-2-3z",
  P: "M0 6V0h2.3Q4 0 4 1.7T2.3 3.4H0",
  Q: "M2 0Q0 0 0 3t2 3 2-3-2-3zM2.4 4.2 4.2 6.4",
  R: "M0 6V0h2.3Q4 0 4 1.6T2.3 3.2H0h2l2 2.8",
  S: "M3.8.9Q3.1 0 2 0 .2 0 .2 1.5.2 2.6 2 3t1.9 1.6Q3.9 6 2 6 .8 6 0 5",
  T: "M0 0h4M2 0v6",
  U: "M0 0v4q0 2 2 2t2-2V0",
  V: "m0 0 2 6 2-6",
  W: "m0 0 1 6 1-4 1 4 1-6",
  X: "m0 0 4 6M4 0 0 6",
  Y: "m0 0 2 3 2-3M2 3v3",
  Z: "M0 0h4L0 6h4",
  "1": "M.8 1.2 2.2 0v6",
  "4": "M3 6V0L0 4.2h4",
  "5": "M3.7 0H.6L.4 2.6Q1 2.2 2 2.2q2 0 2 1.9T1.9 6Q.7 6 0 5",
  "7": "M0 0h4L1.4 6",
  "8": "M2 0Q.3 0 .3 1.4T2 2.8t1.7-1.4T2 0zm0 2.8Q0 2.8 0 4.4T2 6t2-1.6-2-1.6z",
  "9": "M3.9 2.1Q3.9 0 2 0T.1 1.9 2 3.8t1.9-1.7q0 3.9-2.6 3.9",
  ".": "M1.8 5.8h.4",
};

interface Style {
  /** The width of a stroke, in the same units as the letters. */
  weight?: number;
  spacing?: number;
}

/** A word in capital letters, centred on a point. */
export function word(
  text: string,
  x: number,
  y: number,
  height: number,
  fill: string,
  style: Style = {},
) {
  const { weight = 1, spacing = 1.7 } = style;
  const scale = height / 6;
  const width = (text.length * (4 + spacing) - spacing) * scale;
  const letters = [...text]
    .map((letter, i) => {
      const d = strokes[letter];
      return d && `<path transform="translate(${i * (4 + spacing)})" d="${d}"/>`;
    })
    .join("");
  const corner = `${Math.round((x - width / 2) * 10) / 10} ${Math.round((y - height / 2) * 10) / 10}`;
  return `<g fill="none" stroke="${fill}" stroke-width="${weight}" stroke-linejoin="round" transform="translate(${corner})scale(${scale})">${letters}</g>`;
}
