/*
 * Moves today's continents back to where they lay in Pangaea and grows a natural world from them.
 * Places go through the rotations in two directions: `on` carries a place of today forward to a
 * map position for the nations, while joinPlates takes each map position back through globeAt and
 * the inverse of every plate's rotation to look it up on today's coasts. The resulting fields of
 * land and collisions then steer the coast and uplift that growWorld receives.
 */
import { Coastline } from "../craft/Coastline";
import type { Drawing } from "../craft/Drawing";
import { signedDistance } from "../craft/distance";
import { Field } from "../craft/Field";
import { Noise } from "../craft/Noise";
import { type NationPlan, placeNations } from "../craft/nations";
import { growWorld } from "../craft/natural";
import { ringsOf } from "../craft/outlines";
import { clamp, filled, type Point, smoothStep } from "../craft/shapes";
import continents from "../data/continents.json";

const width = 1440;
const height = 1500;
const earth = 468;
/**
 * The place at the centre of the projection and the tile where it is drawn. `on` and globeAt must
 * both use it, or nations would drift away from their land.
 */
const middle = { latitude: 15, longitude: 8, x: 660, y: 862 };

type Vector = readonly [x: number, y: number, z: number];
/**
 * The rows of a matrix. Multiplying by the rows rotates a vector forward; multiplying by the
 * columns undoes it, because the inverse of a rotation is its transpose.
 */
type Rotation = readonly [Vector, Vector, Vector];

const radian = Math.PI / 180;

/**
 * Takes degrees and returns a vector of length 1, with z towards the north pole and x towards
 * latitude 0, longitude 0.
 */
function vector(latitude: number, longitude: number): Vector {
  const [a, b] = [latitude * radian, longitude * radian];
  return [Math.cos(a) * Math.cos(b), Math.cos(a) * Math.sin(b), Math.sin(a)];
}

/** A rotation of the globe around the axis through this place. */
function rotate(latitude: number, longitude: number, degrees: number): Rotation {
  // The formula below needs an axis of length 1, which `vector` provides. Positive degrees turn
  // counterclockwise seen from above the axis: rotate(90, 0, 90) moves longitude 0 to 90 east.
  const [x, y, z] = vector(latitude, longitude);
  const c = Math.cos(degrees * radian);
  const s = Math.sin(degrees * radian);
  const t = 1 - c;
  return [
    [t * x * x + c, t * x * y - s * z, t * x * z + s * y],
    [t * x * y + s * z, t * y * y + c, t * y * z - s * x],
    [t * x * z - s * y, t * y * z + s * x, t * z * z + c],
  ];
}

function dot(a: Vector, b: Vector): number {
  return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}

function column(m: Rotation, i: 0 | 1 | 2): Vector {
  return [m[0][i], m[1][i], m[2][i]];
}

/**
 * The matrix product second times first, so `first` acts on a place before `second`. Swapping them
 * gives a different rotation.
 */
function combine(second: Rotation, first: Rotation): Rotation {
  const row = (r: Vector): Vector => [
    dot(r, column(first, 0)),
    dot(r, column(first, 1)),
    dot(r, column(first, 2)),
  ];
  return [row(second[0]), row(second[1]), row(second[2])];
}

/** Rotations from today's place to that of 200 million years ago. Africa does not move. */
const northAmerica = rotate(64.3, -14.7, 78);
const antarctica = rotate(10.5, 148.8, -58.2);
/**
 * Greenland and Eurasia are first moved relative to North America and then carried along with it,
 * as Australia is with Antarctica. A change to either of those two shared rotations therefore
 * moves the plates that depend on it too.
 */
