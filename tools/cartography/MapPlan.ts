import type { GameMapType } from "../../src/protocol/maps";
import type { River } from "./atlas/rivers";
import type { Place } from "./projection";

/** How heights in metres become plains, highland and mountains. */
export interface Relief {
  /** Where the plains end. */
  plains: number;
  /** Where the highland ends. */
  highland: number;
  /** The height of the whitest peaks. */
  peaks: number;
}

/** A name, the code of its flag, and where it lies. */
export type NationPlan = readonly [name: string, flag: string, home: Place];

export interface MapPlan {
  map: GameMapType;
  size: readonly [width: number, height: number];
  center: Place;
  /** Kilometres from the left edge to the right one. */
  across: number;
  /** Degrees that the map is turned clockwise. */
  turn?: number;
  /** Shows the whole globe, not one region seen from above. */
  world?: true;
  /** Turns land to sea and sea to land, or leaves it to `ground` to say where water is. */
  coast?: "inverted" | "drawn";
  /** The height of the ground in metres where public data does not tell it; below 0 is sea. */
  ground?: (longitude: number, latitude: number) => number;
  /** Rivers that ships sail, drawn wide enough for them. */
  rivers?: readonly River[];
  /** In tiles. */
  riverWidth?: number;
  /** Waters that the public data breaks up or leaves out: how wide, and through which places. */
  channels?: readonly { kilometres: number; course: string }[];
  /** Kilometres over which a coast seen from close by is worn round. */
  wear?: number;
  /** Places in lakes that count as seas, with ports and trade. */
  inlandSeas?: readonly Place[];
  /** Made to suit the heights that the map shows when not given. */
  relief?: Relief;
  nations: readonly NationPlan[];
  /** Settles all countries that the map shows too, after the nations above. */
  countries?: true;
}
