export type Place = readonly [longitude: number, latitude: number];

/** A flat picture of the globe. Distances are kilometres, y grows to the south. */
export interface Projection {
  toFlat(place: Place): [x: number, y: number];
  toGlobe(x: number, y: number): [longitude: number, latitude: number];
}

const earthRadius = 6371;
const radian = Math.PI / 180;

/**
 * Looks straight down on one place and keeps every shape there true, which suits
 * all maps up to a continent. Turning the map lets a slanting land fill its frame.
 */
export function localProjection([longitude, latitude]: Place, turn = 0): Projection {
  const sinLatitude = Math.sin(latitude * radian);
  const cosLatitude = Math.cos(latitude * radian);
  const sinTurn = Math.sin(turn * radian);
  const cosTurn = Math.cos(turn * radian);
  return {
    toFlat([lon, lat]) {
      const sin = Math.sin(lat * radian);
      const cos = Math.cos(lat * radian);
      const east = cos * Math.sin((lon - longitude) * radian);
      const cosEast = cos * Math.cos((lon - longitude) * radian);
      const scale = (2 * earthRadius) / (1 + sinLatitude * sin + cosLatitude * cosEast);
      const x = scale * east;
      const y = -scale * (cosLatitude * sin - sinLatitude * cosEast);
      return [x * cosTurn - y * sinTurn, x * sinTurn + y * cosTurn];
    },
    toGlobe(turnedX, turnedY) {
      const x = turnedX * cosTurn + turnedY * sinTurn;
      const y = turnedX * sinTurn - turnedY * cosTurn;
      const distance = Math.hypot(x, y);
      if (distance === 0) {
        return [longitude, latitude];
      }
      const angle = 2 * Math.atan(distance / (2 * earthRadius));
      const sin = Math.sin(angle);
      const cos = Math.cos(angle);
      return [
        longitude +
          Math.atan2(x * sin, distance * cosLatitude * cos - y * sinLatitude * sin) / radian,
        Math.asin(cos * sinLatitude + (y * sin * cosLatitude) / distance) / radian,
      ];
    },
  };
}

/** The whole world with its familiar outlines, less swollen near the poles than a sea chart. */
export function worldProjection(longitude: number): Projection {
  return {
    toFlat([lon, lat]) {
      const east = ((((lon - longitude + 180) % 360) + 360) % 360) - 180;
      const y = -1.25 * Math.log(Math.tan(Math.PI / 4 + 0.4 * lat * radian));
      return [earthRadius * east * radian, earthRadius * y];
    },
    toGlobe(x, y) {
      const latitude = 2.5 * (Math.atan(Math.exp((-0.8 * y) / earthRadius)) - Math.PI / 4);
      return [longitude + x / earthRadius / radian, latitude / radian];
    },
  };
}
