/*
 * Runs GameAudio against a fake match and a fake sound player. The fakes read and write the
 * variables below, so a test changes the match by assigning to them and then calls `runTick`,
 * which advances the clock, sends one update and returns the effects it played. Effects never end
 * by themselves: a test calls `endOfImpact` to finish an impact. The first update of each
 * GameAudio is silent, which is why most tests begin with an empty tick.
 */
import { beforeEach, expect, it } from "vitest";
import {
  type AnyUpdate,
  type GameUpdate,
  type GameUpdates,
  GameUpdateType,
} from "../../../protocol/match/gameUpdates";
import { MessageType, UnitType } from "../../../protocol/vocabulary";
import type { GameView } from "../../session/view/GameView";
import { GameAudio } from "./GameAudio";
import type { SoundEffect } from "./soundEffects";

interface Attack {
  id: string;
  attackerID: number;
  targetID: number;
  troops: number;
  retreating: boolean;
}

const ME = 1;
const FOE = 2;

/** The state of a fake match, in which the player has 1000 troops. */
let tick: number;
let isPaused: boolean;
let incomingAttacks: Attack[];
let outgoingAttacks: Attack[];

let played: string[];
let alarm: number;
let endOfImpact: (() => void) | undefined;
let alerts: string[];
let audio: GameAudio;

beforeEach(() => {
  tick = 1000;
  isPaused = false;
  incomingAttacks = [];
  outgoingAttacks = [];
  played = [];
  alarm = 0;
  alerts = [];
  const me = {
    id: () => "me",
    smallID: () => ME,
    isAlive: () => true,
    troops: () => 1000,
    incomingAttacks: () => incomingAttacks,
    outgoingAttacks: () => outgoingAttacks,
  };
  const game = {
    myPlayer: () => me,
    ticks: () => tick,
    isPaused: () => isPaused,
    // No unit is known here, so the owner of a MIRV is first learned when it splits.
    unit: () => undefined,
  };
  audio = new GameAudio(game as unknown as GameView, {
    playSoundEffect(id: SoundEffect, { onComplete } = {}) {
      played.push(id);
      // Only impacts that silence the alarm pass a callback. Other effects leave the last one in
      // place.
      endOfImpact = onComplete ?? endOfImpact;
      // GameAudio holds the alarm silent only if the impact reports that it has started.
      return true;
    },
    startOrUpdateLoopedEffect: (_id, gain) => {
      alarm = gain;
    },
    stopAllEffects() {},
  });
  audio.onAlert(({ type }) => alerts.push(type));
});

/** Processes the update of a tick, and returns the effects that it played. */
function runTick(records: object[] = [], { silent = false, ticks = 1 } = {}): string[] {
  tick += ticks;
  played = [];
  const updates: Partial<Record<GameUpdateType, AnyUpdate[]>> = {};
  // The values of a numeric enum also include its names, which are skipped. Each type needs a
  // list, even an empty one, because the code under test calls array methods on it directly.
  for (const type of Object.values(GameUpdateType)) {
    if (typeof type === "number") updates[type] = [];
  }
  for (const record of records as AnyUpdate[]) updates[record.type]?.push(record);
  const update = { tick, updates: updates as GameUpdates } as GameUpdate;
  audio.processUpdate(update, { suppressPlayback: silent });
  return played;
}

const bomb = (id: number, unitType: UnitType, state: "flies" | "hits" | "stopped") => ({
  type: GameUpdateType.Unit,
  id,
  unitType,
  ownerID: FOE,
  isActive: state === "flies",
  reachedTarget: state === "hits",
});
const inbound = (unitID: number, messageType: MessageType, playerID = ME) => ({
  type: GameUpdateType.UnitIncoming,
  unitID,
  playerID,
  messageType,
});
const attack = (id: string, { troops = 500, attackerID = FOE } = {}): Attack => ({
  id,
  attackerID,
  targetID: ME,
  troops,
  retreating: false,
});
const brokenBy = (traitorID: number, betrayedID: number) => ({
  type: GameUpdateType.BrokeAlliance,
  traitorID,
  betrayedID,
  allianceID: 1,
});

