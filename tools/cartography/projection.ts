export type Place = readonly [longitude: number, latitude: number];

/** Converts places on the globe to points on a flat map, in kilometres. `y` grows to the south. */
export interface Projection {
  toFlat(place: Place): [x: number, y: number];
  toGlobe(x: number, y: number): [longitude: number, latitude: number];
}

const earthRadius = 6371;
const radian = Math.PI / 180;

/**
 * A stereographic projection around one place: it keeps the shapes of coasts, and suits maps up
 * to the size of a continent. A map can be rotated, so that a diagonal country fills it better.
 */
export function localProjection([longitude, latitude]: Place, rotation = 0): Projection {
  const sinLatitude = Math.sin(latitude * radian);
  const cosLatitude = Math.cos(latitude * radian);
  const sinRotation = Math.sin(rotation * radian);
  const cosRotation = Math.cos(rotation * radian);
  return {
    toFlat([lon, lat]) {
      const sin = Math.sin(lat * radian);
      const cos = Math.cos(lat * radian);
      const east = cos * Math.sin((lon - longitude) * radian);
      const cosEast = cos * Math.cos((lon - longitude) * radian);
      const scale = (2 * earthRadius) / (1 + sinLatitude * sin + cosLatitude * cosEast);
      const x = scale * east;
      const y = -scale * (cosLatitude * sin - sinLatitude * cosEast);
      return [x * cosRotation - y * sinRotation, x * sinRotation + y * cosRotation];
    },
    toGlobe(rotatedX, rotatedY) {
      const x = rotatedX * cosRotation + rotatedY * sinRotation;
      const y = rotatedX * sinRotation - rotatedY * cosRotation;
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

/** The Miller projection of the whole world. It enlarges polar regions less than Mercator's. */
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
