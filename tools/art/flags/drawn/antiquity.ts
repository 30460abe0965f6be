/*
 * Builds flags of ancient realms as SVG text, all of them while the module loads. Each one stacks
 * shapes from the back to the front, so the order of the terms decides what stays visible. Frames
 * and borders are often made by covering a large shape with a smaller one in another colour. The
 * local helpers `toothedFrame`, `vergina` and `pyramid` also return plain text, and they have to
 * be defined above the record that calls them.
 */
import {
  around,
  circleOutline,
  columns,
  cross,
  disc,
  field,
  line,
  path,
  placed,
  plus,
  polygon,
  rays,
  rect,
  ring,
  rows,
  star,
  stars,
  within,
} from "../drawing";
import { crescentAndDisc, emblem, wingedSun } from "../emblems";
import { word } from "../lettering";

/**
 * Shared by many entries, so a new value changes all of them. `Kemet` writes the same colour out
 * as text and would keep the old one.
 */
const gold = "#f2c230";
/**
 * The field of both `Carthage` and "West Roman Empire". It also has to contrast with `gold`, which
 * is drawn on it.
 */
const purple = "#5b1a5e";
/**
 * Used by `SPQR` alone; other dark reds are written out in their entries.
 */
const crimson = "#8e1226";

/** A frame of small triangles, as on ancient Persian flags. */
const toothedFrame = (first: string, second: string) =>
  rect(0, 0, 640, 480, first) +
  Array.from({ length: 16 }, (_, i) => {
    // Sixteen triangles of 40 units fill the width of 640 exactly. Each step adds one at the top
    // and its mirror image at the bottom, with tips 36 units inside the flag, at y 36 and 444. The
    // helper first fills the whole flag with `first`, so it must be the first term of an entry.
    // The panel of "Achaemenid Empire" starts at 40 and therefore leaves the tips free.
    const x = i * 40;
    return (
      polygon(
        [
          [x, 0],
          [x + 40, 0],
          [x + 20, 36],
        ],
        second,
      ) +
      polygon(
        [
          [x, 480],
          [x + 40, 480],
          [x + 20, 444],
        ],
        second,
      )
    );
  }).join("") +
  Array.from({ length: 12 }, (_, i) => {
    // Twelve triangles of 40 units fill the height of 480 in the same way, on the left and right
    // edges. They overlap the horizontal ones in the corners, which doesn't show because both have
    // the same colour.
    const y = i * 40;
    return (
      polygon(
        [
          [0, y],
          [0, y + 40],
          [36, y + 20],
        ],
        second,
      ) +
      polygon(
        [
          [640, y],
          [640, y + 40],
          [604, y + 20],
        ],
        second,
      )
    );
  }).join("");

/** The sun with sixteen rays of the kings of Macedonia. */
const vergina = (x: number, y: number, r: number, fill: string, ground: string) =>
  star(x, y, r, fill, { points: 8, inner: 0.14 }) +
  star(x, y, r * 0.8, fill, { points: 8, inner: 0.14, turn: 22.5 }) +
  disc(x, y, r * 0.25, ground) +
  disc(x, y, r * 0.2, fill);

/**
 * `x` and `y` are the middle of the base, not a corner. The edge between the two faces meets the
 * base at a sixth of the width right of the middle, so the light face takes two thirds and the
 * shaded one a third. For the large pyramid of `Kush` the tip is at 320, 100, the base runs from
 * 240 to 400, and the edge ends at 346.7. It overlaps its neighbours by 5 units each and is drawn
 * last to stay in front.
 */
const pyramid = (
  x: number,
  y: number,
  width: number,
  height: number,
  light: string,
  shade: string,
) =>
  polygon(
    [
      [x, y - height],
      [x - width / 2, y],
      [x + width / 6, y],
    ],
    light,
  ) +
  polygon(
    [
      [x, y - height],
      [x + width / 6, y],
      [x + width / 2, y],
    ],
    shade,
  );

/**
 * Some entries compute shapes from a list. In `Assyria`, a corner coordinate of 0 counts as false
 * and bends the curve to the near side; three strokes of 58, 34 and 18 on one curve leave red
 * edges of 12, white ones of 8 and a blue core. In "Byzantine Empire", side 1 gives a scale of -1,
 * which mirrors the left letters. Each step in `Elam` is 55 higher and 84 narrower, so the last is
 * 44 wide. `Macedonia` gets sixteen rays from two stars of eight, one turned by 22.5 degrees.
 */
