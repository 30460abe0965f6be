/*
 * Holds the shapes of the icons as lists of strokes on a 24 by 24 square whose middle is (12, 12).
 * The helpers at the top compute path strings for shapes with repeated parts, and solid, line,
 * hole and gap turn paths into strokes. The order in a list matters, since a hole or gap removes
 * only from strokes before it, and a later stroke can fill the space again. The table is plain
 * data that is computed once at loading; toSvg in ./Glyph turns an entry into a picture.
 */
import { circle, crossedOut, type Glyph, gap, hole, line, solid } from "./Glyph";

/** A star, whose corners lie on an outer and an inner circle by turns. */
function star(points: number, outer: number, inner: number, turn = 0): string {
  // Two corners for each point: even indexes lie on the outer circle and odd ones on the inner
  // circle. With 9 points there are 18 corners, 20 degrees apart.
  const corners = Array.from({ length: points * 2 }, (_, index) => {
    // Subtracting a quarter turn puts corner 0 straight above the middle. `turn` is counted in
    // steps between corners, so 1 moves the star by half the distance between two points.
    const angle = (Math.PI * (index + turn)) / points - Math.PI / 2;
    const reach = index % 2 ? inner : outer;
    return `${(12 + reach * Math.cos(angle)).toFixed(2)} ${(12 + reach * Math.sin(angle)).toFixed(2)}`;
  });
  return `M${corners.join("L")}z`;
}

/**
 * The outline of a gear wheel as one closed path, with four corners for each tooth: foot, tip,
 * tip, foot. The shares are parts of the distance between two teeth. With 8 teeth that distance is
 * 45 degrees, so a tip is 16.2 degrees wide, a foot 27, and 18 degrees remain between two feet.
 * The corners must stay in rising order of angle, or the outline would cross itself.
 */
function cog(teeth: number): string {
  const corners: string[] = [];
  for (let tooth = 0; tooth < teeth; tooth++) {
    for (const [share, reach] of [
      [-0.3, 6.3],
      [-0.18, 8.6],
      [0.18, 8.6],
      [0.3, 6.3],
    ]) {
      // Measured clockwise from the top, hence sine for x and minus cosine for y. Tooth 0 points
      // straight up.
      const angle = ((tooth + share) / teeth) * Math.PI * 2;
      corners.push(
        `${(12 + reach * Math.sin(angle)).toFixed(2)} ${(12 - reach * Math.cos(angle)).toFixed(2)}`,
      );
    }
  }
  return `M${corners.join("L")}z`;
}

/**
 * The open hand and the sleeve are shared by giveGold and giveTroops, so a change here moves both
 * icons. What is given is drawn above y 11, clear of the hand.
 */
const palm = solid("M7.5 15.2l3.4-1.2 3.8 1.9L20 13.7l.8 1.2-6.5 5H7.5z");
const sleeve = line("M3.7 14.6v5.4");
/**
 * Only a path and not yet a stroke, because leaderboard fills it and leaderboardOutline draws it
 * as a line.
 */
const podium = "M4 19.5v-6.2h5V4.8h6v5h5v9.7z";
/**
 * Two arrows in opposite directions. stopTrade has its own copy with shorter shafts: the upper one
 * starts at 10.5 and not at 4, to the right of the place where the diagonal bar crosses it, so no
 * piece is left on the other side. Keep the arrowheads of both in step.
 */
const startTrade: Glyph = [
  line("M4 8.2h14.5M15 4.2l4.2 4-4.2 4"),
  line("M20 16H5.5M9 12l-4.2 4L9 20"),
];

/** One of the three blades of the radiation symbol. */
function blade(index: number): string {
  // Gives a corner as path text, in degrees clockwise from the top. Each index turns the blade by
  // 120 degrees, so blade 1 is centred on 120 and blade 2 on 240.
  const corner = (degrees: number, reach: number) => {
    const angle = ((degrees + index * 120) / 180) * Math.PI;
    return `${(12 + reach * Math.sin(angle)).toFixed(2)} ${(12 - reach * Math.cos(angle)).toFixed(2)}`;
  };
  // The outer edge is an arc around the middle, so its radius has to equal the reach of 8.6 of its
  // two ends. It covers 58 degrees, less than half a circle, so the large-arc flag is 0. The inner
  // edge is the straight line that closes the path.
  return `M${corner(-24, 4.8)}L${corner(-29, 8.6)}A8.6 8.6 0 0 1 ${corner(29, 8.6)}L${corner(24, 4.8)}z`;
}

