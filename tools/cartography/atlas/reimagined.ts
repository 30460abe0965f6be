/*
 * Computes ground heights for two maps from noise and hand-placed features: one turns the sea
 * floor into land, the other shows Antarctica without its ice. Both height functions turn a place
 * into a space point, weigh its distance to lists of paths with `nearness`, and scale the result
 * by a height in metres. Paths and nation lists are parsed once, when the module loads, so a
 * malformed nation stops the import with an error.
 */
import { GameMapType } from "../../../src/protocol/maps";
import type { MapPlan } from "../MapPlan";
import { hills, ridges } from "../noise";
import { nationList } from "./nationList";
import { distanceToPath, inSpace, pathInSpace, type SpacePoint } from "./shapes";

/** 1 on a path, and falling towards 0 with the distance. At `reach` kilometres it is 0.37. */
function nearness(point: SpacePoint, paths: readonly SpacePoint[][], reach: number): number {
  // With an empty list this stays infinite and the result is 0, so the feature has no effect.
  let nearest = Infinity;
  for (const path of paths) {
    // The nearest path alone counts, so paths that meet don't add up. Segments are straight lines
    // in space and dip below the globe: with ends 2000 km apart, the middle lies about 78 km deep,
    // and a place above it stays a little below 1. Long curves need points in between.
    nearest = Math.min(nearest, distanceToPath(point, path));
  }
  // Squaring makes a broad top and a quick end: 0.78 at half of `reach`, but 0.02 at twice
  // `reach`.
  return Math.exp(-((nearest / reach) ** 2));
}

/** Trenches of the deep sea. On the inverted map, they become mountains. */
const trenches = [
  "142 11, 147 15, 147.5 20, 143.5 25, 142.3 31, 144.5 39, 150 45, 158 50, 163 54.5",
  "164 54, 175 51.5, -170 51.5, -160 53.5, -150 57.5",
  "-75 -42, -73.5 -30, -71.5 -20, -78 -14, -82.5 -5, -81 2",
  "-87 9, -95 13.5, -106 18.5",
  "-177 -36, -174 -25, -172.5 -16, -178 -13",
  "92 12, 94 4, 100 -5, 107 -10, 116 -12, 124 -11",
  "127.5 11, 127.5 6",
  "-58 16, -61 19.5, -67 20, -74 21.5",
  "-26 -61, -23.5 -57, -28 -54",
  "150 -7.5, 155 -8, 161 -11.5, 165 -13, 168 -21",
  "132 27, 127 23.5",
].map(pathInSpace);

/** Ridges in the middle of the oceans. On the inverted map, they become valleys. */
const oceanRidges = [
  "-18 66, -27 60, -32 52, -28 43, -35 36, -45 25, -45 14, -32 2, -13 0, -13 -15, -14 -30, -12 -45, 0 -53, 20 -52, 35 -45, 50 -35, 62 -28, 69 -25, 67 -10, 66 5, 58 12, 48 12.5",
  "69 -25, 80 -38, 100 -49, 120 -50, 140 -50, 160 -58, -175 -60, -145 -56, -120 -52, -112 -35, -112 -20, -105 -5, -103 10, -108 22",
].map(pathInSpace);

function oceanFloor(longitude: number, latitude: number): number {
  // Distances are taken in space, so a trench that crosses the 180 degree meridian, such as from
  // 175 to -170, needs no special case.
  const point = inSpace([longitude, latitude]);
  // One noise unit is 13 degrees of longitude or 11 of latitude. The crests below are sampled
  // twice as densely, for a finer pattern.
  const [east, south] = [longitude / 13, latitude / 11];
  const rolling = hills(east, south, 5, 12);
  const crests = ridges(2 * east, 2 * south, 4, 5);
  // Squaring `crests` keeps the trench mountains sharp: on a trench, 0.5 adds 1300 and 0.9 adds
  // 4212. With `rolling` at 0 and `crests` at 0.5, open sea floor is 600, and the middle of an
  // ocean ridge is 600 - 900 = -300. The floor of 30 lifts that, so valleys stay above zero.
  return Math.max(
    30,
    600 +
      800 * rolling +
      700 * (crests - 0.5) +
      5200 * crests * crests * nearness(point, trenches, 290) -
      900 * nearness(point, oceanRidges, 420),
  );
}

