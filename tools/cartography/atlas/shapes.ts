import type { Place } from "../projection";

const earthRadius = 6371;
const radian = Math.PI / 180;

/** A place as a point in space, in kilometres, for distances that are correct at the poles, too. */
export type SpacePoint = readonly [x: number, y: number, z: number];

export function inSpace([longitude, latitude]: Place): SpacePoint {
  const flat = earthRadius * Math.cos(latitude * radian);
  return [
    flat * Math.cos(longitude * radian),
    flat * Math.sin(longitude * radian),
    earthRadius * Math.sin(latitude * radian),
  ];
}

/** Parses places in the format of the atlas: "longitude latitude, longitude latitude". */
export function parsePlaces(text: string): Place[] {
  return text.split(",").map((place) => {
    const [longitude, latitude] = place.trim().split(/\s+/).map(Number);
    return [longitude!, latitude!];
  });
}

export function pathInSpace(text: string): SpacePoint[] {
  return parsePlaces(text).map(inSpace);
}

/** Kilometres to the nearest point of a path. The path may be a single point. */
export function distanceToPath([x, y, z]: SpacePoint, path: readonly SpacePoint[]): number {
  let nearest = Infinity;
  let [fromX, fromY, fromZ] = path[0];
  for (const [toX, toY, toZ] of path) {
    const [dx, dy, dz] = [toX - fromX, toY - fromY, toZ - fromZ];
    const along = (x - fromX) * dx + (y - fromY) * dy + (z - fromZ) * dz;
    const part = Math.max(0, Math.min(1, along / (dx * dx + dy * dy + dz * dz || 1)));
    const missX = x - fromX - part * dx;
    const missY = y - fromY - part * dy;
    const missZ = z - fromZ - part * dz;
    nearest = Math.min(nearest, missX * missX + missY * missY + missZ * missZ);
    [fromX, fromY, fromZ] = [toX, toY, toZ];
  }
  return Math.sqrt(nearest);
}

export function isInside([longitude, latitude]: Place, outline: readonly Place[]): boolean {
  let inside = false;
  let [fromX, fromY] = outline.at(-1)!;
  for (const [x, y] of outline) {
    if (
      y > latitude !== fromY > latitude &&
      longitude < fromX + ((latitude - fromY) / (y - fromY)) * (x - fromX)
    ) {
      inside = !inside;
    }
    [fromX, fromY] = [x, y];
  }
  return inside;
}
