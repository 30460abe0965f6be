import type { TileRef } from "../../protocol/match/terrain";
import type { GameView } from "../session/view/GameView";
import type { PlayerView } from "../session/view/PlayerView";

/** Free land in the south-west, where the learner has room. */
export function findTutorialSpawnTile(game: GameView): TileRef | null {
  const [left, right] = [Math.floor(game.width() * 0.2), Math.floor(game.width() * 0.55)];
  for (let y = Math.floor(game.height() * 0.45); y < game.height(); y++) {
    for (let x = left; x < right; x++) {
      const tile = game.ref(x, y);
      if (game.isLand(tile) && !game.hasOwner(tile)) return tile;
    }
  }
  return null;
}

/** The distance between the two players over land, in tiles. */
const opponentDistance = 22;

/** A tile between the learner and the coast, so that the learner reaches the sea after winning. */
export function findOpponentSpawnTile(game: GameView, learner: TileRef): TileRef | null {
  const from = new Map<TileRef, TileRef>([[learner, learner]]);
  let ring = [learner];
  let end = learner;
  for (let distance = 0; ring.length > 0; distance++) {
    const coast = ring.find((tile) => game.isOceanShore(tile));
    end = coast ?? ring[0];
    if (coast !== undefined && distance >= opponentDistance) break;
    const next: TileRef[] = [];
    for (const tile of ring) {
      for (const neighbor of game.neighbors(tile)) {
        if (!game.isLand(neighbor) || from.has(neighbor)) continue;
        from.set(neighbor, tile);
        next.push(neighbor);
      }
    }
    ring = next;
  }
  const path = [end];
  for (let tile = end; tile !== learner; path.push(tile)) tile = from.get(tile) ?? learner;
  return path.at(-1 - opponentDistance) ?? (end === learner ? null : end);
}

/** The tile under the player's name. Null if the player has lost this tile meanwhile. */
export function findMiddleTile(game: GameView, player: PlayerView): TileRef | null {
  const place = player.nameLocation();
  if (!place) return null;
  const [x, y] = [Math.round(place.x), Math.round(place.y)];
  const isOwn = game.isValidCoord(x, y) && game.ownerID(game.ref(x, y)) === player.smallID();
  return isOwn ? game.ref(x, y) : null;
}

/** A tile that a boat can reach. Null if the player has no land at the sea. */
export function findSeaTile(game: GameView, player: PlayerView): TileRef | null {
  const owner = player.smallID();
  const tiles = game.width() * game.height();
  for (let tile = 0; tile < tiles; tile++) {
    if (game.ownerID(tile) === owner && game.isOceanShore(tile)) return tile;
  }
  return null;
}

/** With `coastal`, returns a tile at the coast if there is one, and otherwise any tile. */
export function findPlayerTile(
  game: GameView,
  player: PlayerView,
  coastal: boolean,
): TileRef | null {
  const owner = player.smallID();
  const tiles = game.width() * game.height();
  let found: TileRef | null = null;
  for (let tile = 0; tile < tiles; tile++) {
    if (game.ownerID(tile) !== owner) continue;
    found = tile;
    if (!coastal || isCoastalTile(game, tile)) break;
  }
  return found;
}

export function isCoastalTile(game: GameView, tile: TileRef): boolean {
  return game.neighbors(tile).some((neighbor) => !game.isLand(neighbor));
}
