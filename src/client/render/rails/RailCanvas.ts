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

/** The rails that lie on the map, in a picture with four pixels for each tile. */
export class RailCanvas {
  private rails = new Map<TileRef, Rail>();
  private nextToCheck = this.rails.entries();
  /** Made with the first rail: many matches never see one. */
  private context: CanvasRenderingContext2D | null = null;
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
    this.context = null;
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
    if (!this.context) return;
    const x = left - this.game.width() / 2;
    const y = top - this.game.height() / 2;
    context.drawImage(
      this.context.canvas,
      2 * left,
      2 * top,
      2 * width,
      2 * height,
      x,
      y,
      width,
      height,
    );
  }

  private paint(tile: TileRef, { type, ownerID }: Rail): void {
    const { game } = this;
    this.context ??= this.createContext();
    const x = 2 * game.x(tile);
    const y = 2 * game.y(tile);
    if (game.isWater(tile)) {
      this.context.fillStyle = BRIDGE_COLOR;
      fillRects(this.context, bridgeRects(type), x, y, 1);
    }
    this.context.fillStyle = this.colorOf(ownerID);
    fillRects(this.context, railRects(type), x, y, 1);
  }

  private colorOf(ownerID: number): string {
    const owner = this.game.playerOrNull(ownerID);
    if (this.alternativeView && owner?.isMe()) return OWN_COLOR;
    return owner?.borderColor().toRgbString() ?? "white";
  }

  private clear(tile: TileRef): void {
    const { game } = this;
    const x = 2 * game.x(tile);
    const y = 2 * game.y(tile);
    if (game.isWater(tile)) this.context?.clearRect(x - 2, y - 2, 5, 6);
    else this.context?.clearRect(x - 1, y - 1, 3, 3);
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

  private createContext(): CanvasRenderingContext2D {
    const canvas = document.createElement("canvas");
    canvas.width = 2 * this.game.width();
    canvas.height = 2 * this.game.height();
    const context = canvas.getContext("2d");
    if (!context) throw new Error("2d context not supported");
    return context;
  }
}