const plates = {
  africa: rotate(0, 0, 0),
  northAmerica,
  greenland: combine(northAmerica, rotate(67.5, -118.5, -13.8)),
  eurasia: combine(northAmerica, rotate(78.6, 161.9, -31)),
  southAmerica: rotate(50, -32.5, 55.1),
  antarctica,
  australia: combine(antarctica, rotate(-2, 38.9, -31.5)),
  madagascar: rotate(14.8, 137.5, -15.4),
  india: rotate(28, 41, -58),
} as const;
type Plate = keyof typeof plates;
const plateNames = Object.keys(plates) as Plate[];

/** The plate below a place of today. The borders between the plates are simplified. */
function plateAt(latitude: number, longitude: number): Plate {
  // The first match wins, so the order matters: South America has to be tested before North
  // America, whose range of longitudes includes it. Whatever no test claims is Eurasia, including
  // places west of -169 degrees and north of -60.
  const [lat, lon] = [latitude, longitude];
  if (lat < -60) return "antarctica";
  if (lat < 0 && lon > 110 && (lat < -9.5 || lon > 130)) return "australia";
  if (lat < -11 && lat > -27 && lon > 42.5 && lon < 52) return "madagascar";
  // North of 76 degrees the western border shifts east by 2.2 degrees per degree of latitude: at
  // 80 it is -73 + 8.8 = -64.2.
  if (lat > 59 && lat < 84 && lon > -73 + Math.max(0, lat - 76) * 2.2 && lon < -11) {
    return lon < -60 && lat < 75 ? "northAmerica" : "greenland";
  }
  if (lat < 12.6 && lon > -82 && lon < -34 && (lat < 7.3 || lon > -77.3)) return "southAmerica";
  if (lon < -30 && lon > -169) return "northAmerica";
  if (lat > 4 && lat < Math.min(35, 34 - (lon - 74) * 0.45) && lon > 66 && lon < 93) return "india";
  const mediterranean = lon < 12 ? 36 : lon < 36 ? 33.5 : 37;
  // The second limit slopes down to the east and divides Arabia from Persia. At longitude 45 it is
  // 34.75, so latitude 24 is Africa; at 55 it is 27.25, so latitude 33 is Eurasia.
  if (lon > -20 && lon < 60 && lat < Math.min(mediterranean, 37 - (lon - 42) * 0.75)) {
    return "africa";
  }
  return "eurasia";
}

/** The position of today's place on the map of Pangaea. */
function on(latitude: number, longitude: number): Point {
  const today = vector(latitude, longitude);
  const rotation = plates[plateAt(latitude, longitude)];
  const [x, y, z]: Vector = [
    dot(rotation[0], today),
    dot(rotation[1], today),
    dot(rotation[2], today),
  ];
  const lat = Math.asin(z);
  const lon = Math.atan2(y, x) - middle.longitude * radian;
  const home = middle.latitude * radian;
  const cosine = Math.sin(home) * Math.sin(lat) + Math.cos(home) * Math.cos(lat) * Math.cos(lon);
  // The scale is `earth` at the centre and grows outwards; 90 degrees away it is 468 * 1.414 =
  // 662. It has no finite value for the point opposite the centre, where 1 + cosine is 0.
  const scale = earth * Math.sqrt(2 / (1 + cosine));
  return [
    middle.x + scale * Math.cos(lat) * Math.sin(lon),
    middle.y -
      scale * (Math.cos(home) * Math.sin(lat) - Math.sin(home) * Math.cos(lat) * Math.cos(lon)),
  ];
}

/** The place on the old globe that a tile shows. The projection keeps the sizes of areas. */
function globeAt(x: number, y: number): Vector {
  const east = (x - middle.x) / earth;
  const north = (middle.y - y) / earth;
  // Corners of the map lie beyond the edge of the globe, where reach / 2 would exceed 1 and asin
  // would give NaN. The top right corner has a reach of 2.48 before the limit.
  const reach = Math.min(1.999, Math.hypot(east, north));
  const angle = 2 * Math.asin(reach / 2);
  const s = Math.sin(angle);
  const c = Math.cos(angle);
  const home = middle.latitude * radian;
  const latitude = Math.asin(
    c * Math.sin(home) + (reach > 0 ? (north * s * Math.cos(home)) / reach : 0),
  );
  const longitude = Math.atan2(east * s, reach * c * Math.cos(home) - north * s * Math.sin(home));
  return vector(latitude / radian, middle.longitude + longitude / radian);
}

