import type { AttackUpdate } from "../../../protocol/match/gameUpdates";
import { PlayerType, UnitType } from "../../../protocol/vocabulary";
import type { UiState } from "../../session/UiState";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";
import type { UnitView } from "../../session/view/UnitView";
import type { IncomingBoats } from "./IncomingBoats";

/** What the player is in the middle of, and what comes at them. */
export interface Fights {
  readonly outgoingAttacks: readonly AttackUpdate[];
  readonly outgoingLandAttacks: readonly AttackUpdate[];
  readonly outgoingBoats: readonly UnitView[];
  readonly incomingAttacks: readonly AttackUpdate[];
  readonly incomingBoats: readonly UnitView[];
}

/** Null in peace. */
export function findFights(game: GameView, invasions: IncomingBoats): Fights | null {
  const me = game.myPlayer();
  if (!me?.isAlive() || game.inSpawnPhase()) return null;
  const attacks = me.outgoingAttacks();
  const fights: Fights = {
    outgoingAttacks: attacks.filter(({ targetID }) => targetID !== 0),
    outgoingLandAttacks: attacks.filter(({ targetID }) => targetID === 0),
    outgoingBoats: me.units(UnitType.TransportShip),
    // There are too many bots, and they hardly hurt.
    incomingAttacks: me
      .incomingAttacks()
      .filter(({ attackerID }) => game.playerOrNull(attackerID)?.type() !== PlayerType.Bot),
    incomingBoats: invasions.underWay(me),
  };
  return Object.values(fights).some((list) => list.length > 0) ? fights : null;
}

/** As many as attack, if the player's attack ratio goes that far. */
export function retaliationTroops(
  attack: AttackUpdate,
  me: PlayerView,
  { attackRatio }: UiState,
): number {
  return Math.min(attack.troops, attackRatio * me.troops());
}
