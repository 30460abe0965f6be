/*
 * Finds land of a player that others have cut off and gives it to a neighbour. The border tiles
 * are grouped into clusters; the largest one stands for the main land and must pass a strict test,
 * while the others pass a looser one. A cluster that passes is widened to the whole connected land
 * behind it before it changes hands. The clusters are computed once at the start, so later steps
 * have to allow for land that has already moved.
 */
import { maxByValue } from "../../basics/maxByValue";
import type { TileRef } from "../../board/GameMap";
import { type BoundingBox, boxContains, tileBoundingBox } from "../../board/geometry";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { ConnectedTiles } from "./ConnectedTiles";

type Tiles = Uint32Array;

/**
 * Gives surrounded parts of a player's land to a neighbour, and updates the bounding box of the
 * largest part.
 */
export function handOverEnclaves(game: Game, player: Player): void {
  const clusters = game.singleton(ConnectedTiles).clustersOf(player.borderTiles().toArray());
  if (clusters.length === 0) {
    player.largestClusterBoundingBox = null;
    return;
  }
  // On a tie the earlier cluster stays the largest.
  const largest = clusters.reduce((a, b) => (b.length > a.length ? b : a));
  const box = tileBoundingBox(game, largest);
  player.largestClusterBoundingBox = box;

  const surroundingPlayer = surroundedBySamePlayer(game, player, largest, box);
  if (surroundingPlayer !== null && !surroundingPlayer.isFriendly(player))
    handOver(game, player, largest);
  // Smaller clusters may border several players, so friendship is not tested here but when the
  // captor is chosen.
  for (const cluster of clusters) {
    if (cluster !== largest && isSurrounded(game, player, cluster)) handOver(game, player, cluster);
  }
}

/** The only player whose land surrounds the cluster, or null. */
function surroundedBySamePlayer(
  game: Game,
  player: Player,
  cluster: Tiles,
  box: BoundingBox,
): Player | null {
  const ownID = player.smallID();
  const neighbors = new Uint32Array(4);
  let surroundingID = 0;
  for (const tile of cluster) {
    if (game.isOceanShore(tile) || game.isOnEdgeOfMap(tile)) return null;
    const n = game.neighborsInto(tile, neighbors);
    for (let i = 0; i < n; i++) {
      const owner = game.ownerID(neighbors[i]);
      if (owner === ownID) continue;
      // Unowned land or a second foreign owner leaves a way out, so the search ends at once.
      if (owner === 0 || (surroundingID !== 0 && owner !== surroundingID)) return null;
      surroundingID = owner;
    }
    // Can be true only after the first tile, because the ID stays set from then on.
    if (surroundingID === 0) return null;
  }
  const other = game.playerBySmallID(surroundingID);
  if (!other.isPlayer()) return null;
  // Touching a single player is not enough, since that player could just as well lie inside this
  // land. The neighbour's box must enclose the cluster's box.
  return boxContains(tileBoundingBox(game, other.borderTiles().toArray()), box) ? other : null;
}

/**
 * Whether the land of other players at the cluster's border reaches around the cluster. Unowned land
 * between them does not matter. False next to water or the edge of the map.
 */
function isSurrounded(game: Game, player: Player, cluster: Tiles): boolean {
  const ownID = player.smallID();
  const neighbors = new Uint32Array(4);
  const foreign: TileRef[] = [];
  for (const tile of cluster) {
    if (game.isShore(tile) || game.isOnEdgeOfMap(tile)) return false;
    const n = game.neighborsInto(tile, neighbors);
    for (let i = 0; i < n; i++) {
      const owner = game.ownerID(neighbors[i]);
      if (owner !== 0 && owner !== ownID) foreign.push(neighbors[i]);
    }
  }
  if (foreign.length === 0) return false;
  // An enclave at x 3 to 4 and y 2 to 3 with foreign tiles on its four sides gives a foreign box
  // of x 2 to 5 and y 1 to 4, which contains it.
  return boxContains(tileBoundingBox(game, foreign), tileBoundingBox(game, cluster));
}

function handOver(game: Game, player: Player, cluster: Tiles): void {
  const ownID = player.smallID();
  // Two clusters can be borders of the same land, for example the outer and inner edge of a ring.
  // Once the first is handed over, the second is out of date and must be skipped.
  if (cluster.some((tile) => game.ownerID(tile) !== ownID)) return;
  const captor = getCapturingPlayer(game, player, cluster);
  if (captor === null) return;
  const enclave = game.singleton(ConnectedTiles).connectedLand(player, cluster[0]);
  // Must come before the loop, which takes tiles away and so changes the number compared here.
  if (enclave.length === player.numTilesOwned()) game.conquerPlayer(captor, player);
  for (const tile of enclave) captor.conquer(tile);
}

/** The unfriendly neighbour with the strongest attack, or else with the longest common border. */
function getCapturingPlayer(game: Game, player: Player, cluster: Tiles): Player | null {
  // Counts touching sides, so a foreign tile that touches two tiles of the cluster counts twice.
  const contacts = new Map<number, number>();
  const count = (neighbor: TileRef): void => {
    const owner = game.ownerID(neighbor);
    if (owner !== 0 && owner !== player.smallID()) {
      contacts.set(owner, (contacts.get(owner) ?? 0) + 1);
    }
  };
  for (const tile of cluster) game.forEachNeighbor(tile, count);

  const rivals = new Map<Player, number>();
  const attackers = new Map<Player, number>();
  for (const [owner, contact] of contacts) {
    const rival = game.playerBySmallID(owner);
    if (!rival.isPlayer() || rival.isFriendly(player)) continue;
    rivals.set(rival, contact);
    attackers.set(rival, strongestAttack(rival, player));
  }
  return maxByValue(attackers) ?? maxByValue(rivals);
}

function strongestAttack(attacker: Player, target: Player): number {
  let troops = 0;
  // Attacks are not added up: 10 and 15 troops count as 15.
  for (const attack of attacker.outgoingAttacks()) {
    if (attack.target() === target) troops = Math.max(troops, attack.troops());
  }
  return troops;
}
