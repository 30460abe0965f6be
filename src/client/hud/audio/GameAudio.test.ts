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

/** A match that does nothing by itself: the player has small id 1 and 1000 troops. */
let tick: number;
let isPaused: boolean;
let incomingAttacks: Attack[];
let outgoingAttacks: Attack[];

let heard: string[];
let alarm: number;
let endOfImpact: (() => void) | undefined;
let alerts: string[];
let audio: GameAudio;

beforeEach(() => {
  tick = 1000;
  isPaused = false;
  incomingAttacks = [];
  outgoingAttacks = [];
  heard = [];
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
    unit: () => undefined,
  };
  audio = new GameAudio(game as unknown as GameView, {
    playSoundEffect(id: SoundEffect, { onComplete } = {}) {
      heard.push(id);
      endOfImpact = onComplete ?? endOfImpact;
      return true;
    },
    startOrUpdateLoopedEffect: (_id, gain) => {
      alarm = gain;
    },
    stopAllEffects() {},
  });
  audio.onAlert(({ type }) => alerts.push(type));
});

/** Answers what is heard of the tick. */
function pass(records: object[] = [], { silent = false, ticks = 1 } = {}): string[] {
  tick += ticks;
  heard = [];
  const updates: Partial<Record<GameUpdateType, AnyUpdate[]>> = {};
  for (const type of Object.values(GameUpdateType)) {
    if (typeof type === "number") updates[type] = [];
  }
  for (const record of records as AnyUpdate[]) updates[record.type]?.push(record);
  const update = { tick, updates: updates as GameUpdates } as GameUpdate;
  audio.processUpdate(update, { suppressPlayback: silent });
  return heard;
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

it("keeps what was over before the player came, and one sound of a kind for each tick", () => {
  incomingAttacks = [attack("old")];
  expect(pass([bomb(1, UnitType.AtomBomb, "hits")])).toEqual([]);
  expect(alerts).toEqual(["incoming-attack"]);
  expect(pass([bomb(1, UnitType.AtomBomb, "hits")])).toEqual([]);
  expect(
    pass([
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

it("sounds the alarm for as long as bombs come, but not over their impacts or into silence", () => {
  pass();
  pass([inbound(1, MessageType.NUKE_INBOUND), inbound(2, MessageType.HYDROGEN_BOMB_INBOUND)]);
  expect(alarm).toBe(0.5);
  pass([], { silent: true });
  expect(alarm).toBe(0);
  isPaused = true;
  pass();
  expect(alarm).toBe(0);
  isPaused = false;
  expect(pass([bomb(1, UnitType.AtomBomb, "hits")])).toEqual(["nuke-impact"]);
  expect(alarm).toBe(0);
  endOfImpact?.();
  expect(alarm).toBe(0.25);
  expect(pass([bomb(2, UnitType.HydrogenBomb, "stopped")])).toEqual(["sam-intercept"]);
  expect(alarm).toBe(0);
});

it("ends the alarm for a MIRV with its first hit, or when all warheads must have been stopped", () => {
  pass();
  pass([inbound(1, MessageType.MIRV_INBOUND)]);
  pass([bomb(1, UnitType.MIRV, "stopped")]);
  expect(pass([bomb(10, UnitType.MIRVWarhead, "hits")])).toEqual(["mirv-impact"]);
  endOfImpact?.();
  expect(alarm).toBe(0);

  pass([inbound(3, MessageType.MIRV_INBOUND)]);
  pass([bomb(3, UnitType.MIRV, "stopped"), bomb(11, UnitType.MIRVWarhead, "stopped")]);
  pass([], { ticks: 19 });
  expect(alarm).toBe(0.25);
  pass();
  expect(alarm).toBe(0);
});

it("alerts once to an attack that matters, and leaves the player alone for a while", () => {
  const alertsAfter = (attacks: Attack[], ticks = 1) => {
    alerts = [];
    incomingAttacks = attacks;
    pass([], { ticks });
    return alerts.length;
  };
  outgoingAttacks = [{ ...attack("mine"), attackerID: ME, targetID: 3 }];
  expect(
    alertsAfter([attack("revenge", { attackerID: 3 }), attack("small", { troops: 199 })]),
  ).toBe(0);
  expect(alertsAfter([attack("a"), attack("b")])).toBe(1);
  expect(alertsAfter([attack("a"), attack("c")], 149)).toBe(0);
  expect(alertsAfter([attack("c")])).toBe(0);
  expect(alertsAfter([attack("d")])).toBe(1);
});
