import { isPaidFfaLobby, takeoverPrice } from "../../../protocol/lobby/takeover";
import { type Difficulty, PlayerType } from "../../../protocol/vocabulary";
import { assignDifficultyTiers } from "../../../simulation/match/difficultyTiers";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";

export interface NationOffer {
  readonly nation: PlayerView;
  readonly difficulty: Difficulty;
  /** In coins. */
  readonly cost: number;
}

export interface ListedOffer extends NationOffer {
  readonly isAvailable: boolean;
}

const minHumans = 2;
const maxLandShare = 0.35;

/**
 * The nations that the dead player can take over. None while the page is far behind the match: a
 * nation that it shows may be defeated by now.
 */
export function nationOffers(game: GameView): NationOffer[] {
  const config = game.config().gameConfig();
  const me = game.myPlayer();
  if (!isPaidFfaLobby(config) || !me || game.inSpawnPhase() || game.isFarBehind()) return [];
  const players = game.players();
  const nations = players.filter((nation) => canReincarnateIntoNation(players, me, nation));
  if (nations.length === 0) return [];
  const tiers = difficultyTiers(game, players);
  return nations.map((nation) => {
    const id = nation.id();
    const difficulty = tiers.get(id) ?? game.config().nationAIDifficultyForNationId(id);
    return { nation, difficulty, cost: takeoverPrice(config.entryFee ?? 0, difficulty) };
  });
}

/**
 * Updates a list whose prices the player may be about to press. So each offer keeps its place, even
 * if it is no longer available, and new offers follow at the end. Empty without available offers.
 */
export function updateOffers(
  listed: readonly ListedOffer[],
  offers: readonly NationOffer[],
): ListedOffer[] {
  if (offers.length === 0) return [];
  const updated = new Map<string, ListedOffer>();
  for (const offer of listed) updated.set(offer.nation.id(), { ...offer, isAvailable: false });
  for (const offer of offers) updated.set(offer.nation.id(), { ...offer, isAvailable: true });
  return [...updated.values()];
}

/** Excludes the leader, nations with too much land, and matches with fewer than two humans. */
export function canReincarnateIntoNation(
  players: readonly PlayerView[],
  me: PlayerView,
  nation: PlayerView,
): boolean {
  const isDefeated = me.type() === PlayerType.Human && me.hasSpawned() && !me.isAlive();
  const tiles = nation.numTilesOwned();
  const isFree = nation.clientID() === null && nation.isAlive() && tiles > 0;
  if (!isDefeated || nation.type() !== PlayerType.Nation || !isFree) return false;
  const humans = players.filter((player) => player.type() === PlayerType.Human && player.isAlive());
  const lands = players.map((player) => player.numTilesOwned());
  const ownedTiles = lands.reduce((sum, land) => sum + land, 0);
  return (
    humans.length >= minHumans &&
    lands.some((land) => land > tiles) &&
    tiles / ownedTiles <= maxLandShare
  );
}

/** The difficulty of each nation by its id. Calculated if the server has sent no list. */
function difficultyTiers(
  game: GameView,
  players: readonly PlayerView[],
): ReadonlyMap<string, Difficulty> {
  const known = game.config().nationDifficultyTiersMap();
  if (known && known.size > 0) return known;
  const nations = players.filter((player) => player.type() === PlayerType.Nation);
  return assignDifficultyTiers(nations.map((nation) => nation.id()));
}
