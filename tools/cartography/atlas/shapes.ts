import type { Place } from "../projection";

const radian = Math.PI / 180;

/** Kilometres between two places on a small part of the globe. */
export function distanceBetween([lon, lat]: Place, [otherLon, otherLat]: Place): number {
  const east = (((otherLon - lon + 540) % 360) - 180) * Math.cos(((lat + otherLat) / 2) * radian);
  return 111.2 * Math.hypot(east, otherLat - lat);
}

/** Kilometres from a place to the nearest point of a line. */
export function distanceToLine(place: Place, line: readonly Place[]): number {
  const [lon, lat] = place;
  const narrow = Math.cos(lat * radian);
  const flat = line.map(([x, y]): [number, number] => [
    (((x - lon + 540) % 360) - 180) * narrow,
    y - lat,
  ]);
  let nearest = Infinity;
  for (let index = 1; index < flat.length; index++) {
    const [fromX, fromY] = flat[index - 1]!;
    const [toX, toY] = flat[index]!;
    const length = (toX - fromX) ** 2 + (toY - fromY) ** 2;
    const along = -(fromX * (toX - fromX) + fromY * (toY - fromY)) / (length || 1);
    const part = Math.max(0, Math.min(1, along));
    nearest = Math.min(
      nearest,
      Math.hypot(fromX + part * (toX - fromX), fromY + part * (toY - fromY)),
    );
  }
  return 111.2 * nearest;
}

export function isInside([lon, lat]: Place, outline: readonly Place[]): boolean {
  let inside = false;
  let [fromX, fromY] = outline.at(-1)!;
  for (const [x, y] of outline) {
    if (y > lat !== fromY > lat && lon < fromX + ((lat - fromY) / (y - fromY)) * (x - fromX)) {
      inside = !inside;
    }
    [fromX, fromY] = [x, y];
  }
  return inside;
}

/** Reads places as they are written in the atlas: "longitude latitude, longitude latitude". */
export function line(text: string): Place[] {
  return text.split(",").map((place) => {
    const [longitude, latitude] = place.trim().split(/\s+/).map(Number);
    return [longitude!, latitude!];
  });
}