it("ignores events from before the player joined, and plays one effect per category", () => {
  incomingAttacks = [attack("old")];
  expect(runTick([bomb(1, UnitType.AtomBomb, "hits")])).toEqual([]);
  // Listeners hear of alerts even in the silent first update.
  expect(alerts).toEqual(["incoming-attack"]);
  expect(runTick([bomb(1, UnitType.AtomBomb, "hits")])).toEqual([]);
  // The hydrogen bomb outranks the atom bomb, two launches make one sound, and the betrayal alert
  // replaces the sound of the player's own broken alliance.
  expect(
    runTick([
      bomb(2, UnitType.AtomBomb, "flies"),
      bomb(3, UnitType.MIRV, "flies"),
      bomb(4, UnitType.AtomBomb, "hits"),
      bomb(5, UnitType.HydrogenBomb, "hits"),
      { type: GameUpdateType.ConquestEvent, conquerorId: "me" },
      brokenBy(ME, FOE),
      brokenBy(FOE, ME),
    ]),
  ).toEqual(["bomb-launch", "hydrogen-bomb-impact", "ka-ching", "betrayal-alert"]);
});

it("plays the alarm while bombs are in the air, but not during impacts and pauses", () => {
  runTick();
  runTick([inbound(1, MessageType.NUKE_INBOUND), inbound(2, MessageType.HYDROGEN_BOMB_INBOUND)]);
  // Each bomb adds 0.25 to the gain.
  expect(alarm).toBe(0.5);
  isPaused = true;
  runTick();
  expect(alarm).toBe(0);
  isPaused = false;
  expect(runTick([bomb(1, UnitType.AtomBomb, "hits")])).toEqual(["nuke-impact"]);
  // Bomb 2 is still in the air, but the impact of bomb 1 holds the alarm silent until it ends.
  // Then one bomb gives 0.25.
  expect(alarm).toBe(0);
  endOfImpact?.();
  expect(alarm).toBe(0.25);
  // An intercepted bomb holds nothing; the alarm ends because no bomb is left.
  expect(runTick([bomb(2, UnitType.HydrogenBomb, "stopped")])).toEqual(["sam-intercept"]);
  expect(alarm).toBe(0);
});

it("neither starts nor interrupts the alarm while the page is behind, but ends it", () => {
  runTick();
  runTick([inbound(1, MessageType.NUKE_INBOUND)], { silent: true });
  expect(alarm).toBe(0);
  runTick();
  runTick([], { silent: true });
  expect(alarm).toBe(0.25);
  // The count falls to 0, and a gain of 0 is passed on even in a silent update.
  runTick([bomb(1, UnitType.AtomBomb, "hits")], { silent: true });
  expect(alarm).toBe(0);
});

it("ends the alarm for a MIRV with its first hit, or after the longest flight of a warhead", () => {
  runTick();
  runTick([inbound(1, MessageType.MIRV_INBOUND)]);
  // A MIRV that ends has split. It still counts as inbound until a warhead of the same owner hits.
  runTick([bomb(1, UnitType.MIRV, "stopped")]);
  expect(runTick([bomb(10, UnitType.MIRVWarhead, "hits")])).toEqual(["mirv-impact"]);
  endOfImpact?.();
  expect(alarm).toBe(0);

  runTick([inbound(3, MessageType.MIRV_INBOUND)]);
  // The warhead was shot down, so only time can end this alarm: 19 ticks after the split it still
  // sounds, and at 20 it stops.
  runTick([bomb(3, UnitType.MIRV, "stopped"), bomb(11, UnitType.MIRVWarhead, "stopped")]);
  runTick([], { ticks: 19 });
  expect(alarm).toBe(0.25);
  runTick();
  expect(alarm).toBe(0);
});

it("raises one alert for a large attack, and no other for some time", () => {
  const alertsAfter = (attacks: Attack[], ticks = 1) => {
    alerts = [];
    incomingAttacks = attacks;
    runTick([], { ticks });
    return alerts.length;
  };
  // The player is attacking player 3, so the attack from there is retaliation. The small attack
  // has 199 troops, just below the limit of 1000 / 5 = 200.
  outgoingAttacks = [{ ...attack("mine"), attackerID: ME, targetID: 3 }];
  expect(
    alertsAfter([attack("revenge", { attackerID: 3 }), attack("small", { troops: 199 })]),
  ).toBe(0);
  expect(alertsAfter([attack("a"), attack("b")])).toBe(1);
  // After 149 ticks the quiet time of 150 still applies, but "c" is remembered as seen. One tick
  // later it therefore raises no alert, while the new "d" does.
  expect(alertsAfter([attack("a"), attack("c")], 149)).toBe(0);
  expect(alertsAfter([attack("c")])).toBe(0);
  expect(alertsAfter([attack("d")])).toBe(1);
});
