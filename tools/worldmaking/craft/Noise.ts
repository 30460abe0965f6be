/*
 * Turns a seed into a repeatable surface of hills and hollows. The constructor shuffles a table
 * that assigns one of 64 directions to each corner of a unit grid, and a sample blends the slopes
 * of the four corners around it. Layered and ridged noise add up such samples at growing
 * frequencies. Nothing changes after construction, so samples can be taken in any order.
 */
import { Random } from "../../Random";

const directions = 64;

/** Smooth gradient noise, from about -1 to 1. */
export class Noise {
  private readonly order = new Uint8Array(512);
  private readonly gradientX = new Float64Array(directions);
  private readonly gradientY = new Float64Array(directions);

  constructor(seed: string) {
    const order = new Random(seed).shuffled(Array.from({ length: 256 }, (_, i) => i));
    this.order.set(order);
    // The second copy lets column + 1 reach 256 without another wrap.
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
    // The pattern repeats every 256 units. Negative cells wrap as well: -1 becomes 255.
    const column = left & 255;
    const row = top & 255;
    const west = this.order[column];
    const east = this.order[column + 1];
    const a = this.cornerValue(west + row, dx, dy);
    const b = this.cornerValue(east + row, dx - 1, dy);
    const c = this.cornerValue(west + row + 1, dx, dy - 1);
    const d = this.cornerValue(east + row + 1, dx - 1, dy - 1);
    // This curve is flat at 0 and 1, so no creases show where cells meet.
    const u = dx * dx * dx * (dx * (dx * 6 - 15) + 10);
    const v = dy * dy * dy * (dy * (dy * 6 - 15) + 10);
    const upper = a + u * (b - a);
    return 1.5 * (upper + v * (c + u * (d - c) - upper));
  }

  /** The sum of finer and finer noise. Each layer is rotated, so that no grid is visible. */
  layers(x: number, y: number, count: number, gain = 0.5): number {
    let sum = 0;
    let weight = 1;
    let total = 0;
    for (let i = 0; i < count; i++) {
      sum += weight * this.at(x, y);
      total += weight;
      weight *= gain;
      // Turns the point and doubles its distance scale, as the root of 1.6² + 1.2² is 2. The next
      // line still needs the old x.
      const rotatedX = 1.6 * x - 1.2 * y + 17.3;
      y = 1.2 * x + 1.6 * y + 5.9;
      x = rotatedX;
    }
    // Dividing by the total weight keeps the range independent of count and gain.
    return sum / total;
  }

  /** Sharp crests between round valleys, from 0 to 1. */
  ridges(x: number, y: number, count: number, gain = 0.5): number {
    let sum = 0;
    let weight = 1;
    let total = 0;
    for (let i = 0; i < count; i++) {
      // The crest is 1 where the noise crosses 0 and falls off to both sides; squaring narrows it.
      const crest = 1 - Math.min(1, Math.abs(this.at(x, y)) * 1.4);
      sum += weight * crest * crest;
      total += weight;
      weight *= gain;
      const rotatedX = 1.6 * x - 1.2 * y + 3.7;
      y = 1.2 * x + 1.6 * y + 11.1;
      x = rotatedX;
    }
    return sum / total;
  }

  private cornerValue(corner: number, dx: number, dy: number): number {
    // The mask of directions - 1 works only while directions is a power of two.
    const direction = this.order[corner & 511] & (directions - 1);
    return this.gradientX[direction] * dx + this.gradientY[direction] * dy;
  }
}
