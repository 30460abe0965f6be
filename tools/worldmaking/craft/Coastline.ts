import { Noise } from "./Noise";
import type { Point } from "./shapes";

/** Gives simple shapes the borders of natural coasts, with bends, bays and small islands. */
export class Coastline {
  private readonly bends: Noise;
  private readonly coves: Noise;

  constructor(
    seed: string,
    /** How far bends move a coast away from the simple shape, in tiles. */
    private readonly maxShift = 60,
    /** In tiles. */
    private readonly bayDepth = 60,
    /** From one large bay to the next, in tiles. */
    private readonly baySpacing = 150,
  ) {
    this.bends = new Noise(`${seed} bends`);
    this.coves = new Noise(`${seed} coves`);
  }

  /** The place in the simple shape that decides about this tile. */
  warped(x: number, y: number): Point {
    const baySpacing = 2.2 * this.baySpacing;
    return [
      x + 2 * this.maxShift * this.bends.layers(x / baySpacing, y / baySpacing, 3),
      y + 2 * this.maxShift * this.bends.layers(x / baySpacing + 71.3, y / baySpacing + 13.1, 3),
    ];
  }

  /** To be added to the distance from the simple shape. Some parts of a coast get more detail. */
  detail(x: number, y: number): number {
    const wildness =
      1 + 1.1 * this.bends.at(x / (2.6 * this.baySpacing) + 5, y / (2.6 * this.baySpacing));
    return (
      2.2 *
      this.bayDepth *
      wildness *
      this.coves.layers(x / this.baySpacing, y / this.baySpacing, 6, 0.56)
    );
  }
}
