import type { TileRef } from "../../../protocol/match/terrain";
import { UnitType } from "../../../protocol/vocabulary";
import type { Theme } from "../../session/colors/Theme";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";
import { MapCanvas, MapImage, packPixel } from "./MapCanvas";

const TRANSPARENT = 0;
const BORDER_ALPHA = 255;
const INTERIOR_ALPHA = 150;
const RIM_ALPHA = 170;
/** How far the border under the pointer goes towards white. */
const HIGHLIGHT = 0.3;

/**
 * Paints who owns the land, in two pictures at once: one in the colours of the players,
 * and one of borders alone that tell how their owners stand to the player at this screen.
 */
export class TerritoryPainter {
  /** Its border stands out among the others of the alternate view. */
  highlighted: PlayerView | null = null;
  private map: MapCanvas;
  private showsAlternate = false;
  private readonly normal: MapImage;
  private readonly alternate: MapImage;
  private readonly defensePostRange: number;
  private readonly rimPixel: number;

  constructor(
    private readonly game: GameView,
    private readonly theme: Theme,
    /** Their owners had no name yet when they were painted. */
    private readonly unknownOwnerTiles: Set<TileRef>,
  ) {
    this.map = new MapCanvas(game.width(), game.height());
    this.normal = new MapImage(game.width(), game.height());
    this.alternate = new MapImage(game.width(), game.height());
    this.rimPixel = packPixel(theme.focusedRimColor(), RIM_ALPHA);
    this.defensePostRange = game.config().defensePostRange();
  }

  /** The pictures stay, whatever happened to the graphics. */
  renewCanvas(): void {
    this.map = new MapCanvas(this.game.width(), this.game.height());
    this.map.markAllStale();
  }

  show(alternate: boolean): void {
    if (alternate === this.showsAlternate) return;
    this.showsAlternate = alternate;
    this.map.markAllStale();
  }

  /** Copies what changed in the rectangle, whose corners belong to it. */
  copy(left: number, top: number, right: number, bottom: number): void {
    this.map.copy(this.showsAlternate ? this.alternate : this.normal, left, top, right, bottom);
  }

  drawTo(context: CanvasRenderingContext2D): void {
    this.map.drawTo(context);
  }

  paint(tile: TileRef): void {
    if (this.game.hasOwner(tile)) {
      this.paintOwned(tile);
      return;
    }
    this.unknownOwnerTiles.delete(tile);
    if (this.game.hasFallout(tile)) this.put(tile, this.fallout(), this.fallout());
    else this.put(tile, TRANSPARENT, TRANSPARENT);
  }

  /** To be called for a tile that has changed: what its neighbours look like depends on it. */
  paintAround(tile: TileRef): void {
    const { game } = this;
    this.paint(tile);
    const me = game.myPlayer()?.smallID();
    const count = game.neighborsInto(tile, neighbors);
    for (let i = 0; i < count; i++) {
      this.paintIfOwned(neighbors[i]);
      if (game.ownerID(neighbors[i]) === me) this.paintRimBeside(neighbors[i], me);
    }
  }

  /** Where the border has moved, its inner line lies one tile further. */
  private paintRimBeside(tile: TileRef, me: number): void {
    const { game } = this;
    const count = game.neighborsInto(tile, neighborsBeyond);
    for (let i = 0; i < count; i++) {
      const beyond = neighborsBeyond[i];
      if (game.ownerID(beyond) === me && !game.isBorder(beyond)) this.paintOwned(beyond);
    }
  }

  paintIfOwned(tile: TileRef): void {
    if (this.game.hasOwner(tile)) this.paintOwned(tile);
  }

  private paintOwned(tile: TileRef): void {
    const { game } = this;
    const owner = game.playerOrNull(game.ownerID(tile));
    if (!owner) {
      game.logUnknownSmallID(game.ownerID(tile));
      this.unknownOwnerTiles.add(tile);
      this.put(tile, TRANSPARENT, TRANSPARENT);
      return;
    }
    this.unknownOwnerTiles.delete(tile);
    if (game.isBorder(tile)) {
      const isDefended = game.hasUnitNearby(
        tile,
        this.defensePostRange,
        UnitType.DefensePost,
        owner.id(),
      );
      const color = owner.borderColor(tile, isDefended);
      this.put(tile, packPixel(color, BORDER_ALPHA), this.relationPixel(owner));
    } else if (owner === game.myPlayer() && this.isBesideBorder(tile)) {
      this.put(tile, this.rimPixel, TRANSPARENT);
    } else {
      this.put(tile, packPixel(owner.territoryColor(tile), INTERIOR_ALPHA), TRANSPARENT);
    }
  }

  private isBesideBorder(tile: TileRef): boolean {
    const count = this.game.neighborsInto(tile, possibleBorder);
    for (let i = 0; i < count; i++) if (this.game.isBorder(possibleBorder[i])) return true;
    return false;
  }

  private fallout(): number {
    return packPixel(this.theme.falloutColor(), INTERIOR_ALPHA);
  }

  /** Whoever only watches has no relations. */
  private relationPixel(owner: PlayerView): number {
    const me = this.game.myPlayer();
    if (!me) return TRANSPARENT;
    const color = this.alternateViewColor(me, owner);
    return packPixel(owner === this.highlighted ? color.lighten(HIGHLIGHT) : color, BORDER_ALPHA);
  }

  private alternateViewColor(me: PlayerView, owner: PlayerView) {
    if (owner === me) return this.theme.selfColor();
    if (owner.isFriendly(me)) return this.theme.allyColor();
    if (owner.hasEmbargo(me)) return this.theme.enemyColor();
    return this.theme.neutralColor();
  }

  private put(tile: TileRef, normal: number, alternate: number): void {
    const { pixels } = this.showsAlternate ? this.alternate : this.normal;
    if (pixels[tile] !== (this.showsAlternate ? alternate : normal)) this.map.markStale(tile);
    this.normal.pixels[tile] = normal;
    this.alternate.pixels[tile] = alternate;
  }
}

// One for each step away from a tile.
const neighbors = new Uint32Array(4);
const neighborsBeyond = new Uint32Array(4);
const possibleBorder = new Uint32Array(4);
