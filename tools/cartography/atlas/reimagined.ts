import { GameMapType } from "../../../src/protocol/maps";
import type { MapPlan } from "../MapPlan";
import { hills, ridges } from "../noise";
import type { Place } from "../projection";
import { nationList } from "./nationList";
import { distanceBetween, distanceToLine, line } from "./shapes";

/** What the ocean floor does where the sea has become land: its trenches are the mountains. */
const trenches = [
  "142 11, 147 15, 147.5 20, 143.5 25, 142.3 31, 144.5 39, 150 45, 158 50, 163 54.5",
  "164 54, 175 51.5, -170 51.5, -160 53.5, -150 57.5",
  "-72 -42, -72.5 -30, -71.5 -20, -77 -14, -81.5 -5, -80 2",
  "-85 9, -95 14, -105 18.5",
  "-177 -36, -175 -25, -172.5 -16, -178 -13",
  "92 12, 95 4, 100 -4, 107 -9, 116 -11.5, 124 -10",
  "127 11, 126.8 6",
  "-58 16, -61 19, -67 19.7, -74 20",
  "-26 -60, -24.5 -57, -28 -54.5",
  "150 -7, 155 -7, 161 -10.5, 166 -13, 168.5 -20",
  "131 26, 126 24",
].map(line);

/** The ridges in mid-ocean reach nearest to the surface, so they become valleys. */
const ridgeLines = [
  "-18 66, -27 60, -32 52, -28 43, -35 36, -45 25, -45 14, -32 2, -13 0, -13 -15, -14 -30, -12 -45, 0 -53, 20 -52",
  "20 -52, 35 -45, 50 -35, 62 -28, 69 -25, 67 -10, 66 5, 58 12, 48 12.5",
  "69 -25, 80 -38, 100 -49, 120 -50, 140 -50, 160 -58",
  "-175 -60, -145 -56, -120 -52, -112 -35, -112 -20, -105 -5, -103 10, -108 22",
].map(line);

function oceanFloor(longitude: number, latitude: number): number {
  const place: Place = [longitude, latitude];
  const near = (lines: readonly Place[][], reach: number) => {
    const distance = Math.min(...lines.map((path) => distanceToLine(place, path)));
    return Math.exp(-((distance / reach) ** 2));
  };
  const east = longitude / 14;
  const south = latitude / 11;
  const rolling = 700 + 650 * hills(east, south, 5, 12) + 350 * ridges(2 * east, 2 * south, 4, 5);
  return Math.max(30, rolling + 3600 * near(trenches, 330) - 900 * near(ridgeLines, 480));
}

const iceFreeMountains = [
  "168 -71.5, 162 -75, 160 -79, 165 -83, -180 -85.5, -150 -86.3, -110 -86, -70 -84, -45 -82.5",
  "-87 -77, -85 -79.5, -80 -81.5",
  "-58 -63.8, -62 -66.5, -65 -69.5, -66 -72.5, -70 -74.5",
  "-12 -73, 0 -72, 12 -71.7, 25 -72, 35 -71.5",
  "62 -72.5, 60 -75, 66 -78",
  "-145 -76.5, -130 -77, -118 -76.5, -110 -76",
].map(line);

const gamburtsev: Place = [77, -80.5];

/** Ground that lies below the sea once the ice is gone: name, place, kilometres, metres. */
const iceFreeBasins: readonly [place: Place, reach: number, depth: number][] = [
  [[-115, -80], 620, 2100],
  [[-165, -81], 520, 1600],
  [[-100, -77.5], 330, 1500],
  [[-55, -79.5], 430, 1500],
  [[-85, -74.5], 260, 900],
  [[-30, -81.5], 320, 1100],
  [[145, -74], 330, 1250],
  [[148, -70], 230, 900],
  [[117, -69], 300, 1300],
  [[112, -73.5], 300, 1100],
  [[70, -71], 190, 1300],
  [[69, -74.5], 130, 900],
  [[-5, -78.5], 180, 600],
];

function bedrock(longitude: number, latitude: number): number {
  const place: Place = [longitude, latitude];
  const [east, south] = [
    (90 + latitude) * Math.sin((longitude * Math.PI) / 180),
    (90 + latitude) * Math.cos((longitude * Math.PI) / 180),
  ];
  let metres = 620 + 520 * hills(east / 5, south / 5, 6, 31);
  for (const [center, reach, depth] of iceFreeBasins) {
    metres -= depth * Math.exp(-((distanceOnGlobe(place, center) / reach) ** 2));
  }
  for (const range of iceFreeMountains) {
    metres += 2300 * Math.exp(-((polarDistance(place, range) / 115) ** 2));
  }
  metres += 1700 * Math.exp(-((distanceOnGlobe(place, gamburtsev) / 330) ** 2));
  return metres + 500 * (ridges(east / 2.2, south / 2.2, 5, 9) - 0.5);
}
