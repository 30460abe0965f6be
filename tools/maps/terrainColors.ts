export type Color = readonly [red: number, green: number, blue: number];

/**
 * The terrain of one pixel. Land is given by its magnitude: 0 to 9 plains, 10 to 19 highland, 20 to
 * 30 mountain, 31 impassable.
 */
export type SourceTile = number;

export const impassableTile: SourceTile = 31;
/** Water that is connected to the oceans. Ports can stand on its shore. */
export const seaTile: SourceTile = 32;
/** Lakes and rivers. */
export const lakeTile: SourceTile = 33;

function landColor(magnitude: number): Color {
  if (magnitude < 10) {
    return [190, 220 - 2 * magnitude, 138];
  }
  if (magnitude < 20) {
    return [200 + 2 * magnitude, 183 + 2 * magnitude, 138 + 2 * magnitude];
  }
  if (magnitude < impassableTile) {
    const grey = 224 + 3 * (magnitude - 20);
    return [grey, grey, grey];
  }
  return [62, 58, 66];
}

/** The colour of every source tile, by its number. So a map can be edited in any paint program. */
export const terrainColors: readonly Color[] = [
  ...Array.from({ length: 32 }, (_, magnitude) => landColor(magnitude)),
  [70, 132, 180],
  [112, 176, 214],
];
