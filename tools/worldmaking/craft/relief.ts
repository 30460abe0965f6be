import { Field, type Surface } from "./Field";
import { Noise } from "./Noise";

/** Eroded ground. `flow` is the area whose rain flows through each cell. */
export interface Relief {
  heights: Field;
  flow: Field;
  /** The neighbour to which the rain of each cell flows. For water, the cell itself. */
  drain: Int32Array;
}

interface Stage {
  shrink: number;
  rounds: number;
}

const stages: readonly Stage[] = [
  { shrink: 4, rounds: 45 },
  { shrink: 2, rounds: 22 },
  { shrink: 1, rounds: 12 },
];

/**
 * Raises the ground while rivers erode it, until both are in balance. This creates mountain
 * ranges, branching valleys and plains.
 *
 * @param isWater above 0 where a cell is water
 * @param uplift how fast the ground rises, 0 to about 1
 */
export function erode(
  width: number,
  height: number,
  isWater: Surface,
  uplift: Surface,
  seed: string,
): Relief {
  const noise = new Noise(`${seed} ground`);
  let heights = Field.draw(
    Math.ceil(width / 4),
    Math.ceil(height / 4),
    (x, y) => 1 + 0.5 * noise.layers(x / 12, y / 12, 4),
  );
  let relief: Relief | undefined;
  for (const { shrink, rounds } of stages) {
    const columns = Math.ceil(width / shrink);
    const rows = Math.ceil(height / shrink);
    const scaled = (surface: Surface) =>
      Field.draw(columns, rows, (x, y) => surface((x + 0.5) * shrink, (y + 0.5) * shrink)).values;
    const erosion = new Erosion(
      heights.resized(columns, rows),
      scaled(isWater),
      scaled(uplift),
      shrink,
    );
    for (let round = 0; round < rounds; round++) {
      erosion.rain();
    }
    relief = erosion.relief();
    heights = relief.heights;
  }
  return relief!;
}

/** A higher value gives deeper valleys. */
const erosionStrength = 0.55;
const diagonal = Math.SQRT2;

class Erosion {
  private readonly size: number;
  private readonly drain: Int32Array;
  private readonly order: Int32Array;
  private readonly flow: Float32Array;
  private readonly filled: Float32Array;
  private readonly steps: readonly (readonly [dx: number, dy: number, length: number])[];

  constructor(
    private heights: Field,
    private readonly water: Float32Array,
    private readonly uplift: Float32Array,
    private readonly cell: number,
  ) {
    this.size = heights.values.length;
    this.drain = new Int32Array(this.size);
    this.order = new Int32Array(this.size);
    this.flow = new Float32Array(this.size);
    this.filled = new Float32Array(this.size);
    this.steps = [
      [1, 0, 1],
      [-1, 0, 1],
      [0, 1, 1],
      [0, -1, 1],
      [1, 1, diagonal],
      [1, -1, diagonal],
      [-1, 1, diagonal],
      [-1, -1, diagonal],
    ];
  }

  relief(): Relief {
    this.findDrains();
    return {
      heights: this.heights,
      flow: Object.assign(new Field(this.heights.width, this.heights.height), {
        values: this.flow,
      }),
      drain: this.drain,
    };
  }

  rain(): void {
    this.findDrains();
    this.cut();
    this.creep();
  }

  /**
   * Visits all cells from the water upwards. A cell drains to its steepest lower neighbour. In a
   * hollow, it drains to the cell from which it was visited, so that every river ends in water.
   */
  private findDrains(): void {
    const { width, height, values } = this.heights;
    const { drain, order, filled, flow, water } = this;
    const queue = new HeightQueue(this.size);
    const seen = new Uint8Array(this.size);
    for (let cell = 0; cell < this.size; cell++) {
      if (water[cell] > 0) {
        values[cell] = 0;
        filled[cell] = 0;
        drain[cell] = cell;
        seen[cell] = 1;
        queue.push(cell, 0);
      }
    }
    let count = 0;
    while (queue.length > 0) {
      const cell = queue.pop();
      order[count++] = cell;
      const x = cell % width;
      const y = (cell - x) / width;
      let steepest = 0;
      for (const [dx, dy, length] of this.steps) {
        const nx = x + dx;
        const ny = y + dy;
        if (nx < 0 || ny < 0 || nx >= width || ny >= height) {
          continue;
        }
        const next = ny * width + nx;
        if (!seen[next]) {
          seen[next] = 1;
          drain[next] = cell;
          filled[next] = Math.max(values[next], filled[cell]);
          queue.push(next, filled[next]);
        } else if (water[cell] <= 0) {
          const slope = (filled[cell] - filled[next]) / length;
          if (slope > steepest) {
            steepest = slope;
            drain[cell] = next;
          }
        }
      }
    }
    flow.fill(this.cell * this.cell);
    for (let i = count - 1; i >= 0; i--) {
      const cell = order[i];
      if (drain[cell] !== cell) {
        flow[drain[cell]] += flow[cell];
      }
    }
  }

  /** One step of erosion by rivers. It starts at the water, which keeps the calculation stable. */
  private cut(): void {
    const { width, values } = this.heights;
    for (const cell of this.order) {
      const below = this.drain[cell];
      if (below === cell) {
        continue;
      }
      const gap = Math.abs(below - cell);
      const length = (gap === 1 || gap === width ? 1 : diagonal) * this.cell;
      const power = (erosionStrength * Math.sqrt(this.flow[cell])) / length;
      const raised = values[cell] + this.uplift[cell];
      const lowered = (raised + power * values[below]) / (1 + power);
      values[cell] = Math.min(lowered, raised);
    }
  }

  /** Moves some ground down the slopes, which rounds the crests. */
  private creep(): void {
    const { width, height, values } = this.heights;
    const before = values.slice();
    for (let y = 1; y < height - 1; y++) {
      for (let x = 1; x < width - 1; x++) {
        const cell = y * width + x;
        const around =
          before[cell - 1] + before[cell + 1] + before[cell - width] + before[cell + width];
        values[cell] = 0.8 * before[cell] + 0.05 * around;
      }
    }
  }
}

/** A priority queue of cells, lowest first, as a binary heap. */
class HeightQueue {
  length = 0;
  private readonly cells: Int32Array;
  private readonly keys: Float32Array;

  constructor(capacity: number) {
    this.cells = new Int32Array(capacity);
    this.keys = new Float32Array(capacity);
  }

  push(cell: number, key: number): void {
    let at = this.length++;
    while (at > 0) {
      const parent = (at - 1) >> 1;
      if (this.keys[parent] <= key) {
        break;
      }
      this.cells[at] = this.cells[parent];
      this.keys[at] = this.keys[parent];
      at = parent;
    }
    this.cells[at] = cell;
    this.keys[at] = key;
  }

  pop(): number {
    const top = this.cells[0];
    const last = --this.length;
    const cell = this.cells[last];
    const key = this.keys[last];
    let at = 0;
    for (;;) {
      let child = 2 * at + 1;
      if (child >= last) {
        break;
      }
      if (child + 1 < last && this.keys[child + 1] < this.keys[child]) {
        child++;
      }
      if (this.keys[child] >= key) {
        break;
      }
      this.cells[at] = this.cells[child];
      this.keys[at] = this.keys[child];
      at = child;
    }
    this.cells[at] = cell;
    this.keys[at] = key;
    return top;
  }
}
