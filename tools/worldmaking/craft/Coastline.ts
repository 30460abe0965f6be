import { Noise } from "./Noise";
import type { Point } from "./shapes";

/** Turns plain shapes into coasts: wide bends, then bays and capes, then coves and islets. */
export class Coastline {
  private readonly bends: Noise;
  private readonly coves: Noise;

  constructor(
    seed: string,
    /** How far the bends carry a coast from its plain shape, in tiles. */
    private readonly sway = 60,
    /** How deep bays cut in, in tiles. */
    private readonly depth = 60,
    /** Tiles from one large bay to the next. */
    private readonly pace = 150,
  ) {
    this.bends = new Noise(`${seed} bends`);
    this.coves = new Noise(`${seed} coves`);
  }

  /** Where to look into the plain shape for this tile. */
  bent(x: number, y: number): Point {
    const pace = 2.2 * this.pace;
    return [
      x + 2 * this.sway * this.bends.layers(x / pace, y / pace, 3),
      y + 2 * this.sway * this.bends.layers(x / pace + 71.3, y / pace + 13.1, 3),
    ];
  }

  /** How much land the sea takes or leaves here. Some stretches are wild, others smooth. */
  frayed(x: number, y: number): number {
    const wildness = 1 + 1.1 * this.bends.at(x / (2.6 * this.pace) + 5, y / (2.6 * this.pace));
    return 2.2 * this.depth * wildness * this.coves.layers(x / this.pace, y / this.pace, 6, 0.56);
  }
}
