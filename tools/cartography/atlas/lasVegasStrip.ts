/*
 * Supplies the plan of a city map whose ground heights are computed place by place. `city`
 * measures a place against paths that were turned into space points when the module loaded, and
 * the first test that fits decides: water, boulevard and runways, resorts, main roads, then
 * districts with their lanes. Reordering the tests changes which feature wins where two overlap.
 */
import { GameMapType } from "../../../src/protocol/maps";
import type { MapPlan } from "../MapPlan";
import { hills } from "../noise";
import { nationList } from "./nationList";
import { distanceToPath, inSpace, parsePlaces, pathInSpace } from "./shapes";

/** The boulevard from the airport to downtown. */
const strip = pathInSpace(
  "-115.1722 36.04, -115.1724 36.085, -115.1728 36.11, -115.1722 36.119, -115.166 36.129, -115.157 36.143, -115.147 36.158, -115.1425 36.171, -115.139 36.186",
);

/** The resorts along the Strip. Each has a tower in the middle and low halls around it. */
const resorts = parsePlaces(
  "-115.1768 36.0915, -115.1760 36.0955, -115.1768 36.0990, -115.1685 36.1015, -115.1745 36.1022, -115.1762 36.1050, -115.1695 36.1095, -115.1770 36.1130, -115.1705 36.1125, -115.1690 36.1165, -115.1765 36.1165, -115.1695 36.1212, -115.1750 36.1205, -115.1725 36.1248, -115.1640 36.1265, -115.1660 36.1300, -115.1610 36.1335, -115.1585 36.1360, -115.1520 36.1365, -115.1600 36.1420, -115.1555 36.1474, -115.1468 36.1600, -115.1440 36.1700, -115.1400 36.1725, -115.1465 36.1735, -115.1705 36.0880, -115.1745 36.0830",
).map((place) => [inSpace(place)]);

/**
 * The three stream beds are joined: the second ends at the last point of the first, and the third
 * at its point -115.080 36.130. Move a shared point in both paths, or they come apart.
 */
const waters = [
  { halfWidth: 0.17, path: "-115.1745 36.1128, -115.1738 36.1140" },
  { halfWidth: 0.13, path: "-115.1628 36.1275, -115.1600 36.1300" },
  { halfWidth: 0.16, path: "-115.2010 36.0840, -115.2060 36.0790" },
  { halfWidth: 0.2, path: "-115.1130 36.0600, -115.1070 36.0570" },
  { halfWidth: 0.2, path: "-115.2350 36.1480, -115.2420 36.1530" },
  { halfWidth: 0.18, path: "-115.1050 36.1490, -115.0980 36.1450" },
  // Beds of desert streams.
  {
    halfWidth: 0.055,
    path: "-115.30 36.108, -115.26 36.112, -115.225 36.106, -115.195 36.113, -115.181 36.1185, -115.162 36.1165, -115.140 36.122, -115.110 36.131, -115.080 36.130, -115.03 36.108",
  },
  {
    halfWidth: 0.055,
    path: "-115.30 36.035, -115.25 36.045, -115.21 36.055, -115.18 36.050, -115.14 36.066, -115.11 36.085, -115.075 36.100, -115.03 36.108",
  },
  {
    halfWidth: 0.055,
    path: "-115.30 36.20, -115.24 36.192, -115.19 36.199, -115.14 36.194, -115.10 36.175, -115.07 36.150, -115.080 36.130",
  },
].map(({ halfWidth, path }) => ({ halfWidth, path: pathInSpace(path) }));

const runways = ["-115.171 36.0765, -115.133 36.0850", "-115.158 36.0720, -115.141 36.0980"].map(
  pathInSpace,
);

/** In kilometres. Main roads are one mile apart, and smaller roads an eighth of a mile. */
const mile = 1.609;
/**
 * Origin of the road grid. It lies on the boulevard, so the main road at `east` 0 runs close to
 * the Strip here.
 */
const middle = [-115.1725, 36.1145] as const;

function city(longitude: number, latitude: number): number {
  const point = inSpace([longitude, latitude]);
  // The water test alone uses this shifted place, so banks wander while roads and resorts keep
  // their shape. The factors 60 and 75 make one noise unit about 1.5 km in both directions.
  const bank = inSpace([
    longitude + 0.006 * hills(longitude * 60, latitude * 75, 4, 3),
    latitude + 0.005 * hills(longitude * 60, latitude * 75, 4, 9),
  ]);
  if (waters.some(({ halfWidth, path }) => distanceToPath(bank, path) < halfWidth)) {
    return -1;
  }
  const toStrip = distanceToPath(point, strip);
  if (toStrip < 0.05 || runways.some((runway) => distanceToPath(point, runway) < 0.09)) {
    return 0;
  }
  const tower = Math.min(...resorts.map((resort) => distanceToPath(point, resort)));
  if (tower < 0.24) {
    // Where resorts overlap, the nearest one counts: 0.1 km from one and 0.2 km from another gives
    // 62, not 38.
    return tower < 0.08 ? 95 : tower < 0.15 ? 62 : 38;
  }
  const east = (longitude - middle[0]) * 89.9;
  const south = (latitude - middle[1]) * 111.2;
  // Distance to the nearest multiple of `spacing`, on either side of `middle`: 1.7 km along with a
  // spacing of 1.609 gives 0.091, too far for a main road.
  const toRoad = (along: number, spacing: number) =>
    Math.abs(along - spacing * Math.round(along / spacing));
  if (Math.min(toRoad(east, mile), toRoad(south, mile)) < 0.03) {
    return 2;
  }
  const isLane = Math.min(toRoad(east, mile / 8), toRoad(south, mile / 8)) < 0.014;
  // The last term adds 14 at the Strip and about 5 at 1.2 km. With `hills` at 0, that distance
  // gives 20.2, or 11.2 on a lane.
  const district = 15 + 14 * hills(east / 2.4, south / 2.4, 3, 5) + 14 * Math.exp(-toStrip / 1.2);
  // The floor of 1 keeps low lanes apart from the 0 of the boulevard and the -1 of water.
  return Math.max(1, isLane ? district - 9 : district);
}

/**
 * Charleston repeats its flag because a blank one would take `cn` from Chinatown above it. Keep
 * this in mind when moving rows.
 */
export const lasVegasStrip: MapPlan = {
  map: GameMapType.LasVegasStrip,
  size: [1200, 1400],
  center: [-115.165, 36.119],
  kilometresAcross: 14.5,
  coast: "drawn",
  ground: city,
  relief: { plains: 24, highland: 50, peaks: 100 },
  nations: nationList(`
    Downtown          | Nevada       | -115.147 36.176
    Arts District     |              | -115.157 36.157
    Winchester        |              | -115.125 36.142
    Paradise          |              | -115.14 36.112
    The Strip         |              | -115.179 36.108
    Sunset Park       |              | -115.117 36.068
    Airport           |              | -115.15 36.08
    Enterprise        |              | -115.2 36.065
    Silverado         |              | -115.155 36.058
    Spring Valley     |              | -115.225 36.093
    Chinatown         | cn           | -115.2 36.127
    Charleston        | Nevada       | -115.21 36.162
    West Las Vegas    |              | -115.17 36.186
    North Las Vegas   |              | -115.125 36.185
    Sunrise Manor     |              | -115.095 36.165
    Whitney           |              | -115.1 36.105
  `),
};
