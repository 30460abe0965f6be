import type { AttackUpdate } from "../../../protocol/match/gameUpdates";
import { PlayerType, UnitType } from "../../../protocol/vocabulary";
import type { UiState } from "../../session/UiState";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";
import type { UnitView } from "../../session/view/UnitView";
import type { IncomingBoats } from "./IncomingBoats";

/** The attacks of the player, and those against the player. */
export interface Fights {
  readonly outgoingAttacks: readonly AttackUpdate[];
  readonly outgoingLandAttacks: readonly AttackUpdate[];
  readonly outgoingBoats: readonly UnitView[];
  readonly incomingAttacks: readonly AttackUpdate[];
  readonly incomingBoats: readonly UnitView[];
}

/** Null if there are no attacks. */
export function findFights(game: GameView, invasions: IncomingBoats): Fights | null {
  const me = game.myPlayer();
  if (!me?.isAlive() || game.inSpawnPhase()) return null;
  const attacks = me.outgoingAttacks();
  const fights: Fights = {
    outgoingAttacks: attacks.filter(({ targetID }) => targetID !== 0),
    outgoingLandAttacks: attacks.filter(({ targetID }) => targetID === 0),
    outgoingBoats: me.units(UnitType.TransportShip),
    // Attacks of bots are left out, because they are many and do little harm.
    incomingAttacks: me
      .incomingAttacks()
      .filter(({ attackerID }) => game.playerOrNull(attackerID)?.type() !== PlayerType.Bot),
    incomingBoats: invasions.underWay(me),
  };
  return Object.values(fights).some((list) => list.length > 0) ? fights : null;
}

/** As many troops as the attack has, but at most the share that the attack ratio allows. */
export function retaliationTroops(
  attack: AttackUpdate,
  me: PlayerView,
  { attackRatio }: UiState,
): number {
  return Math.min(attack.troops, attackRatio * me.troops());
}
