import { maxByValue } from "../../basics/maxByValue";
import type { TileRef } from "../../board/GameMap";
import { type BoundingBox, boxContains, tileBoundingBox } from "../../board/geometry";
import type { Game } from "../../model/Game";
import type { Player } from "../../model/Player";
import { ConnectedTiles } from "./ConnectedTiles";

type Tiles = Uint32Array;

/**
 * Hands parts of a player's land that others have surrounded to one of them, and
 * notes where the largest part lies.
 */
export function cedeEnclaves(game: Game, player: Player): void {
  const clusters = game.companion(ConnectedTiles).clustersOf(player.borderTiles().toArray());
  if (clusters.length === 0) {
    player.largestClusterBoundingBox = null;
    return;
  }
  const largest = clusters.reduce((a, b) => (b.length > a.length ? b : a));
  const box = tileBoundingBox(game, largest);
  player.largestClusterBoundingBox = box;

  const encloser = surroundedBySamePlayer(game, player, largest, box);
  if (encloser !== null && !encloser.isFriendly(player)) cede(game, player, largest);
  for (const cluster of clusters) {
    if (cluster !== largest && isSurrounded(game, player, cluster)) cede(game, player, cluster);
  }
}

/** The one player who holds all that lies around a cluster, if there is such a player. */
function surroundedBySamePlayer(
  game: Game,
  player: Player,
  cluster: Tiles,
  box: BoundingBox,
): Player | null {
  const own = player.smallID();
  const around = new Uint32Array(4);
  let encloser = 0;
  for (const tile of cluster) {
    if (game.isOceanShore(tile) || game.isOnEdgeOfMap(tile)) return null;
    const n = game.neighborsInto(tile, around);
    for (let i = 0; i < n; i++) {
      const owner = game.ownerID(around[i]);
      if (owner === own) continue;
      if (owner === 0 || (encloser !== 0 && owner !== encloser)) return null;
      encloser = owner;
    }
    if (encloser === 0) return null;
  }
  const other = game.playerBySmallID(encloser);
  if (!other.isPlayer()) return null;
  return boxContains(tileBoundingBox(game, other.borderTiles().toArray()), box) ? other : null;
}

/** Whether the land of other players lies around a cluster that touches no water. */
function isSurrounded(game: Game, player: Player, cluster: Tiles): boolean {
  const own = player.smallID();
  const around = new Uint32Array(4);
  const foreign: TileRef[] = [];
  for (const tile of cluster) {
    if (game.isShore(tile) || game.isOnEdgeOfMap(tile)) return false;
    const n = game.neighborsInto(tile, around);
    for (let i = 0; i < n; i++) {
      const owner = game.ownerID(around[i]);
      if (owner !== 0 && owner !== own) foreign.push(around[i]);
    }
  }
  if (foreign.length === 0) return false;
  return boxContains(tileBoundingBox(game, foreign), tileBoundingBox(game, cluster));
}

function cede(game: Game, player: Player, cluster: Tiles): void {
  const own = player.smallID();
  if (cluster.some((tile) => game.ownerID(tile) !== own)) return;
  const captor = getCapturingPlayer(game, player, cluster);
  if (captor === null) return;
  const enclave = game.companion(ConnectedTiles).landAround(player, cluster[0]);
  if (enclave.length === player.numTilesOwned()) game.conquerPlayer(captor, player);
  for (const tile of enclave) captor.conquer(tile);
}

/** The strongest attacker among the unfriendly neighbours, else the one with the most contact. */
function getCapturingPlayer(game: Game, player: Player, cluster: Tiles): Player | null {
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
  for (const attack of attacker.outgoingAttacks()) {
    if (attack.target() === target) troops = Math.max(troops, attack.troops());
  }
  return troops;
}
