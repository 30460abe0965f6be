/*
 * Turns each update of a match into sound effects, a looped bomb alarm and alerts for listeners.
 * An update first records launches and ended units, then corrects the set of inbound bombs, and
 * from both derives candidate effects, of which one per category is played. The gain of the alarm
 * is set last, from the bombs that remain and from the impacts still playing. Silent updates do
 * the same bookkeeping, so that nothing old is heard later. After `dispose`, updates and late
 * playback callbacks have no effect on the alarm.
 */
import {
  type GameUpdate,
  type GameUpdates,
  GameUpdateType,
  type UnitUpdate,
} from "../../../protocol/match/gameUpdates";
import { UnitType } from "../../../protocol/vocabulary";
import type { GameView } from "../../session/view/GameView";
import { type GameAlert, GameAlertDetector } from "./GameAlertDetector";
import { InboundBombs } from "./InboundBombs";
import { type SoundManager, soundManager } from "./SoundManager";
import {
  incomingBombAlarmGain,
  type SoundCategory,
  SoundEffect,
  soundEffectDefinitions,
} from "./soundEffects";

interface SoundCandidate {
  effect: SoundEffect;
  /** The alarm is silent while this effect plays, because the bomb has hit the player. */
  pauseIncomingAlarm?: boolean;
}

type AlertListener = (alert: GameAlert) => void;

/** Limits the memory for unit ids in a long match. */
const MAX_TRACKED_UNIT_IDS = 4096;

/**
 * Warheads are not listed, so a splitting MIRV does not sound like new launches.
 */
const LAUNCH_COUNTED_UNIT_TYPES: readonly UnitType[] = [
  UnitType.AtomBomb,
  UnitType.HydrogenBomb,
  UnitType.MIRV,
];

/** Plays sounds and raises alerts for the events of one match. */
export class GameAudio {
  private readonly alertDetector = new GameAlertDetector();
  private readonly alertListeners = new Set<AlertListener>();
  /**
   * Units whose end was handled. A repeated report makes no second sound, and a late warning about
   * such a unit starts no alarm.
   */
  private readonly seenTerminalUnitIds = new Set<number>();
  private readonly seenLaunchUnitIds = new Set<number>();
  private readonly inboundBombs: InboundBombs;
  /** How many effects are playing that keep the alarm silent. */
  private impactHold = 0;
  /** False until the first update, whose events are silent because they may be old. */
  private primed = false;
  private disposed = false;

  constructor(
    private readonly game: GameView,
    private readonly sounds: Pick<
      SoundManager,
      "playSoundEffect" | "startOrUpdateLoopedEffect" | "stopAllEffects"
    > = soundManager,
  ) {
    this.inboundBombs = new InboundBombs(game);
  }

  /** Returns a function that removes the listener. */
  onAlert(listener: AlertListener): () => void {
    this.alertListeners.add(listener);
    return () => this.alertListeners.delete(listener);
  }

  /** Silent updates must be processed, too. Otherwise their sounds would be played later. */
  processUpdate({ updates }: GameUpdate, options: { suppressPlayback: boolean }): void {
    if (this.disposed) return;
    const isSilent = options.suppressPlayback || !this.primed;
    const units = updates[GameUpdateType.Unit];
    const hasLaunch = this.rememberLaunches(units);
    // This must run before `trackIncomingBombs`, because it fills `seenTerminalUnitIds`. A bomb
    // announced and ended in the same update would otherwise be counted as inbound, and a repeated
    // report of its end would be ignored.
    const impacts = this.collectUnitCandidates(units);
    this.inboundBombs.trackIncomingBombs(updates, (id) => this.seenTerminalUnitIds.has(id));
    this.inboundBombs.clearSpentMirvs();
    // The candidates are collected in silent updates, too: collecting them updates the alert
    // detector and notifies the listeners.
    const candidates = [
      ...impacts,
      ...this.collectConquestCandidates(updates),
      ...this.collectAllianceCandidates(updates),
      ...this.raiseAlerts(updates),
    ];
    if (!isSilent) {
      if (hasLaunch) this.sounds.playSoundEffect(SoundEffect.BombLaunch);
      this.emitAggregated(candidates);
    }
    // This comes after the effects, since an impact that has just started must silence the alarm
    // in the same update.
    this.syncIncomingBombAlarm(isSilent);
    this.primed = true;
  }

