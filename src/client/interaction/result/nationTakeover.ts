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
const largestShare = 0.35;

/**
 * The nations in whose place the player can go on, as long as the player is dead. Whoever has yet
 * to catch up would pay for one that may be gone by now.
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
 * The list goes on while somebody is about to press one of its prices: each offer keeps its place,
 * also when it can't be had any more, and new ones come last. It ends with the last price.
 */
export function updateOffers(
  listed: readonly ListedOffer[],
  offers: readonly NationOffer[],
): ListedOffer[] {
  if (offers.length === 0) return [];
  const places = new Map<string, ListedOffer>();
  for (const offer of listed) places.set(offer.nation.id(), { ...offer, isAvailable: false });
  for (const offer of offers) places.set(offer.nation.id(), { ...offer, isAvailable: true });
  return [...places.values()];
}

/** Nobody can buy the lead, nor a match that is as good as over. */
export function canReincarnateIntoNation(
  players: readonly PlayerView[],
  me: PlayerView,
  nation: PlayerView,
): boolean {
  const isGone = me.type() === PlayerType.Human && me.hasSpawned() && !me.isAlive();
  const tiles = nation.numTilesOwned();
  const isStanding = nation.clientID() === null && nation.isAlive() && tiles > 0;
  if (!isGone || nation.type() !== PlayerType.Nation || !isStanding) return false;
  const humans = players.filter((player) => player.type() === PlayerType.Human && player.isAlive());
  const lands = players.map((player) => player.numTilesOwned());
  const ownedTiles = lands.reduce((sum, land) => sum + land, 0);
  return (
    humans.length >= minHumans &&
    lands.some((land) => land > tiles) &&
    tiles / ownedTiles <= largestShare
  );
}

/** By nation. Who joins late may not have been told; everybody can work it out. */
function difficultyTiers(
  game: GameView,
  players: readonly PlayerView[],
): ReadonlyMap<string, Difficulty> {
  const known = game.config().nationDifficultyTiersMap();
  if (known && known.size > 0) return known;
  const nations = players.filter((player) => player.type() === PlayerType.Nation);
  return assignDifficultyTiers(nations.map((nation) => nation.id()));
}
