/*
 * Builds SVG markup for flags looked up by name, painted in the order in which the strings are
 * joined. `frenchTricolour` and `tin` are finished strings, while `key` is a function because one
 * flag needs it in two colours. Figures that are turned, such as the keys and the loaf, are drawn
 * around the origin and moved into place by `placed`. `within` limits a drawing to an outline,
 * which is how `uk_us_flag` joins two whole flags along a diagonal.
 */
import {
  disc,
  field,
  line,
  path,
  placed,
  polygon,
  rect,
  ring,
  rows,
  star,
  stars,
  within,
} from "../drawing";
import { emblem, packagedDrawing } from "../emblems";

const gold = "#f6c521";
/**
 * Used for the left field of the Sami flag and for the right half of its ring. That ring is drawn
 * twice, in blue and in red, and each copy is cut at x 270, the centre of the ring.
 */
const red = "#d5131d";
const white = "#fff";

/**
 * The second stripe ends at 213.4 + 213.3 = 426.7 and the third starts at 426.6, so they overlap
 * by 0.1 and no gap can show. The third ends exactly at 640.
 */
const frenchTricolour =
  rect(0, 0, 213.4, 480, "#0055a4") +
  rect(213.4, 0, 213.3, 480, white) +
  rect(426.6, 0, 213.4, 480, "#ef4135");

/**
 * Drawn upright around the origin, with the ring below and the bit at the upper right. The shaft
 * runs from y -150 to 70 and so reaches into the ring. The last piece joins the two teeth on their
 * outer side, from y -150 to -90. `antipope` turns one key by -40 degrees and mirrors another with
 * scale(-1 1), so they cross at the origin, which is moved to (320, 270).
 */
const key = (fill: string) =>
  ring(0, 110, 42, 18, fill) +
  rect(-9, -150, 18, 220, fill) +
  rect(9, -150, 52, 22, fill) +
  rect(9, -112, 40, 22, fill) +
  rect(43, -150, 18, 60, fill);

/** An open tin of fish. */
const tin = (() => {
  // `y` is the middle line of the fish, and its x positions are fixed. The tail reaches from y -
  // 36 to y + 36, so fish 80 apart keep 8 between their tails. The function is passed straight to
  // `map`, which also hands over the index; a second parameter added here would receive it.
  const fish = (y: number) =>
    path(`M170 ${y}q80-46 210-6l66-30-16 36 16 36-66-30q-130 40-210-6z`, "#8fa6b5") +
    path(`M170 ${y}q80-46 210-6l-4 6z`, "#dbe6ec") +
    disc(212, y - 6, 6, "#1d2b36");
  // The grey shape must come before the yellow one, which is 22 smaller on each side and leaves a
  // rim. The fish come last; their tails span y 124 to 356, inside the yellow area from 92 to 388.
  // The rectangles are written as markup because they need rounded corners.
  return (
    `<rect x="100" y="70" width="440" height="340" rx="90" fill="#c6ccd1"/><rect x="122" y="92" width="396" height="296" rx="70" fill="#f0b429"/>` +
    [160, 240, 320].map(fish).join("")
  );
})();

