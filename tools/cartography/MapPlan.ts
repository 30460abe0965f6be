import type { GameMapType } from "../../src/protocol/maps";
import type { River } from "./atlas/rivers";
import type { Place } from "./projection";

/** The limits between plains, highland and mountains, in metres. */
export interface Relief {
  /** Land below this height is plains. */
  plains: number;
  /** Land from `plains` up to this height is highland, and higher land is mountains. */
  highland: number;
  /** Mountains of about this height or more are white. */
  peaks: number;
}

/** A nation's name, the code of its flag, and its place on the globe. */
export type NationPlan = readonly [name: string, flag: string, home: Place];

export interface MapPlan {
  map: GameMapType;
  size: readonly [width: number, height: number];
  center: Place;
  kilometresAcross: number;
  /** Turns the map clockwise by this many degrees. */
  rotation?: number;
  /** Whether the map shows the whole globe, and not only a region. */
  world?: true;
  /** "inverted" swaps land and sea. With "drawn", `ground` alone decides where water is. */
  coast?: "inverted" | "drawn";
  /** Replaces the public data on heights, in metres. Ground below 0 becomes water. */
  ground?: (longitude: number, latitude: number) => number;
  /** These rivers are drawn wide enough for ships. */
  rivers?: readonly River[];
  /** In tiles, for all rivers of the map. */
  riverWidth?: number;
  /** Waters that are interrupted or missing in the public data, with their width and places. */
  channels?: readonly { kilometres: number; course: string }[];
  /** Kilometres over which coasts are smoothed. It only has an effect on maps with small tiles. */
  coastSmoothing?: number;
  /** One place in each lake that counts as a sea, with ports and trade. */
  inlandSeas?: readonly Place[];
  /** By default, limits that suit the heights on the map. */
  relief?: Relief;
  nations: readonly NationPlan[];
  /** Whether all countries on the map become nations, too, after those in `nations`. */
  countries?: true;
}
