import type { Point } from "./shapes";

const radian = Math.PI / 180;

/** The visible side of a globe, from far away. Latitudes and longitudes are in degrees. */
export class Globe {
  constructor(
    readonly x: number,
    readonly y: number,
    readonly radius: number,
  ) {}

  place(latitude: number, longitude: number): Point {
    return [
      this.x + this.radius * Math.cos(latitude * radian) * Math.sin(longitude * radian),
      this.y - this.radius * Math.sin(latitude * radian),
    ];
  }

  /** The angle between a tile and a place, in degrees. Tiles beside the globe count as its edge. */
  degrees(x: number, y: number, latitude: number, longitude: number): number {
    let east = (x - this.x) / this.radius;
    let north = (this.y - y) / this.radius;
    const length = Math.hypot(east, north);
    if (length > 1) {
      east /= length;
      north /= length;
    }
    const near = Math.sqrt(Math.max(0, 1 - east * east - north * north));
    const [lat, lon] = [latitude * radian, longitude * radian];
    const cosine =
      east * Math.cos(lat) * Math.sin(lon) +
      north * Math.sin(lat) +
      near * Math.cos(lat) * Math.cos(lon);
    return Math.acos(Math.min(1, Math.max(-1, cosine))) / radian;
  }
}
