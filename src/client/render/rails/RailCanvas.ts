import type { TileRef } from "../../../protocol/match/terrain";
import type { GameView } from "../../session/view/GameView";
import { bridgeRects, fillRects, railRects } from "./railShapes";
import type { RailType, TypedRailTile } from "./railTypes";

const BRIDGE_COLOR = "rgb(197,69,72)";
const OWN_COLOR = "#00ff00";
/** How many calls of `updateColors` check the owners of all tiles once. */
const COLOR_CHECK_STEPS = 120;
/** In tiles. Clearing a rail can damage other rails up to this distance. */
const CLEARED_REACH = 2;
/** The side of a block, in tiles. */
const BLOCK_SIZE = 256;
/** How many tiles a rail reaches beyond its own, to the upper left and to the lower right. */
const PAINT_REACH = [1, 2] as const;

interface Rail {
  readonly type: RailType;
  /** How many railroads use the tile. */
  numOccurence: number;
  /** The small id of the player in whose colour the rail is painted. */
  ownerID: number;
}

export interface TileRect {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

/**
 * Draws the rails on the map, with 2 x 2 pixels per tile. Each block of the map has its own
 * canvas: most blocks need none, and a change to a large canvas would take longer.
 */
export class RailCanvas {
  private rails = new Map<TileRef, Rail>();
  private nextToCheck = this.rails.entries();
  /** By the index of the block, counted row by row. A block is created with its first rail. */
  private readonly blocks = new Map<number, CanvasRenderingContext2D>();
  private alternativeView = false;

  constructor(private readonly game: GameView) {}

  get isEmpty(): boolean {
    return this.rails.size === 0;
  }

  lay({ tile, type }: TypedRailTile): void {
    const rail = this.rails.get(tile);
    if (rail) {
      rail.numOccurence++;
      return;
    }
    const laid = { type, numOccurence: 1, ownerID: this.game.ownerID(tile) };
    this.rails.set(tile, laid);
    this.paint(tile, laid);
  }

  /** Removes the rails of a railroad, except those that other railroads use, too. */
  remove(tiles: readonly TypedRailTile[]): void {
    const cleared = tiles.filter(({ tile }) => {
      const rail = this.rails.get(tile);
      if (rail && --rail.numOccurence > 0) return false;
      this.rails.delete(tile);
      this.clear(tile);
      return true;
    });
    const damaged = new Set(cleared.flatMap(({ tile }) => this.railsAround(tile)));
    for (const tile of damaged) this.repaint(tile);
  }

  removeAll(): void {
    this.rails = new Map();
    this.nextToCheck = this.rails.entries();
    this.redraw();
  }

  redraw(): void {
    this.blocks.clear();
    for (const [tile, rail] of this.rails) this.paint(tile, rail);
  }

  /** The alternate view shows the player's rails in a special colour. */
  show(alternativeView: boolean): void {
    this.alternativeView = alternativeView;
    const myID = this.game.myPlayer()?.smallID();
    for (const [tile, rail] of this.rails) if (rail.ownerID === myID) this.paint(tile, rail);
  }

  /** Checks some of the rails, and repaints those whose tile has a new owner. */
  updateColors(): void {
    for (let i = Math.ceil(this.rails.size / COLOR_CHECK_STEPS); i > 0; i--) {
      let next = this.nextToCheck.next();
      if (next.done) {
        this.nextToCheck = this.rails.entries();
        next = this.nextToCheck.next();
        if (next.done) return;
      }
      const [tile, rail] = next.value;
      const ownerID = this.game.ownerID(tile);
      if (ownerID === rail.ownerID) continue;
      rail.ownerID = ownerID;
      this.paint(tile, rail);
    }
  }

  /** Expects a context in map coordinates, in which the middle of the map is (0, 0). */
  drawTo(context: CanvasRenderingContext2D, { left, top, width, height }: TileRect): void {
    for (const [index, { canvas }] of this.blocks) {
      const x = (index % this.columns) * BLOCK_SIZE;
      const y = Math.floor(index / this.columns) * BLOCK_SIZE;
      if (x >= left + width || x + BLOCK_SIZE <= left || y >= top + height || y + BLOCK_SIZE <= top)
        continue;
      const { game } = this;
      context.drawImage(
        canvas,
        x - game.width() / 2,
        y - game.height() / 2,
        BLOCK_SIZE,
        BLOCK_SIZE,
      );
    }
  }

  private paint(tile: TileRef, { type, ownerID }: Rail): void {
    const isBridge = this.game.isWater(tile);
    const color = this.colorOf(ownerID);
    this.inBlocks(tile, (context, x, y) => {
      if (isBridge) {
        context.fillStyle = BRIDGE_COLOR;
        fillRects(context, bridgeRects(type), x, y, 1);
      }
      context.fillStyle = color;
      fillRects(context, railRects(type), x, y, 1);
    });
  }

  /** Calls `act` for each block that a rail touches. Near an edge there is more than one. */
  private inBlocks(
    tile: TileRef,
    act: (context: CanvasRenderingContext2D, x: number, y: number) => void,
  ): void {
    const x = this.game.x(tile);
    const y = this.game.y(tile);
    const [before, behind] = PAINT_REACH;
    const lastColumn = Math.min(blockOf(x + behind), this.columns - 1);
    for (let row = blockOf(y - before); row <= blockOf(y + behind); row++) {
      for (let column = blockOf(x - before); column <= lastColumn; column++) {
        const index = row * this.columns + column;
        const context = this.blocks.get(index) ?? createBlock();
        this.blocks.set(index, context);
        act(context, 2 * (x - column * BLOCK_SIZE), 2 * (y - row * BLOCK_SIZE));
      }
    }
  }

  private colorOf(ownerID: number): string {
    const owner = this.game.playerOrNull(ownerID);
    if (this.alternativeView && owner?.isMe()) return OWN_COLOR;
    return owner?.borderColor().toRgbString() ?? "white";
  }

  private clear(tile: TileRef): void {
    const isBridge = this.game.isWater(tile);
    this.inBlocks(tile, (context, x, y) => {
      if (isBridge) context.clearRect(x - 2, y - 2, 5, 6);
      else context.clearRect(x - 1, y - 1, 3, 3);
    });
  }

  private repaint(tile: TileRef): void {
    const rail = this.rails.get(tile);
    if (rail) this.paint(tile, rail);
  }

  private railsAround(tile: TileRef): TileRef[] {
    const { game } = this;
    const found: TileRef[] = [];
    for (let dy = -CLEARED_REACH; dy <= CLEARED_REACH; dy++) {
      for (let dx = -CLEARED_REACH; dx <= CLEARED_REACH; dx++) {
        const neighbor = tile + dy * game.width() + dx;
        if (this.rails.has(neighbor)) found.push(neighbor);
      }
    }
    return found;
  }

  private get columns(): number {
    return blockOf(this.game.width() - 1) + 1;
  }
}

/** Coordinates beyond the left or the upper edge of the map belong to the first block. */
function blockOf(coordinate: number): number {
  return Math.max(0, Math.floor(coordinate / BLOCK_SIZE));
}

function createBlock(): CanvasRenderingContext2D {
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = 2 * BLOCK_SIZE;
  const context = canvas.getContext("2d");
  if (!context) throw new Error("2d context not supported");
  return context;
}
