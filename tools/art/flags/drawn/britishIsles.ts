/*
 * Builds SVG markup for flags looked up by name, on a 640 by 480 canvas where later strings paint
 * over earlier ones. The helpers are of two kinds. `crowns` and `harp` paint their own ground and
 * return a whole flag, while `seax`, `martlet` and `redHand` return only a figure and must be
 * added after a ground.
 */
import {
  columns,
  crescent,
  cross,
  disc,
  field,
  line,
  path,
  rect,
  ring,
  saltire,
  shield,
} from "../drawing";
import { emblem, packagedDrawing } from "../emblems";

const gold = "#f6c521";
const red = "#c8102e";
const white = "#fff";

/** A Saxon sword with a notch. Its edge is up, and its point is on the right. */
const seax = (x: number, y: number) =>
  path(`M${x} ${y}h250q34 0 64-34h-110l-22 12-20-12H${x}z`, "#e3e7ea") +
  path(`M${x - 84} ${y - 30}h84v28h-84l-12-14z`, gold) +
  rect(x - 4, y - 44, 14, 56, gold);

/**
 * Only the position varies. Sussex sets three, two and one of these in rows 130 apart, with 180
 * between neighbours and the second row shifted by 90, so size 128 is tied to that spacing.
 */
const martlet = (x: number, y: number) => emblem("sparrow", x, y, 128, gold, { flip: true });

/**
 * The three centres are fixed, with the upper two 120 to each side of the middle at x 320. A
 * larger `size` therefore brings the crowns closer together instead of spreading them.
 */
const crowns = (ground: string, size: number) =>
  field(ground) +
  emblem("queen-crown", 200, 150, size, gold) +
  emblem("queen-crown", 440, 150, size, gold) +
  emblem("queen-crown", 320, 340, size, gold);

/**
 * The ground is part of the result, so anything joined in front of it would be covered.
 */
const harp = (ground: string, metal: string) =>
  field(ground) + emblem("harp", 320, 240, 330, metal, { flip: true });

/**
 * The colour is fixed, so the hand needs a ground that is not red. That is why Ulaid puts it on a
 * white shield over its red cross.
 */
const redHand = (x: number, y: number, size: number) => emblem("palm", x, y, size, red);

/**
 * Gwynedd's rows mix numbers and strings, so TypeScript gives each item the type string | number;
 * `Number` and `String` narrow it without changing the value. The quarter at (320, 240) gets its
 * leopard at (480, 360), its middle. Northumbria has 8 columns of 80, which fill the 640, and the
 * test on `i % 2` swaps the colours between neighbours and between the halves. Both join with an
 * empty string because the default separator would put commas into the markup.
 */
export const britishIsles: Record<string, string> = {
  "1_Airgialla": field("#0b6b3a") + emblem("cavalry", 320, 240, 350, white, { flip: true }),
  "1_Connacht":
    columns(white, "#1d4f9c") +
    emblem("eagle-emblem", 170, 240, 270, "#111") +
    rect(314, 0, 12, 480, "#111") +
    path("M340 292q70-64 130-40l20 46q-70 26-150 40z", white) +
    rect(470, 84, 18, 180, "#dfe5ea") +
    rect(444, 240, 70, 16, gold) +
    path("M470 84l9-26 9 26z", "#dfe5ea") +
    disc(480, 276, 26, "#f0c9a0"),
  "1_Dalriata": field(gold) + emblem("drakkar", 320, 232, 350, "#16213e"),
  "1_Dumnonia": field("#006b3f") + cross("#000", 132) + cross(white, 84),
  "1_Dyfed": field("#111") + cross(gold, 92),
  "1_East Anglia":
    field(white) +
    cross(red, 96) +
    shield(
      [320, 235],
      [200, 230],
      "#0a4da2",
      emblem("queen-crown", 280, 185, 68, gold) +
        emblem("queen-crown", 360, 185, 68, gold) +
        emblem("queen-crown", 320, 270, 68, gold),
      { stroke: white, width: 6 },
    ),
  "1_Essex": field(red) + seax(200, 130) + seax(200, 258) + seax(200, 386),
  "1_Fortriu":
    field("#14406b") +
    crescent(320, 190, 160, white, 180, 0.95, 0.5) +
    line("M170 90 320 400 470 90", "#9fd0e8", 20) +
    path("M150 60l50 30-42 22zM490 60l-50 30 42 22z", "#9fd0e8"),
  "1_Gwent":
    columns("#0a4da2", "#111") +
    emblem("fleur-de-lys", 190, 150, 170, gold) +
    emblem("fleur-de-lys", 450, 150, 170, gold) +
    emblem("fleur-de-lys", 320, 345, 170, gold),
  "1_Gwynedd": [
    [0, 0, gold, red],
    [320, 0, red, gold],
    [0, 240, red, gold],
    [320, 240, gold, red],
  ]
    .map(
      ([x, y, ground, lion]) =>
        rect(Number(x), Number(y), 320, 240, String(ground)) +
        emblem("leopard", Number(x) + 160, Number(y) + 120, 250, String(lion)),
    )
    .join(""),
  "1_Kent": field(red) + emblem("horse", 320, 240, 370, white),
  "1_Laigin": field(white) + emblem("lion-passant", 320, 240, 360, red),
  "1_Mercia": field("#0a3f91") + saltire(gold, 92),
  "1_Munster": crowns("#1a4fa3", 180),
  "1_Northern Ui Neill":
    field(white) +
    redHand(320, 195, 220) +
    path("M0 360q80-36 160 0t160 0 160 0 160 0v120H0z", "#2b6cb0") +
    emblem("salmon", 320, 415, 110, white),
  "1_Northumbria": Array.from(
    { length: 8 },
    (_, i) =>
      rect(i * 80, 0, 80, 240, i % 2 ? gold : red) + rect(i * 80, 240, 80, 240, i % 2 ? red : gold),
  ).join(""),
  "1_Powys": field(gold) + emblem("lion-rampant", 320, 240, 400, red),
  "1_Southern Ui Neill": field("#2c7fc4") + emblem("throne-king", 320, 240, 350, gold),
  "1_Strathclyde":
    field("#0d5c63") + emblem("salmon", 320, 250, 330, "#e3e7ea") + ring(480, 130, 44, 14, gold),
  "1_Sussex":
    field("#0a57a8") +
    [140, 320, 500].map((x) => martlet(x, 110)).join("") +
    [230, 410].map((x) => martlet(x, 240)).join("") +
    martlet(320, 370),
  "1_Ulaid":
    field(gold) + cross(red, 92) + shield([320, 240], [170, 200], white, redHand(320, 235, 130)),
  "1_Wessex": field(red) + emblem("wyvern", 320, 240, 400, gold),
  Leinster: harp("#009a49", gold),
  northern_ireland: packagedDrawing("gb-nir"),
};
