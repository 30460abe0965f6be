import type { TileRef } from "../../../protocol/match/terrain";
import type { GameView } from "../../session/view/GameView";
import { bridgeRects, fillRects, railRects } from "./railShapes";
import type { RailType, TypedRailTile } from "./railTypes";

const BRIDGE_COLOR = "rgb(197,69,72)";
const OWN_COLOR = "#00ff00";
/** A look at the owners of all tiles is spread over so many steps. */
const COLOR_CHECK_STEPS = 120;
/** In tiles: so far, what is cleared can reach into other rails. */
const CLEARED_REACH = 2;
/** The side of a block, in tiles. */
const BLOCK = 256;
/** In tiles to the left and above, and to the right and below: so far reaches the paint of a rail. */
const PAINT_REACH = [1, 2] as const;

interface Rail {
  readonly type: RailType;
  /** How many railroads run over the tile. */
  numOccurence: number;
  /** Whose colour it has. */
  ownerID: number;
}

export interface TileRect {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

/**
 * The rails that lie on the map, in pictures with four pixels for each tile. Each picture shows
 * a block of the map: most of it has no rails, and a change costs as much as its picture is large.
 */
export class RailCanvas {
  private rails = new Map<TileRef, Rail>();
  private nextToCheck = this.rails.entries();
  /** By the place of the block, row after row. Made with its first rail. */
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

  /** Takes a railroad away. What others need of it stays. */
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

  /** In the alternate view the player's own rails stand out. */
  show(alternativeView: boolean): void {
    this.alternativeView = alternativeView;
    const myID = this.game.myPlayer()?.smallID();
    for (const [tile, rail] of this.rails) if (rail.ownerID === myID) this.paint(tile, rail);
  }

  /** Looks at some of the tiles, and paints those anew that were conquered. */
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

  /** In the space of the map, whose middle is (0, 0). */
  drawTo(context: CanvasRenderingContext2D, { left, top, width, height }: TileRect): void {
    for (const [place, { canvas }] of this.blocks) {
      const x = (place % this.columns) * BLOCK;
      const y = Math.floor(place / this.columns) * BLOCK;
      if (x >= left + width || x + BLOCK <= left || y >= top + height || y + BLOCK <= top) continue;
      const { game } = this;
      context.drawImage(canvas, x - game.width() / 2, y - game.height() / 2, BLOCK, BLOCK);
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

  /** Near an edge, a rail reaches into the next block. */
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
        const place = row * this.columns + column;
        const context = this.blocks.get(place) ?? createBlock();
        this.blocks.set(place, context);
        act(context, 2 * (x - column * BLOCK), 2 * (y - row * BLOCK));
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

/** What lies beyond the left and the upper edge belongs to the first one. */
function blockOf(coordinate: number): number {
  return Math.max(0, Math.floor(coordinate / BLOCK));
}

function createBlock(): CanvasRenderingContext2D {
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = 2 * BLOCK;
  const context = canvas.getContext("2d");
  if (!context) throw new Error("2d context not supported");
  return context;
}