/**
 * Separate from the massif below because `bedrock` gives the two a different reach and height: 120
 * km and 3600 here, 330 km and 2700 there.
 */
const antarcticMountains = [
  "168 -71.5, 162 -75, 160 -79, 165 -83, -180 -85.5, -150 -86.3, -110 -86, -70 -84, -45 -82.5",
  "-87 -77, -85 -79.5, -80 -81.5",
  "-58 -63.8, -62 -66.5, -65 -69.5, -66 -72.5, -70 -74.5",
  "-12 -73, 0 -72, 12 -71.7, 25 -72, 35 -71.5",
  "62 -72.5, 60 -75, 66 -78",
  "-145 -76.5, -130 -77, -118 -76.5, -110 -76",
].map(pathInSpace);
/**
 * A path of one point, in a list because `nearness` takes several paths. It makes a round massif
 * instead of a chain.
 */
const gamburtsev = [pathInSpace("77 -80.5")];

/** Ground far below sea level, under the ice: `reach` in kilometres, `depth` in metres. */
const basins = [
  { center: "-115 -80", reach: 560, depth: 2300 },
  { center: "-165 -81", reach: 480, depth: 1900 },
  { center: "-100 -77.5", reach: 300, depth: 1500 },
  { center: "-55 -79.5", reach: 400, depth: 1800 },
  { center: "-85 -74.5", reach: 250, depth: 1000 },
  { center: "-30 -81.5", reach: 300, depth: 1200 },
  { center: "145 -74", reach: 300, depth: 1300 },
  { center: "148 -70", reach: 220, depth: 1100 },
  { center: "149 -68", reach: 200, depth: 1500 },
  { center: "117 -68.5", reach: 260, depth: 1500 },
  { center: "112 -73.5", reach: 280, depth: 1200 },
  { center: "71 -70", reach: 170, depth: 1500 },
  { center: "69 -74", reach: 130, depth: 1100 },
].map(({ center, ...basin }) => ({ ...basin, path: [pathInSpace(center)] }));

function bedrock(longitude: number, latitude: number): number {
  const point = inSpace([longitude, latitude]);
  // Coordinates in the plane of the equator, in units of 700 km. Unlike longitude and latitude,
  // they have no jump at 180 degrees and don't crowd together at the pole, the centre of this map.
  // They are the same for north and south, so they suit one polar region at a time.
  const [east, south] = [point[0] / 700, point[1] / 700];
  const crests = ridges(5 * east, 5 * south, 5, 9);
  let metres = 500 + 750 * hills(east, south, 6, 31);
  // Each basin has its own reach and depth, and their effects add up: at 149 -68 the ground loses
  // that basin's 1500 and about 380 more from the neighbour at 148 -70.
  for (const { path, reach, depth } of basins) {
    metres -= depth * nearness(point, path, reach);
  }
  // Both mountain terms are multiplied by `crests`, which breaks a chain into peaks and gaps. On a
  // chain away from the basins, with `hills` at 0, `crests` of 0.5 gives 500 + 0 + 1800 = 2300,
  // and 0.8 gives 500 + 180 + 2880 = 3560, above the `peaks` of 3400. Unlike `oceanFloor`, this
  // has no lower limit, so basins can go below zero.
  return (
    metres +
    600 * (crests - 0.5) +
    3600 * crests * nearness(point, antarcticMountains, 120) +
    2700 * crests * nearness(point, gamburtsev, 330)
  );
}

