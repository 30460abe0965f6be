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
/** Added to the lightness, from 0 to 1, of the border under the pointer. */
const HIGHLIGHT = 0.3;

/**
 * Paints the land of all players into two images: one in the colours of the players, and one
 * for the alternate view. That one shows only borders, coloured by the relation between their
 * owner and this page's player.
 */
export class TerritoryPainter {
  /** The player whose border is lighter in the alternate view. */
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
    /** Tiles that were painted before the game view knew their owners. */
    private readonly unknownOwnerTiles: Set<TileRef>,
  ) {
    this.map = new MapCanvas(game.width(), game.height());
    this.normal = new MapImage(game.width(), game.height());
    this.alternate = new MapImage(game.width(), game.height());
    this.rimPixel = packPixel(theme.focusedRimColor(), RIM_ALPHA);
    this.defensePostRange = game.config().defensePostRange();
  }

  /** Replaces a lost canvas. The images are still there to be copied. */
  renewCanvas(): void {
    this.map = new MapCanvas(this.game.width(), this.game.height());
    this.map.markAllStale();
  }

  show(alternate: boolean): void {
    if (alternate === this.showsAlternate) return;
    this.showsAlternate = alternate;
    this.map.markAllStale();
  }

  /** Copies the changes in a rectangle of tiles, which includes `right` and `bottom`. */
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

  /** Paints a changed tile and its neighbours, which may have become borders. */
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

  /** The rim lies one tile inside the player's border, and moves with it. */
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

  /** Transparent for a spectator, who has no relations. */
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

// Reused for speed. Nested loops over neighbours need separate arrays.
const neighbors = new Uint32Array(4);
const neighborsBeyond = new Uint32Array(4);
const possibleBorder = new Uint32Array(4);
