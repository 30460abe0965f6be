import { Random } from "../../Random";

const directions = 64;

/** Smooth gradient noise over the plane, about -1 to 1. */
export class Noise {
  private readonly order = new Uint8Array(512);
  private readonly gradientX = new Float64Array(directions);
  private readonly gradientY = new Float64Array(directions);

  constructor(seed: string) {
    const order = new Random(seed).shuffled(Array.from({ length: 256 }, (_, i) => i));
    this.order.set(order);
    this.order.set(order, 256);
    for (let i = 0; i < directions; i++) {
      this.gradientX[i] = Math.cos((i * 2 * Math.PI) / directions);
      this.gradientY[i] = Math.sin((i * 2 * Math.PI) / directions);
    }
  }

  at(x: number, y: number): number {
    const left = Math.floor(x);
    const top = Math.floor(y);
    const dx = x - left;
    const dy = y - top;
    const column = left & 255;
    const row = top & 255;
    const west = this.order[column];
    const east = this.order[column + 1];
    const a = this.pull(west + row, dx, dy);
    const b = this.pull(east + row, dx - 1, dy);
    const c = this.pull(west + row + 1, dx, dy - 1);
    const d = this.pull(east + row + 1, dx - 1, dy - 1);
    const u = dx * dx * dx * (dx * (dx * 6 - 15) + 10);
    const v = dy * dy * dy * (dy * (dy * 6 - 15) + 10);
    const upper = a + u * (b - a);
    return 1.5 * (upper + v * (c + u * (d - c) - upper));
  }

  /** Sum of ever finer noise. Each layer is turned against the last, so that no grid shows. */
  layers(x: number, y: number, count: number, gain = 0.5): number {
    let sum = 0;
    let weight = 1;
    let total = 0;
    for (let i = 0; i < count; i++) {
      sum += weight * this.at(x, y);
      total += weight;
      weight *= gain;
      const turned = 1.6 * x - 1.2 * y + 17.3;
      y = 1.2 * x + 1.6 * y + 5.9;
      x = turned;
    }
    return sum / total;
  }

  /** Sharp crests between round valleys, 0 to 1. */
  ridges(x: number, y: number, count: number, gain = 0.5): number {
    let sum = 0;
    let weight = 1;
    let total = 0;
    for (let i = 0; i < count; i++) {
      const crest = 1 - Math.min(1, Math.abs(this.at(x, y)) * 1.4);
      sum += weight * crest * crest;
      total += weight;
      weight *= gain;
      const turned = 1.6 * x - 1.2 * y + 3.7;
      y = 1.2 * x + 1.6 * y + 11.1;
      x = turned;
    }
    return sum / total;
  }

  private pull(corner: number, dx: number, dy: number): number {
    const direction = this.order[corner & 511] & (directions - 1);
    return this.gradientX[direction] * dx + this.gradientY[direction] * dy;
  }
}