/** Maps of real places with invented changes. */
export const reimaginedMaps: readonly MapPlan[] = [
  {
    map: GameMapType.WorldInverted,
    size: [2000, 1000],
    center: [10.5, 24.3],
    kilometresAcross: 40030,
    world: true,
    coast: "inverted",
    ground: oceanFloor,
    nations: nationList(`
      North Atlantic    | gb                  | -40 45
      Sargasso          | Republic of Pirates | -60 29
      Gulf Stream       | USA 1776            | -66 38
      Canaries          | ic                  | -25 27
      Iberian Abyss     | pt                  | -18 40
      Iceland Basin     | is                  | -22 59
      Labrador Sea      | gl                  | -53 57
      Norwegian Sea     | no                  | 2 68
      Barents Sea       | ru                  | 40 74
      Caribbean         | cu                  | -73 15
      Gulf of Mexico    | mx                  | -90 25.5
      Equator           | br                  | -25 4
      Guinea            | gh                  | -5 0
      Angola Basin      | ao                  | 2 -15
      Brazil Basin      | br                  | -25 -18
      Argentine Basin   | ar                  | -48 -42
      Cape Basin        | za                  | 5 -35
      Agulhas           | za                  | 30 -40
      Saint Helena      | sh-hl               | -12 -25
      Mozambique Channel | mz                 | 41 -21
      Mascarene         | mu                  | 57 -13
      Arabian Sea       | om                  | 63 15
      Bay of Bengal     | bd                  | 88 13
      Maldives          | mv                  | 74 0
      Ninety East       | in                  | 86 -14
      Kerguelen         | tf                  | 70 -45
      Crozet            | fr                  | 50 -44
      Wharton Basin     | au                  | 100 -20
      Perth Abyss       | au                  | 105 -36
      Great Bight       | au                  | 130 -42
      Tasman Sea        | nz                  | 160 -37
      Coral Sea         | au                  | 157 -17
      Philippine Sea    | ph                  | 133 18
      South China Sea   | cn                  | 114 14
      Mariana           | mp                  | 153 15
      Sea of Okhotsk    | Siberia             | 149 54
      Bering Sea        | Alaska              | 178 57
      Kuroshio          | jp                  | 152 34
      Emperor Seamounts | Empire of Japan1    | 170 42
      Micronesia        | fm                  | 155 4
      Hawaii            | Hawaii              | -165 25
      Gulf of Alaska    | Alaska              | -145 52
      California Deep   | California          | -133 33
      Clipperton        | fr                  | -115 8
      Galapagos         | galapagos           | -95 -5
      Kiribati          | ki                  | -160 0
      Polynesia         | pf                  | -142 -18
      Tonga             | to                  | -165 -25
      Fiji              | fj                  | 173 -25
      Easter Island     | cl                  | -105 -30
      Juan Fernandez    | cl                  | -85 -35
      Chatham           | Maori flag          | -165 -45
      Roaring Forties   | Cthulhu Republic    | -130 -47
      Mornington Abyss  | cl                  | -90 -52
      Point Nemo        | Cthulhu Republic    | -118 -38
      Peru Basin        | pe                  | -90 -18
      Mediterranean     | SPQR                | 18 35
    `),
  },
  {
    map: GameMapType.DeglaciatedAntarctica,
    size: [1500, 1300],
    center: [0, -90],
    kilometresAcross: 5950,
    ground: bedrock,
    relief: { plains: 550, highland: 1350, peaks: 3400 },
    nations: nationList(`
      Graham Land       | Capybara            | -64 -67
      Palmer Land       | ar                  | -67 -72.5
      Ellsworth         | cl                  | -86 -79
      Marie Byrd Land   | frost_giant         | -125 -77
      Edward Land       | nz                  | -147 -77
      Horlick           | us                  | -120 -85.8
      Queen Maud Range  | us                  | -165 -86
      Ross              | Kiwi                | 163 -78
      Victoria Land     | it                  | 161 -73.5
      Oates Land        | ru                  | 160 -70
      Adelie Land       | fr                  | 137 -68
      Wilkes Land       | au                  | 128 -71
      Concordia         | baguette            | 124 -76.5
      Knox Coast        | au                  | 104 -68
      Vostok            | ussr                | 102 -78
      Davis             | au                  | 84 -69.5
      Princess Elizabeth | gb                 | 82 -74
      Gamburtsev        | cn                  | 78 -80.5
      Mawson            | au                  | 62 -69
      Prince Charles    | no                  | 61 -73.5
      Enderby Land      | ru                  | 50 -68.5
      Dome Fuji         | jp                  | 42 -76
      Showa             | Empire of Japan1    | 37 -71
      Sor Rondane       | Wallonia            | 24 -73
      Queen Maud Land   | no                  | 8 -73
      Troll             | frost_giant         | 0 -75.5
      Neumayer          | de                  | -10 -73.5
      Inaccessibility   | ussr                | 55 -82
      South Pole        | aq                  | 30 -88
      Pensacola         | us                  | -50 -83.8
    `),
  },
];