/**
 * The grid of today's coasts starts at longitude -180 and latitude 90. Longitude 10, latitude 50
 * is column 760, row 160.
 */
const cellsPerDegree = 4;

/** The distance to today's coasts, in cells. */
function todaysCoasts(): Field {
  // Rings that cross the date line leave the grid, so each is drawn twice, 360 degrees apart.
  const outlines = ringsOf(continents).flatMap((ring) =>
    [180, -180].map((shift) =>
      ring.map(
        ([longitude, latitude]): Point => [
          (longitude + shift) * cellsPerDegree,
          (90 - latitude) * cellsPerDegree,
        ],
      ),
    ),
  );
  return signedDistance(
    360 * cellsPerDegree,
    180 * cellsPerDegree,
    filled(360 * cellsPerDegree, 180 * cellsPerDegree, outlines),
  );
}

interface Supercontinent {
  /** The distance to the coast in degrees, positive on land. Gaps between the plates are closed. */
  land: Field;
  /** 1 where two plates collided. */
  collisions: Field;
}

function joinPlates(): Supercontinent {
  const coasts = todaysCoasts();
  // The fields have half the resolution of the map. drawPangaea divides its positions by a literal
  // 2 to read them, so both must change together.
  const shrink = 2;
  const land = new Field(width / shrink, height / shrink);
  const collisions = new Field(width / shrink, height / shrink);
  for (let row = 0, at = 0; row < land.height; row++) {
    for (let cell = 0; cell < land.width; cell++, at++) {
      const place = globeAt(cell * shrink, row * shrink);
      // The best and second best distance to a coast among the plates, in degrees. The start of -9
      // stands for a plate that is far away.
      let first = -9;
      let second = -9;
      for (const name of plateNames) {
        const rotation = plates[name];
        // The columns undo the plate's rotation: this is where the tile would lie today if it
        // belonged to this plate.
        const today: Vector = [
          dot(column(rotation, 0), place),
          dot(column(rotation, 1), place),
          dot(column(rotation, 2), place),
        ];
        // Rounding can push the value slightly past 1, for which asin gives NaN.
        const latitude = Math.asin(clamp(today[2], -1, 1)) / radian;
        const longitude = Math.atan2(today[1], today[0]) / radian;
        const inland =
          coasts.at((longitude + 180) * cellsPerDegree, (90 - latitude) * cellsPerDegree) /
          cellsPerDegree;
        // Degrees of longitude get shorter towards the poles, so distances at sea are reduced: -4
        // at latitude 60 becomes -2. The lower bound of 0.3 keeps them from vanishing at the pole.
        const reach = inland * Math.max(0.3, inland < 0 ? Math.cos(latitude * radian) : 1);
        // A tile counts only if the place found belongs to the plate that was turned back.
        // Otherwise, each plate would bring its neighbours' land along.
        if (plateAt(latitude, longitude) === name && reach > second) {
          // `second` must be set before `first`, since it takes over the old best. With 2 and -1,
          // a reach of 4 gives 4 and 2; a reach of 1 gives 2 and 1.
          second = Math.min(first, reach);
          first = Math.max(first, reach);
        }
      }
      // Closes gaps: a tile 2 degrees off two coasts gets -4 / 2 + 2.2 = 0.2 and becomes land.
      // With a single plate at -1, the other stays at -9 and the tile remains sea. The caps limit
      // what the joint can add to 5.2.
      const joint = Math.min(first, 3) + Math.min(second, 3);
      land.values[at] = Math.max(first, joint / 2 + 2.2);
      collisions.values[at] = smoothStep(second, -3.5, 0.5);
    }
  }
  return { land: land.blurred(1), collisions: collisions.blurred(5) };
}

