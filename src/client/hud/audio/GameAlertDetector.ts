import { type GameUpdates, GameUpdateType } from "../../../protocol/match/gameUpdates";
import type { GameView } from "../../session/view/GameView";
import type { PlayerView } from "../../session/view/PlayerView";

/** A player who was attacked may attack back within this time without raising an alert. */
const RETALIATION_WINDOW_TICKS = 150;
/** After an alert, new attacks raise no alert for this time. */
const ALERT_QUIET_TICKS = 150;

export interface GameAlert {
  type: "betrayal" | "incoming-attack";
  tick: number;
}

/** Detects betrayals and large attacks, of which the player must be warned at once. */
export class GameAlertDetector {
  /** The attacks of the last update. Each attack is only checked when it begins. */
  private seenAttackIds = new Set<string>();
  private lastAlertTick: number | null = null;
  /** The tick in which the player attacked each target, by the target's small id. */
  private readonly outgoingAttackTicks = new Map<number, number>();

  /** Returns all betrayals, then at most one alert for attacks. */
  process(game: GameView, updates: GameUpdates): GameAlert[] {
    const me = game.myPlayer();
    if (!me?.isAlive()) {
      this.reset();
      return [];
    }
    const tick = game.ticks();
    this.trackOutgoingAttacks(me, tick);
    return [...this.onBrokeAllianceUpdate(me, updates, tick), ...this.checkForNewAttacks(me, tick)];
  }

  reset(): void {
    this.seenAttackIds.clear();
    this.lastAlertTick = null;
    this.outgoingAttackTicks.clear();
  }

  private trackOutgoingAttacks(me: PlayerView, tick: number): void {
    const ticks = this.outgoingAttackTicks;
    for (const { targetID, retreating } of me.outgoingAttacks()) {
      if (targetID === 0 || retreating) continue;
      const known = ticks.get(targetID);
      if (known === undefined || tick - known >= RETALIATION_WINDOW_TICKS) {
        ticks.set(targetID, tick);
      }
    }
    for (const [targetID, known] of ticks) {
      if (tick - known > RETALIATION_WINDOW_TICKS) ticks.delete(targetID);
    }
  }

  private onBrokeAllianceUpdate(me: PlayerView, updates: GameUpdates, tick: number): GameAlert[] {
    const betrayals = updates[GameUpdateType.BrokeAlliance].filter(
      ({ betrayedID }) => betrayedID === me.smallID(),
    );
    if (betrayals.length > 0) this.lastAlertTick = tick;
    return betrayals.map(() => ({ type: "betrayal", tick }));
  }

  private checkForNewAttacks(me: PlayerView, tick: number): GameAlert[] {
    const attacks = me.incomingAttacks();
    const isQuiet = this.lastAlertTick !== null && tick - this.lastAlertTick < ALERT_QUIET_TICKS;
    const isAlarming = attacks.some(
      ({ id, attackerID, troops, retreating }) =>
        !retreating &&
        !this.seenAttackIds.has(id) &&
        !this.outgoingAttackTicks.has(attackerID) &&
        troops >= me.troops() / 5,
    );
    this.seenAttackIds = new Set(
      attacks
        .filter(({ id, retreating }) => !retreating || this.seenAttackIds.has(id))
        .map(({ id }) => id),
    );
    if (isQuiet || !isAlarming) return [];
    this.lastAlertTick = tick;
    return [{ type: "incoming-attack", tick }];
  }
}
