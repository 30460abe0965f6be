import type { TileRef } from "./GameMap";
import { hashTile } from "./TileSet";

const FREE = 0xffffffff;

/** A set in no order, for tiles that come and go all the time. */
export class TileBag implements Iterable<TileRef> {
  private places = new Uint32Array(64).fill(FREE);
  private members = 0;

  get size(): number {
    return this.members;
  }

  add(tile: TileRef): void {
    const place = this.find(tile);
    if (this.places[place] === tile) return;
    this.places[place] = tile;
    this.members++;
    if (2 * this.members > this.places.length) this.grow();
  }

  delete(tile: TileRef): void {
    const { places } = this;
    const mask = places.length - 1;
    let gap = this.find(tile);
    if (places[gap] === FREE) return;
    this.members--;
    // Those behind it move up, unless they would come to stand before the place they belong to.
    for (let i = (gap + 1) & mask; places[i] !== FREE; i = (i + 1) & mask) {
      const way = (i - hashTile(places[i])) & mask;
      if (way < ((i - gap) & mask)) continue;
      places[gap] = places[i];
      gap = i;
    }
    places[gap] = FREE;
  }

  *[Symbol.iterator](): Iterator<TileRef> {
    for (const tile of this.places) if (tile !== FREE) yield tile;
  }

  /** Where the tile is, or belongs. */
  private find(tile: TileRef): number {
    const { places } = this;
    const mask = places.length - 1;
    let place = hashTile(tile) & mask;
    while (places[place] !== FREE && places[place] !== tile) place = (place + 1) & mask;
    return place;
  }

  private grow(): void {
    const { places } = this;
    this.places = new Uint32Array(2 * places.length).fill(FREE);
    for (const tile of places) if (tile !== FREE) this.places[this.find(tile)] = tile;
  }
}