  dispose(): void {
    // Set first, so that the callbacks of the effects stopped below don't touch the alarm again.
    this.disposed = true;
    this.alertListeners.clear();
    this.alertDetector.reset();
    // Without bombs the gain is 0, so the next call ends the loop.
    this.inboundBombs.clear();
    this.syncIncomingBombAlarm();
    this.sounds.stopAllEffects();
  }

  private rememberLaunches(units: readonly UnitUpdate[]): boolean {
    // The filter visits every unit to remember its id. Calling `some` directly would stop at the
    // first launch, and the others would be heard in a later update. A unit first reported as
    // inactive is remembered without a sound.
    const launches = units.filter(
      ({ unitType, id }) =>
        LAUNCH_COUNTED_UNIT_TYPES.includes(unitType) && remember(this.seenLaunchUnitIds, id),
    );
    return launches.some(({ isActive }) => isActive);
  }

  private collectUnitCandidates(units: readonly UnitUpdate[]): SoundCandidate[] {
    const candidates: SoundCandidate[] = [];
    // Hits are gathered by owner, so many warheads in one update make a single impact.
    const warheadOwners = new Set<number>();
    for (const unit of units) {
      // The order matters: an active unit must not be remembered, or its real end would be
      // skipped.
      if (unit.isActive || !remember(this.seenTerminalUnitIds, unit.id)) continue;
      switch (unit.unitType) {
        case UnitType.AtomBomb:
          candidates.push(this.endOfBomb(unit, SoundEffect.NukeImpact));
          break;
        case UnitType.HydrogenBomb:
          candidates.push(this.endOfBomb(unit, SoundEffect.HydrogenBombImpact));
          break;
        case UnitType.MIRV:
          // No sound yet. The MIRV stays inbound, because its warheads are now in the air.
          this.inboundBombs.split(unit);
          break;
        case UnitType.MIRVWarhead:
          if (unit.reachedTarget) warheadOwners.add(unit.ownerID);
          break;
      }
    }
    if (warheadOwners.size > 0) {
      const pauseIncomingAlarm = this.inboundBombs.clearInboundMirvsForWarheadOwners(warheadOwners);
      candidates.push({ effect: SoundEffect.MirvImpact, pauseIncomingAlarm });
    }
    return candidates;
  }

  private endOfBomb({ id, reachedTarget }: UnitUpdate, impact: SoundEffect): SoundCandidate {
    // The bomb is removed whether it hit or was stopped, but only a hit by a bomb that was inbound
    // silences the alarm.
    const wasInbound = this.inboundBombs.remove(id);
    return reachedTarget
      ? { effect: impact, pauseIncomingAlarm: wasInbound }
      : { effect: SoundEffect.SamIntercept };
  }

  private collectConquestCandidates(updates: GameUpdates): SoundCandidate[] {
    const me = this.game.myPlayer()?.id();
    return updates[GameUpdateType.ConquestEvent]
      .filter(({ conquerorId }) => conquerorId === me)
      .map(() => ({ effect: SoundEffect.KaChing }));
  }

  private collectAllianceCandidates(updates: GameUpdates): SoundCandidate[] {
    const me = this.game.myPlayer()?.smallID();
    const effects: [effect: SoundEffect, isPlayed: boolean][] = [
      [
        SoundEffect.AllianceRequest,
        updates[GameUpdateType.AllianceRequest].some(({ recipientID }) => recipientID === me),
      ],
      [
        SoundEffect.AllianceAccepted,
        updates[GameUpdateType.AllianceRequestReply].some(
          ({ accepted, request: { requestorID, recipientID } }) =>
            accepted && (requestorID === me || recipientID === me),
        ),
      ],
      [
        SoundEffect.AllianceBroken,
        updates[GameUpdateType.BrokeAlliance].some(({ traitorID }) => traitorID === me),
      ],
    ];
    return effects.filter(([, isPlayed]) => isPlayed).map(([effect]) => ({ effect }));
  }