/**
 * `on` runs while the module loads, so the plates and constants it reads must be declared above
 * this list.
 */
const nationPlans: readonly NationPlan[] = [
  ["United States", "us", on(39, -98)],
  ["Canada", "ca", on(54, -106)],
  ["Quebec", "Quebec", on(51, -72)],
  ["Mexico", "mx", on(24, -103)],
  ["Alaska", "Alaska", on(65, -152)],
  ["Greenland", "gl", on(71, -42)],
  ["Great Britain", "gb", on(52.5, -1.5)],
  ["France", "fr", on(47, 2)],
  ["Spain", "es", on(40, -4)],
  ["Germany", "de", on(51, 10)],
  ["Sweden", "se", on(62, 15)],
  ["Poland", "pl", on(52, 20)],
  ["Ukraine", "ua", on(49, 32)],
  ["Russia", "ru", on(57, 45)],
  ["Siberia", "Siberia", on(64, 100)],
  ["Kazakhstan", "kz", on(48, 68)],
  ["Mongolia", "mn", on(47, 104)],
  ["China", "cn", on(33, 110)],
  ["Persia", "ir", on(33, 55)],
  ["Turkey", "tr", on(39, 34)],
  ["Arabia", "sa", on(24, 45)],
  ["Egypt", "eg", on(26, 30)],
  ["Algeria", "dz", on(28, 3)],
  ["Mali", "ml", on(17, -3)],
  ["Nigeria", "ng", on(9, 8)],
  ["Ethiopia", "et", on(9, 40)],
  ["Congo", "cd", on(-3, 23)],
  ["Angola", "ao", on(-12, 17)],
  ["South Africa", "za", on(-30, 24)],
  ["Tanzania", "tz", on(-6, 35)],
  ["Madagascar", "mg", on(-19, 46.5)],
  ["Brazil", "br", on(-10, -50)],
  ["Venezuela", "ve", on(7, -65)],
  ["Peru", "pe", on(-10, -75)],
  ["Argentina", "ar", on(-35, -65)],
  ["India", "in", on(22, 79)],
  ["Antarctica", "aq", on(-80, 60)],
  ["Queen Maud Land", "no", on(-73, 15)],
  ["Australia", "au", on(-25, 134)],
  ["New South Wales", "Kiwi", on(-31, 146)],
];

/** The supercontinent, made of today's continents. Mountains stand where plates collided. */
export function drawPangaea(): Drawing {
  const supercontinent = joinPlates();
  const shore = new Coastline("pangaea", 12, 13, 80);
  const ranges = new Noise("pangaea ranges");
  const world = growWorld({
    width,
    height,
    seed: "pangaea",
    coast: (x, y) => {
      const [wx, wy] = shore.warped(x, y);
      // One degree near the centre is about 8 tiles, so the factor of 9 brings the land field
      // close to the scale of tiles.
      return 9 * supercontinent.land.at(wx / 2, wy / 2) + shore.detail(x, y);
    },
    uplift: (x, y) => {
      const crests = ranges.ridges(x / 170, y / 170, 3);
      // Adds a range along the western coast, where no plates meet. It is strongest within 1
      // degree of the shore and left of x = 300, and ends 5 degrees inland or at x = 640.
      const west = smoothStep(supercontinent.land.at(x / 2, y / 2), 5, 1) * smoothStep(x, 640, 300);
      const belt = Math.max(supercontinent.collisions.at(x / 2, y / 2), west);
      // With a belt of 1 and crests of 0.5, this is 0.05 + 0.75 + 0.04 = 0.84. Without a belt, the
      // cube leaves only the sharpest crests standing.
      return 0.05 + belt * (0.25 + crests) + 0.3 * crests ** 3;
    },
    rivers: 9,
  });
  return { world, nations: placeNations(world, nationPlans) };
}