/** Flags of movements, international organisations and languages, and jokes. */
export const ideas: Record<string, string> = {
  "Anarchist flag":
    field("#111") +
    ring(320, 250, 150, 30, white) +
    line("M205 400 320 70l115 330M180 285h280", white, 30, 'stroke-linejoin="bevel"'),
  antipope:
    polygon(
      [
        [0, 0],
        [320, 0],
        [320, 480],
        [0, 480],
      ],
      "#1b1b1b",
    ) +
    rect(320, 0, 320, 480, "#6a1b7a") +
    placed(key(gold), "translate(320 270)rotate(-40)") +
    placed(key("#dfe3e8"), "translate(320 270)scale(-1 1)rotate(-40)") +
    emblem("pope-crown", 320, 130, 170, white, { turn: 180 }),
  baguette:
    frenchTricolour +
    placed(
      `<rect x="-235" y="-46" width="470" height="92" rx="46" fill="#c9822b"/><rect x="-225" y="-40" width="450" height="62" rx="31" fill="#e2a44c"/>` +
        [-160, -80, 0, 80, 160]
          .map((x) => line(`M${x - 24} 26q4-40 46-52`, "#fbe3b0", 15, 'stroke-linecap="round"'))
          .join(""),
      "translate(320 240)rotate(-30)",
    ),
  Capybara:
    rows(["#7cc9e8", 3], ["#3a9a8f", 1]) +
    emblem("capybara", 320, 245, 420, "#8a5a33") +
    disc(432, 104, 27, "#f08a1d") +
    path("M432 80q10-18 30-14-6 18-30 14z", "#2f8a45"),
  Chinook:
    rows(["#0c5a6b", 2], [white, 3], ["#b3202c", 1]) + emblem("salmon", 320, 215, 300, "#b3202c"),
  "Communist flag": field("#cc0000") + emblem("hammer-sickle", 320, 240, 320, "#ffd700"),
  "Cthulhu Republic":
    rows(["#0b3d33", 1], ["#127a5a", 5], ["#0b3d33", 1]) +
    star(320, 232, 190, "#0b3d33", { points: 5, inner: 0.5 }) +
    emblem("octopus", 320, 240, 270, "#9be564"),
  eo: field("#009900") + rect(0, 0, 240, 240, white) + star(120, 124, 96, "#009900"),
  frost_giant: rows("#0d2b52", "#2f7fb8", "#bfe6f7") + emblem("ice-golem", 320, 240, 410, white),
  Kiwi:
    rows("#012169", "#0c7a43") +
    emblem("kiwi-bird", 300, 245, 370, "#8a5a33") +
    stars(
      [
        [540, 60],
        [590, 130],
        [490, 130],
        [540, 200],
      ],
      24,
      white,
    ),
  "League of Nations":
    field(white) +
    star(320, 240, 190, "#1a5fb4", { points: 5, inner: 0.809 }) +
    star(320, 240, 150, white) +
    star(320, 240, 110, "#1a5fb4") +
    star(320, 240, 62, white),
  Liberalism_flag: field("#ffd500") + emblem("torch", 320, 240, 330, "#0a57c2", { turn: -45 }),
  "Maori flag":
    rows("#111", "#d5131d") +
    path(
      "M0 206h330q84 0 84-66 0-52-50-52-34 0-34 30 0 22 22 22 16 0 18-14 14 50-30 50-46 0-46-50 0-62 74-62 96 0 96 84 0 58-50 70h226v56H396q-120 0-140 0H0z",
      white,
    ),
  NATO:
    field("#004990") +
    ring(320, 240, 118, 12, white) +
    star(320, 240, 150, white, { points: 4, inner: 0.2 }) +
    polygon(
      [
        [320, 90],
        [320, 240],
        [341, 219],
      ],
      "#7fa8d0",
    ) +
    line("M320 20v50M320 410v50M100 240h50M490 240h50", white, 8),
  polar_bears:
    rows(["#5fb4e0", 5], ["#e9f6fc", 2]) +
    disc(530, 90, 40, "#ffe9a8") +
    emblem("polar-bear", 320, 262, 400, white),
  "Republic of Pirates": field("#111") + emblem("pirate-flag", 320, 240, 400, white),
  "Sami flag":
    rect(0, 0, 232, 480, red) +
    rect(232, 0, 38, 480, "#007a3d") +
    rect(270, 0, 38, 480, "#ffcc00") +
    rect(308, 0, 332, 480, "#0a3f91") +
    within("M0 0h270v480H0z", ring(270, 240, 116, 24, "#0a3f91")) +
    within("M270 0h370v480H270z", ring(270, 240, 116, 24, red)),
  santa_claus:
    field("#c8102e") + disc(320, 240, 190, white) + emblem("santa-claus", 320, 240, 310, "#c8102e"),
  sardines: rows("#1a6fb8", "#58b5e5", "#1a6fb8") + tin,
  Socialist_flag: field("#d5131d") + emblem("rose", 320, 240, 340, white),
  toki_pona:
    field("#1a6fb8") +
    ring(320, 285, 105, 32, "#ffe14d") +
    line("M275 268q0 52 45 52t45-52", "#ffe14d", 28, 'stroke-linecap="round"') +
    line("M320 60v80M190 100l42 62M450 100l-42 62", "#ffe14d", 32, 'stroke-linecap="round"'),
  uk_us_flag:
    within("M0 0h640L0 480z", packagedDrawing("us")) +
    within("M640 0v480H0z", packagedDrawing("gb")) +
    line("M640 0 0 480", white, 12),
  xx:
    field("#dbe1e8") + ring(320, 240, 120, 30, "#94a1b2") + line("M236 324 404 156", "#94a1b2", 30),
  Yellow_Flag: field("#ffde00"),
};