export const antiquity: Record<string, string> = {
  "Achaemenid Empire":
    toothedFrame("#1d6b4f", "#f4e6c0") +
    rect(40, 40, 560, 400, "#a31621") +
    emblem("hawk-emblem", 320, 240, 330, gold),
  "Aram Damascus":
    field("#a3121f") +
    wingedSun(320, 265, 520, gold, "#a3121f") +
    emblem("flame", 320, 185, 110, gold),
  Assyria:
    field("#fff") +
    [
      [0, 0],
      [640, 0],
      [0, 480],
      [640, 480],
    ]
      .map(
        ([x, y]) =>
          line(`M320 240Q${x ? 470 : 170} ${y ? 320 : 160} ${x} ${y}`, "#c8102e", 58) +
          line(`M320 240Q${x ? 470 : 170} ${y ? 320 : 160} ${x} ${y}`, "#fff", 34) +
          line(`M320 240Q${x ? 470 : 170} ${y ? 320 : 160} ${x} ${y}`, "#0a57a8", 18),
      )
      .join("") +
    star(320, 240, 150, "#0a57a8", { points: 4, inner: 0.3 }) +
    disc(320, 240, 50, gold),
  Athens:
    field("#1f4e9e") +
    disc(320, 240, 178, "#f4ead0") +
    ring(320, 240, 160, 6, "#1f4e9e") +
    emblem("owl", 320, 242, 250, "#1f4e9e"),
  Babylonia:
    field("#17479d") +
    rows([gold, 1], ["#17479d", 10], [gold, 1]) +
    disc(320, 240, 150, gold) +
    disc(320, 240, 136, "#17479d") +
    star(320, 240, 128, gold, { points: 8, inner: 0.42 }) +
    disc(320, 240, 34, "#17479d") +
    disc(320, 240, 20, gold),
  "Byzantine Empire":
    field("#a01528") +
    cross(gold, 56) +
    [
      [150, 110, 1],
      [490, 110, -1],
      [150, 370, 1],
      [490, 370, -1],
    ]
      .map(([x, y, side]) =>
        placed(word("B", 0, 0, 120, gold, { weight: 1 }), `translate(${x} ${y})scale(${-side} 1)`),
      )
      .join(""),
  Carthage:
    field(purple) +
    polygon(
      [
        [320, 205],
        [215, 420],
        [425, 420],
      ],
      gold,
    ) +
    rect(200, 186, 240, 26, gold) +
    rect(200, 150, 24, 40, gold) +
    rect(416, 150, 24, 40, gold) +
    disc(320, 120, 58, gold),
  Colchis:
    field("#7a1f2b") +
    disc(320, 240, 180, "#f6e3b0") +
    emblem("ram-profile", 320, 240, 270, "#b98312"),
  Dilmun:
    field("#f3ead6") +
    columns(["#b5482c", 1], ["#f3ead6", 10], ["#b5482c", 1]) +
    disc(320, 240, 170, "#b5482c") +
    ring(320, 240, 150, 7, "#f3ead6") +
    emblem("palm-tree", 320, 235, 190, "#f3ead6") +
    stars(
      [
        [235, 240],
        [410, 290],
        [245, 310],
      ],
      15,
      "#f3ead6",
      { points: 8 },
    ),
  Elam:
    rows(["#2a6f97", 3], [gold, 1], ["#a8492a", 8]) +
    [0, 1, 2, 3, 4]
      .map((step) => rect(130 + step * 42, 380 - step * 55, 380 - step * 84, 50, "#f2d9a0"))
      .join("") +
    path("M296 430v-40a24 24 0 0 1 48 0v40z", "#a8492a") +
    rect(130, 430, 380, 10, "#f2d9a0"),
  Garamant:
    rows(["#2e86c1", 5], ["#e8b04b", 4]) +
    path("M0 270q160-60 320 0t320-10v60H0z", "#e8b04b") +
    disc(520, 95, 48, "#fff2c2") +
    emblem("chariot", 300, 285, 250, "#5a2a12"),
  Hyrcania:
    field("#1f5c3a") +
    rows([gold, 1], ["#1f5c3a", 12], [gold, 1]) +
    emblem("wolf-head", 320, 240, 300, "#e9edf0"),
  Kemet:
    rows(["#d9a520", 1], ["#12284f", 6], ["#d9a520", 1]) +
    emblem("eye-of-horus", 320, 245, 330, "#f2c230"),
  Khemet:
    columns(["#b3202c", 1], ["#141414", 4], ["#b3202c", 1]) +
    emblem("ankh", 320, 240, 300, gold, { turn: 45 }),
  "Kingdom of Jerusalem":
    field("#fff") +
    plus(320, 240, 340, 46, "#e5b100") +
    rect(250, 62, 140, 36, "#e5b100") +
    rect(250, 382, 140, 36, "#e5b100") +
    rect(142, 170, 36, 140, "#e5b100") +
    rect(462, 170, 36, 140, "#e5b100") +
    [
      [225, 145],
      [415, 145],
      [225, 335],
      [415, 335],
    ]
      .map(([x, y]) => plus(x, y, 84, 22, "#e5b100"))
      .join(""),
  "Kingdom of Judah":
    rows(["#fff", 1], ["#1b4f9c", 6], ["#fff", 1]) + emblem("lion-rampant", 320, 240, 290, gold),
  Kush:
    rows(["#f0b429", 3], ["#7a2e12", 1]) +
    disc(320, 150, 64, "#c8321f") +
    pyramid(180, 360, 130, 210, "#8a4a1f", "#5a2c10") +
    pyramid(460, 360, 130, 210, "#8a4a1f", "#5a2c10") +
    pyramid(320, 360, 160, 260, "#a35a26", "#6b3614"),
  Lydia:
    field("#7d1f4a") +
    star(320, 240, 205, gold, { points: 24, inner: 0.9 }) +
    ring(320, 240, 168, 7, "#a8780f") +
    emblem("lion", 322, 240, 230, "#8a5f0c"),
  Macedonia: field("#0d5eaf") + vergina(320, 240, 210, gold, "#0d5eaf"),
  "Median Empire":
    rows(["#c8321f", 1], ["#1d6b4f", 5], ["#c8321f", 1]) +
    disc(320, 240, 118, gold) +
    rays(320, 240, 165, 21, gold) +
    disc(320, 240, 92, "#1d6b4f") +
    emblem("horse-head", 322, 242, 130, gold),
  neuragic_empire:
    rows(["#2f80b9", 5], ["#d8b46a", 2]) +
    polygon(
      [
        [250, 150],
        [390, 150],
        [425, 385],
        [215, 385],
      ],
      "#6f6a62",
    ) +
    polygon(
      [
        [140, 230],
        [225, 230],
        [245, 385],
        [115, 385],
      ],
      "#837d73",
    ) +
    polygon(
      [
        [415, 230],
        [500, 230],
        [525, 385],
        [395, 385],
      ],
      "#837d73",
    ) +
    [190, 230, 270, 310, 350]
      .map((y) => rect(235 - (y - 190) * 0.1, y, 170 + (y - 190) * 0.2, 5, "#4d4a44"))
      .join("") +
    path("M296 385v-44l24-34 24 34v44z", "#2b2825") +
    rect(242, 132, 156, 20, "#55514a"),
  Persia:
    rows("#239f40", "#fff", "#da0000") +
    within(
      circleOutline(345, 190, 120),
      rays(345, 200, 130, 18, "#f7c93c") + disc(345, 200, 62, "#f7c93c"),
    ) +
    emblem("lion-passant", 320, 250, 200, "#a8640a") +
    path("M205 295q-10-90 20-140l10 6q-20 60-16 134z", "#8a8f96"),
  Phrygia:
    field("#f1e4c3") +
    rows(["#27518f", 1], ["#f1e4c3", 7], ["#27518f", 1]) +
    emblem("phrygian-cap", 320, 240, 280, "#b3202c"),
  "Saba kingdom":
    field("#8e2f1b") +
    rows([gold, 1], ["#8e2f1b", 12], [gold, 1]) +
    crescentAndDisc(320, 250, 140, gold),
  "Sassanid Empire":
    field("#6a1b7a") +
    rect(22, 22, 596, 436, gold) +
    rect(36, 36, 568, 408, "#6a1b7a") +
    star(320, 240, 190, gold, { points: 4, inner: 0.34, turn: 45 }) +
    star(320, 240, 128, "#c8202f", { points: 4, inner: 0.4, turn: 45 }) +
    disc(320, 240, 40, gold) +
    [
      [320, 92],
      [320, 388],
      [130, 240],
      [510, 240],
    ]
      .map(([x, y]) => disc(x, y, 24, gold) + disc(x, y, 13, "#1f7a5a"))
      .join(""),
  Sparta:
    field("#8c1515") +
    disc(320, 240, 192, "#c98f2b") +
    disc(320, 240, 170, "#8c1515") +
    line("M220 355 320 125l100 230", "#f4d58a", 40, 'stroke-linejoin="bevel"'),
  SPQR:
    field(crimson) +
    emblem("laurels", 320, 240, 440, gold) +
    emblem("eagle-emblem", 320, 170, 150, gold) +
    word("SPQR", 320, 290, 54, gold, { weight: 1.2, spacing: 1.4 }),
  Urartu:
    field("#1d3f72") +
    rows(["#c98f2b", 1], ["#1d3f72", 9], ["#c98f2b", 1]) +
    emblem("griffin-symbol", 320, 240, 290, "#e9b84a"),
  "West Roman Empire":
    field(purple) +
    ring(320, 240, 172, 22, gold) +
    line("M320 92v296M215 140l210 200M425 140 215 340", gold, 22) +
    path("M320 92h34a44 44 0 0 1 0 88h-34v-20h32a24 24 0 0 0 0-48h-32z", gold) +
    stars(around(320, 240, 172, 4, 45, 315), 1, gold),
};