  private raiseAlerts(updates: GameUpdates): SoundCandidate[] {
    const alerts = this.alertDetector.process(this.game, updates);
    for (const alert of alerts) this.notifyListeners(alert);
    // The sound of an attack is left out while bombs are inbound. The listeners have already
    // received the alert.
    return alerts
      .map(({ type }) =>
        type === "betrayal" ? SoundEffect.BetrayalAlert : SoundEffect.IncomingAttack,
      )
      .filter((effect) => effect === SoundEffect.BetrayalAlert || this.inboundBombs.count === 0)
      .map((effect) => ({ effect }));
  }

  private notifyListeners(alert: GameAlert): void {
    // An error in one listener stops neither the other listeners nor the rest of the update.
    for (const listener of this.alertListeners) {
      try {
        listener(alert);
      } catch (error) {
        console.error("[GameAudio] alert listener failed:", error);
      }
    }
  }

  /** Plays only the effect with the highest priority in each category. */
  private emitAggregated(candidates: readonly SoundCandidate[]): void {
    const chosen = new Map<SoundCategory, SoundCandidate>();
    for (const candidate of candidates) {
      const { category, priority } = soundEffectDefinitions[candidate.effect];
      const rival = chosen.get(category);
      // With equal priority the earlier candidate stays. Replacing an entry keeps its place in the
      // map, so effects play in the order in which their categories first appeared.
      if (!rival || priority > soundEffectDefinitions[rival.effect].priority) {
        chosen.set(category, candidate);
      }
    }
    const isBetrayed = chosen.get("alert")?.effect === SoundEffect.BetrayalAlert;
    for (const { effect, pauseIncomingAlarm } of chosen.values()) {
      if (isBetrayed && effect === SoundEffect.AllianceBroken) continue;
      // The hold is counted only if the effect has started, because only then will `onComplete`
      // release it. Counting a refused effect would leave the alarm silent. Two overlapping
      // impacts make a hold of 2, and the alarm returns after both have ended.
      if (!pauseIncomingAlarm) this.sounds.playSoundEffect(effect);
      else if (this.sounds.playSoundEffect(effect, { onComplete: this.onImpactPlaybackComplete })) {
        this.impactHold++;
      }
    }
  }

  /**
   * An arrow function keeps `this` when it is passed as a callback. It restores the alarm at once,
   * without waiting for an update.
   */
  private readonly onImpactPlaybackComplete = (): void => {
    this.impactHold--;
    if (!this.disposed) this.syncIncomingBombAlarm();
  };

  /**
   * The alarm is silent in a paused match, because no update would end it. A silent update can end
   * the alarm, but does not interrupt it: the page may be behind for only a moment.
   */
  private syncIncomingBombAlarm(isSilent = false): void {
    const isAudible = this.impactHold === 0 && !this.game.isPaused();
    const gain = isAudible ? incomingBombAlarmGain(this.inboundBombs.count) : 0;
    if (isSilent && gain > 0) return;
    this.sounds.startOrUpdateLoopedEffect(SoundEffect.IncomingBomb, gain);
  }
}

/** Returns whether the id is new. Removes the oldest id when there are too many. */
function remember(ids: Set<number>, id: number): boolean {
  if (ids.has(id)) return false;
  ids.add(id);
  // A Set iterates in the order of insertion, so the first id is the oldest. With the limit of
  // 4096, adding id number 4097 drops the first one. Seeing an id again does not renew it.
  const [oldest] = ids;
  if (ids.size > MAX_TRACKED_UNIT_IDS) ids.delete(oldest);
  return true;
}
