/** A position on the map. x and y may be fractions, as in the average position of several tiles. */
export class Cell {
  constructor(
    readonly x: number,
    readonly y: number,
  ) {}
}
