/** A coordinate on the map. Averages of tiles are cells too, so x and y may be fractions. */
export class Cell {
  constructor(
    readonly x: number,
    readonly y: number,
  ) {}
}