/**
 * Strokes of length 0.1 are dots: the line ends are round, so the gap "M12 7.3v.1" of width 3 cuts
 * a dot about 3 units wide. To set a part apart from what lies behind it, cut a larger shape first
 * and then draw the part. In cursorPrice a hole of radius 6.2 is followed by a disc of 3.8, which
 * solid enlarges by icon.radius, and the rest stays clear as a ring. In crossedSwords the wide gap
 * must stand between the two blades, or they would merge. `satisfies` checks the entries and keeps
 * their exact names as the key type.
 */
export const glyphs = {
  anchor: [
    line(circle(12, 5.4, 2)),
    line("M12 8v12.3M8.3 11.2h7.4"),
    line("M3.8 13.6c.6 4 3.8 6.7 8.2 6.7s7.6-2.7 8.2-6.7"),
  ],
  arrowBack: [line("M20 12H4.5M11 5l-7 7 7 7")],
  battleship: [
    solid("M3 16.2h18l-2.2 3.6H5.6z"),
    solid("M9.3 12.6V10h5.4v2.6z"),
    line("M12 8.5V4.2M3.4 12.8h3M20.6 12.8h-3"),
  ],
  boat: [solid("M3.4 17h17.2l-2.6 3.2H6z"), solid("M12.8 3.8v9.4h6.6z"), solid("M9 7.4v5.8H5z")],
  burst: [solid(star(9, 9.2, 5)), hole(star(9, 3.6, 2))],
  chat: [
    solid("M3.7 4.8h16.6v10.9h-8.6l-4.2 4v-4H3.7z"),
    hole(circle(7.8, 10.3, 1.4)),
    hole(circle(12, 10.3, 1.4)),
    hole(circle(16.2, 10.3, 1.4)),
  ],
  city: [
    solid("M3.6 20.2v-9h3.2v9z"),
    solid("M10.2 20.2V4.2h3.6v16z"),
    solid("M17.2 20.2V8.6h3.2v11.6z"),
    gap("M12 7.5v.1M12 11.5v.1M12 15.5v.1", 2.2),
  ],
  coin: [solid(circle(12, 12, 8.6)), gap(circle(12, 12, 6.2), 1.4), gap("M12 9.4v5.2", 2.4)],
  crown: [solid("M4.2 19L3 7.4l5 4L12 4.4l4 7 5-4L19.8 19z"), gap("M4.5 15.9h15", 1.6)],
  crossedSwords: [
    solid("M3.6 3.6l.6 3.2 9.6 9.6 2.6-2.6-9.6-9.6z"),
    line("M17.9 13.1l-4.8 4.8M16 16l3.9 3.9"),
    gap("M19.4 4.6L9 15", 7),
    solid("M20.4 3.6l-.6 3.2-9.6 9.6-2.6-2.6 9.6-9.6z"),
    gap("M6.1 13.1l4.8 4.8", 5),
    line("M6.1 13.1l4.8 4.8M8 16l-3.9 3.9"),
  ],
  cursorPrice: [
    solid("M4 3.8l4.6 13 2.3-5.3 5.6-2z"),
    hole(circle(17, 17, 6.2)),
    solid(circle(17, 17, 3.8)),
    gap("M17 15.8v2.4", 1.8),
  ],
  envelope: [solid("M3.2 5.8h17.6v12.4H3.2z"), gap("M2.6 6.4L12 13.2l9.4-6.8", 2)],
  exit: [line("M12.5 4H4.5v16h8"), line("M10 12h10.2M16 7.2l4.6 4.8-4.6 4.8")],
  factory: [
    solid("M3.6 20V4.6h2.8v7.6l5-3.4v3.4l5-3.4v3.4l4-2.8V20z"),
    gap("M7.6 16.4h.1M12 16.4h.1M16.4 16.4h.1", 2.4),
  ],
  fastForward: [solid("M3.6 5.8l7.2 6.2-7.2 6.2z"), solid("M13 5.8l7.2 6.2-7.2 6.2z")],
  giveGold: [palm, sleeve, solid(circle(13.5, 7.4, 3.8)), gap("M13.5 6.2v2.4", 1.8)],
  giveTroops: [
    palm,
    sleeve,
    solid("M9.2 7.2a4.3 4.3 0 0 1 8.6 0z"),
    solid("M11.2 10.4h4.6v.5h-4.6z"),
  ],
  hammer: [line("M4.6 19.4l7.9-7.9"), solid("M9.6 6.3l2.8-2.8c3.2 0 5.4 1.5 8 5.6l-2.7 5.1z")],
  handshake: [
    line("M2.2 7v7.2M21.8 7v7.2"),
    solid("M5.6 7.6l4-.8 2.4.8 2.4-.8 4 .8v5.6l-1.6.8-3.2 3.2-2 .4-4.4-3.6-1.6-.8z"),
    gap("M12.6 7L8.8 10.2c-.9 1.5.8 2.9 2.2 2l2.6-1.8 4.6 4.2", 1.5),
    gap("M13.6 14l1.9 1.9", 1.3),
  ],
  info: [solid(circle(12, 12, 8.8)), gap("M12 11.4v5.2", 2.6), gap("M12 7.3v.1", 3)],
  launcher: [
    solid("M3.6 13.2l7-7.8 2.2-.8-.5 2.3-6.8 8z"),
    solid("M11.2 13.8l5.8-6.5 2.2-.8-.5 2.3-5.6 6.7z"),
    line("M3.8 19.8h16.4"),
  ],
  leaderboard: [solid(podium), gap("M9.5 13.5v7M14.5 10.5v10", 1.5)],
  leaderboardOutline: [line(podium)],
  lock: [
    line("M7.6 10V7.4a4.4 4.4 0 0 1 8.8 0V10"),
    solid("M5 11.4h14v8.8H5z"),
    gap("M12 14.8v2", 2.6),
  ],
  medal: [
    solid("M5.4 3.4h3.2L12 8.6l3.4-5.2h3.2l-4.2 8H9.6z"),
    hole(circle(12, 15.4, 7)),
    solid(circle(12, 15.4, 4.6)),
    hole(circle(12, 15.4, 1.9)),
  ],
  megaphone: [
    solid("M3.6 9.6v4.2h3.6l8 4.4V5.2l-8 4.4z"),
    line("M19.6 8.8v5.8"),
    line("M7.8 16.5l1.2 4h2.2"),
  ],
  missiles: [
    solid("M10.4 20V7.6L12 3.6l1.6 4V20z"),
    solid("M3.8 20v-7.4l1.2-3 1.2 3V20z"),
    solid("M17.8 20v-7.4l1.2-3 1.2 3V20z"),
  ],
  moon: [solid("M20.2 14.6A8.7 8.7 0 1 1 9.4 3.8a7.2 7.2 0 0 0 10.8 10.8z")],
  mouse: [solid("M6 9.8a6 6 0 0 1 12 0v4.4a6 6 0 0 1-12 0z"), gap("M12 7v3.6", 2.2)],
  mushroomCloud: [
    solid(
      "M7 11.4a3.3 3.3 0 0 1-1.9-5.9 3.6 3.6 0 0 1 3.7-2 5 5 0 0 1 6.4 0 3.6 3.6 0 0 1 3.7 2 3.3 3.3 0 0 1-1.9 5.9z",
    ),
    solid("M11 12h2v4.4l2.6 3.6H8.4l2.6-3.6z"),
    gap("M6.8 14.4h10.4", 4.6),
    line("M8 14.7h8"),
    line("M4 19.8h16"),
  ],
  music: [
    line("M8.8 17.4V5.8l11-2.2v11.6"),
    solid(circle(6.4, 17.8, 2.2)),
    solid(circle(17.4, 15.6, 2.2)),
  ],
  ninja: [
    solid(circle(11.4, 12, 8)),
    hole("M4.6 9.2h13.6a1.9 1.9 0 0 1 0 5.2H4.6a1.9 1.9 0 0 1 0-5.2z"),
    line("M8.2 11.6l1.6.6M14.6 11.6l-1.6.6"),
    line("M20 4.8l1.4 4.2"),
  ],
  pause: [solid("M6 5h3v14H6z"), solid("M15 5h3v14h-3z")],
  play: [solid("M6.8 4.2L19.4 12 6.8 19.8z")],
  profile: [solid(circle(12, 7.6, 3.6)), solid("M4.6 20.2a7.4 6 0 0 1 14.8 0z")],
  question: [line("M7.6 8.2a4.5 4.5 0 1 1 6.3 4.1c-1.2.6-1.9 1.2-1.9 2.7"), line("M12 20v.1")],
  settings: [solid(cog(8)), hole(circle(12, 12, 3.2))],
  shield: [
    solid("M12 3.4l7.8 2.5v5.7c0 4.3-2.8 7.4-7.8 9.2-5-1.8-7.8-4.9-7.8-9.2V5.9z"),
    hole("M12.9 5.6l5 1.7v4h-5zM11.1 12.9v5.6c-2.6-1.2-4.3-3-4.7-5.6z"),
  ],
  silo: [solid("M10.2 15.4V7.6L12 3.6l1.8 4v7.8z"), line("M7 15.6H3.8v4.2h16.4v-4.2H17")],
  siren: [
    solid("M7 15.6v-3.8a5 5 0 0 1 10 0v3.8z"),
    line("M4.4 20h15.2"),
    line("M12 2.6v.9M3.8 6.2l.7.6M20.2 6.2l-.7.6"),
  ],
  smile: [
    solid(circle(12, 12, 8.8)),
    gap("M8.7 9.3v.8M15.3 9.3v.8", 2.5),
    gap("M7.6 14.2c2.2 3 6.6 3 8.8 0", 2),
  ],
  soldier: [
    solid("M4.8 11.4a7.2 7.2 0 0 1 14.4 0z"),
    line("M3.8 12.4h16.4"),
    gap("M3 14.6h18", 1.6),
    solid("M8 16.4h8c-.4 2.6-2 4.2-4 4.2s-3.6-1.6-4-4.2z"),
  ],
  startTrade,
  stopTrade: crossedOut([
    line("M10.5 8.2h8M15 4.2l4.2 4-4.2 4"),
    line("M13.5 16h-8M9 12l-4.2 4L9 20"),
  ]),
  sword: [
    solid("M20.4 3.6l-.8 4.2-8.7 8.7-3.4-3.4 8.7-8.7z"),
    gap("M5.4 11l7.6 7.6", 1.4),
    line("M5 12.6l6.4 6.4M7.4 16.6l-3.6 3.6"),
  ],
  target: [
    line(circle(12, 12, 6.4)),
    line("M12 2.8v4.6M12 16.6v4.6M2.8 12h4.6M16.6 12h4.6"),
    line("M12 12v.1"),
  ],
  team: [
    solid(circle(12, 7.6, 2.6)),
    solid("M7.2 19.2v-1.4a4.8 4.8 0 0 1 9.6 0v1.4z"),
    solid(circle(4.8, 9.6, 1.2)),
    solid(circle(19.2, 9.6, 1.2)),
    line("M3.2 17.6c0-1.6.4-2.6 1.2-3.2M20.8 17.6c0-1.6-.4-2.6-1.2-3.2"),
  ],
  teamOutline: [
    line(circle(12, 7.4, 2.8)),
    line("M6.6 19.6v-.8a5.4 5.4 0 0 1 10.8 0v.8"),
    line("M4.6 9.6v.1M19.4 9.6v.1"),
    line("M2.8 17.2c0-1.4.3-2.3.9-3M21.2 17.2c0-1.4-.3-2.3-.9-3"),
  ],
  traitor: [
    solid(
      "M4.4 3.6c.6 1.9 1.7 3 3.2 3.6a9 9 0 0 1 8.8 0c1.5-.6 2.6-1.7 3.2-3.6 1.3 2.6 1.3 5.4.4 7.6.9 5.4-3.2 9.2-8 9.2s-8.9-3.8-8-9.2c-.9-2.2-.9-5 .4-7.6z",
    ),
    gap("M7.7 11l2.6 1.5M16.3 11l-2.6 1.5", 2.2),
    gap("M8.4 15.8c2.2 1.9 5 1.9 7.2 0", 1.8),
  ],
  trefoil: [solid(blade(0)), solid(blade(1)), solid(blade(2)), solid(circle(12, 12, 1))],
  tree: [solid("M12 3.4l4.6 6H7.4z"), solid("M12 7.6l7 9H5z"), line("M12 17v3.6")],
  trophy: [
    solid("M7.4 4h9.2v5.4a4.6 4.6 0 0 1-9.2 0z"),
    line("M6.4 5.6H3.4c0 3 1 5 3.6 5.6M17.6 5.6h3c0 3-1 5-3.6 5.6"),
    line("M12 14v5M8 20h8"),
  ],
  unplugged: crossedOut([
    line("M3.4 9.4a12.4 12.4 0 0 1 17.2 0M7 13.8a7.2 7.2 0 0 1 10 0"),
    line("M12 18.6v.1"),
  ]),
  x: [line("M5.4 5.4l13.2 13.2M18.6 5.4L5.4 18.6")],
} satisfies Record<string, Glyph>;
