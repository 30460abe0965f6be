/*
 * Places a rectangle of tiles on the flat plane of a projection and converts between the two. The
 * constructor fixes the rectangle's corner from the center and the scale. `toTile` and `toGlobe`
 * then apply the same shift and scale in opposite directions around the projection, and `window`
 * samples `toGlobe` to find which degrees the map covers. Nothing changes after construction.
 */
import type { GlobeWindow } from "./GlobeRaster";
import type { Place, Projection } from "./projection";

/** Converts places on the globe to positions on a map, in tiles, and back. */
export class MapFrame {
  /**
   * The flat position of the map's corner at tile 0, 0, in kilometres like the projection's plane.
   */
  private readonly left: number;
  private readonly top: number;

  constructor(
    readonly width: number,
    readonly height: number,
    readonly kilometresPerTile: number,
    private readonly projection: Projection,
    center: Place,
  ) {
    // The center lands in the middle of the map. With 1000 tiles of 2 km and a flat x of 300,
    // `left` is 300 - 1000 = -700, and `toTile` brings the center back to (300 + 700) / 2 = 500.
    const [x, y] = projection.toFlat(center);
    this.left = x - (width / 2) * kilometresPerTile;
    this.top = y - (height / 2) * kilometresPerTile;
  }

  /**
   * The result can have fractions and lie outside of the map. Callers that need a tile on the map
   * can check it with `contains`.
   */
  toTile(place: Place): [x: number, y: number] {
    const [x, y] = this.projection.toFlat(place);
    return [(x - this.left) / this.kilometresPerTile, (y - this.top) / this.kilometresPerTile];
  }

  toGlobe(x: number, y: number): [longitude: number, latitude: number] {
    return this.projection.toGlobe(
      this.left + x * this.kilometresPerTile,
      this.top + y * this.kilometresPerTile,
    );
  }

  /**
   * The lower limits belong to the map and the upper ones do not, as with indexes: at a width of
   * 100 and a margin of 5, x may run from 5 to just below 95.
   */
  contains([x, y]: readonly [number, number], margin = 0): boolean {
    return x >= margin && y >= margin && x < this.width - margin && y < this.height - margin;
  }

  /** The part of the globe that the map shows, with a small margin. */
  window(): GlobeWindow {
    // Starts inside out, so that the first sample sets all four limits.
    const window = { west: Infinity, east: -Infinity, south: Infinity, north: -Infinity };
    // A hundredth of the shorter side, but at least 1, as a step of 0 would never end the loops. A
    // map of 1400 by 1120 tiles is sampled every 11 tiles.
    const step = Math.max(1, Math.floor(Math.min(this.width, this.height) / 100));
    // Runs one step too far and clamps the position below, so that the far edges are sampled even
    // if the step does not divide the size. With a height of 1120 and a step of 11, the samples
    // end with 1111 and 1120.
    for (let y = 0; y <= this.height + step; y += step) {
      for (let x = 0; x <= this.width + step; x += step) {
        const [longitude, latitude] = this.toGlobe(
          Math.min(x, this.width),
          Math.min(y, this.height),
        );
        window.west = Math.min(window.west, longitude);
        window.east = Math.max(window.east, longitude);
        window.south = Math.min(window.south, latitude);
        window.north = Math.max(window.north, latitude);
      }
    }
    // Two steps, converted to degrees of latitude at about 111 km each, to cover what lies between
    // the samples. A step of 11 tiles of 2 km gives 44 / 111, or about 0.4 degrees.
    const margin = (2 * step * this.kilometresPerTile) / 111;
    // Degrees of longitude get shorter towards the poles, so the same distance takes more of them:
    // at 60 degrees north, 0.4 becomes 0.8. The lower limit of 0.05 keeps the result finite at the
    // pole, at 20 times `margin`.
    const wide = margin / Math.max(0.05, Math.cos((window.north * Math.PI) / 180));
    // Once the window would reach around the globe, it becomes exactly 360 degrees wide, so that
    // no longitude is in it twice.
    const isWhole = window.east - window.west + 2 * wide >= 360;
    // Latitudes end at the poles and are clamped, while longitudes go on, so `east` may exceed
    // 180.
    return {
      west: isWhole ? window.west : window.west - wide,
      east: isWhole ? window.west + 360 : window.east + wide,
      south: Math.max(-90, window.south - margin),
      north: Math.min(90, window.north + margin),
    };
  }
}
