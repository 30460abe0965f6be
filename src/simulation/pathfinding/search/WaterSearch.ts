import { clamp } from "../../basics/numbers";
import type { ReadonlyGameMap, TileRef } from "../../board/GameMap";
import { GoalFlood } from "./GoalFlood";
import { MinHeap } from "./MinHeap";
import { SearchState, START } from "./SearchState";
import type { TileBox } from "./TileBox";

export interface WaterSearchOptions {
  /** The maximum number of tiles in a box. */
  capacity: number;
  queueCapacity: number;
  heuristicWeight: number;
  /** The extra cost of a step close to the coast. */
  shorePenalty: number;
  maxIterations: number;
}

const IS_LAND = 1 << 7;
const MAGNITUDE_MASK = 31;
const STEP_COST = 100;
const OPEN_SEA_PENALTY = 100;

/** In iterations. Most searches end earlier, and save the time for the flood from the goal. */
const FLOOD_DELAY = 500;

/** Above, below, left, right. The order decides between equally good paths. */
const STEP_X = [0, 0, -1, 1];
const STEP_Y = [-1, 1, 0, 0];

/**
 * Searches paths for ships over the water inside a box. Prefers paths away from coasts, and of
 * equal paths the one nearest to the straight line. Only the goal may be on land.
 */
export class WaterSearch {
  private readonly state: SearchState;
  private readonly queue: MinHeap;
  private readonly flood: GoalFlood;
  private readonly stepCost: Int32Array;

  constructor(
    private readonly map: ReadonlyGameMap,
    private readonly options: WaterSearchOptions,
  ) {
    this.state = new SearchState(options.capacity);
    this.queue = new MinHeap(options.queueCapacity);
    this.flood = new GoalFlood(map, this.state.marks);
    this.stepCost = Int32Array.from({ length: MAGNITUDE_MASK + 1 }, (_, magnitude) => {
      if (magnitude < 3) return STEP_COST + options.shorePenalty;
      return magnitude > 10 ? STEP_COST + OPEN_SEA_PENALTY : STEP_COST;
    });
  }

  /**
   * The nearest tile in the box replaces a start or goal outside the box. The path then begins or
   * ends with that tile.
   */
  findPath(from: TileRef | readonly TileRef[], goal: TileRef, box: TileBox): TileRef[] | null {
    const starts = typeof from === "number" ? [from] : from;
    const { minX, maxX, minY, maxY } = box;
    const boxWidth = maxX - minX + 1;
    if (boxWidth * (maxY - minY + 1) > this.options.capacity || starts.length === 0) return null;

    const { map, state, queue, flood, stepCost } = this;
    const { marks, gScore } = state;
    const seen = state.begin();
    const done = seen + 1;
    queue.clear();

    const mapWidth = map.width();
    const heuristicWeight = this.options.heuristicWeight * STEP_COST;
    const goalX = map.x(goal);
    const goalY = map.y(goal);
    const lineX = goalX - map.x(starts[0]);
    const lineY = goalY - map.y(starts[0]);
    const lineLength = Math.abs(lineX) + Math.abs(lineY);
    const lineLengthSquared = Math.max(1, lineLength * lineLength);
    const goalNode = localIndex(goalX, goalY, box);

    for (const start of starts) {
      const x = map.x(start);
      const y = map.y(start);
      const node = localIndex(x, y, box);
      state.open(node, 0, START, seen);
      queue.push(node, heuristicWeight * (Math.abs(x - goalX) + Math.abs(y - goalY)));
    }

    let iterations = this.options.maxIterations;
    const floodStart = iterations - FLOOD_DELAY;
    while (!queue.isEmpty()) {
      if (--iterations <= 0) return null;
      if (iterations <= floodStart) {
        if (iterations === floodStart) flood.begin(goalNode, box, seen);
        if (flood.isCutOff()) return null;
      }
      const node = queue.pop();
      if (marks[node] === done) continue;
      marks[node] = done;
      if (node === goalNode) return this.buildPath(goalNode, box);

      const row = Math.trunc(node / boxWidth);
      const nodeX = node - row * boxWidth + minX;
      const nodeY = row + minY;
      const nodeScore = gScore[node];
      for (let direction = 0; direction < 4; direction++) {
        const x = nodeX + STEP_X[direction];
        const y = nodeY + STEP_Y[direction];
        if (x < minX || x > maxX || y < minY || y > maxY) continue;
        const neighbor = (y - minY) * boxWidth + x - minX;
        if (marks[neighbor] === done) continue;
        const tile = y * mapWidth + x;
        const terrain = map.terrainByte(tile);
        if ((terrain & IS_LAND) !== 0 && tile !== goal) continue;

        const g = nodeScore + stepCost[terrain & MAGNITUDE_MASK];
        if (marks[neighbor] === seen && g >= gScore[neighbor]) continue;
        state.open(neighbor, g, node, seen);
        const toGoalX = x - goalX;
        const toGoalY = y - goalY;
        const offLine = Math.abs(lineX * toGoalY - lineY * toGoalX);
        const deviation = Math.floor((offLine * 99) / lineLengthSquared);
        const distance = Math.abs(toGoalX) + Math.abs(toGoalY);
        queue.push(neighbor, g + heuristicWeight * distance + deviation);
      }
    }
    return null;
  }

  private buildPath(goalNode: number, { minX, maxX, minY }: TileBox): TileRef[] {
    const boxWidth = maxX - minX + 1;
    const mapWidth = this.map.width();
    const path = this.state.buildPath(goalNode);
    for (let i = 0; i < path.length; i++) {
      const row = Math.trunc(path[i] / boxWidth);
      path[i] = (row + minY) * mapWidth + path[i] - row * boxWidth + minX;
    }
    return path;
  }
}

function localIndex(x: number, y: number, { minX, maxX, minY, maxY }: TileBox): number {
  const column = clamp(x, minX, maxX) - minX;
  const row = clamp(y, minY, maxY) - minY;
  return row * (maxX - minX + 1) + column;
}
