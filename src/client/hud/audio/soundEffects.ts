import { isAppMode } from "../../foundation/page/runtimeConfig";
import { staticAssetUrl } from "../../foundation/staticAssets";

/** The values are the names of the files, without ".mp3". */
export enum SoundEffect {
  KaChing = "ka-ching",
  NukeImpact = "nuke-impact",
  MirvImpact = "mirv-impact",
  HydrogenBombImpact = "hydrogen-bomb-impact",
  SamIntercept = "sam-intercept",
  StructureDestroy = "structure-destroy",
  WarshipSink = "warship-sink",
  ExplosionSmall = "explosion-small",
  AttackStart = "attack-start",
  IncomingAttack = "incoming-attack",
  IncomingBomb = "incoming-bomb",
  BombLaunch = "bomb-launch",
  BetrayalAlert = "betrayal-alert",
  AllianceRequest = "alliance-request",
  AllianceAccepted = "alliance-accepted",
  AllianceBroken = "alliance-broken",
}

/** How many effects of each category may play at once. */
export const categoryVoices = { alert: 1, social: 1, strategic: 2, impact: 3, ui: 2 } as const;
export type SoundCategory = keyof typeof categoryVoices;

/** How many effects may play at once. */
export const MAX_ACTIVE_VOICES = 6;
export const MAX_STARTS_PER_SECOND = 8;

/** How long an effect is not played after its file has failed. */
export const QUARANTINE_MS = 60_000;

export interface SoundEffectDefinition {
  category: SoundCategory;
  /** Of several effects of a category in one tick, only that with the highest priority plays. */
  priority: number;
  /** From 0 to 1, relative to the volume of all effects. */
  gain: number;
  /** The minimum time between two starts. */
  cooldownMs: number;
  /** How many times this effect may play at once. */
  maxVoices: number;
}

function effect(
  category: SoundCategory,
  priority: number,
  gain: number,
  cooldownMs: number,
  maxVoices: number,
): SoundEffectDefinition {
  return { category, priority, gain, cooldownMs, maxVoices };
}

export const soundEffectDefinitions: Readonly<Record<SoundEffect, SoundEffectDefinition>> = {
  [SoundEffect.KaChing]: effect("ui", 20, 0.85, 350, 1),
  [SoundEffect.NukeImpact]: effect("strategic", 90, 1, 0, 2),
  [SoundEffect.MirvImpact]: effect("strategic", 95, 1, 1000, 1),
  [SoundEffect.HydrogenBombImpact]: effect("strategic", 100, 1, 0, 1),
  [SoundEffect.SamIntercept]: effect("strategic", 80, 0.9, 80, 2),
  [SoundEffect.StructureDestroy]: effect("impact", 50, 0.85, 60, 2),
  [SoundEffect.WarshipSink]: effect("impact", 55, 0.9, 80, 2),
  [SoundEffect.ExplosionSmall]: effect("impact", 30, 0.7, 50, 2),
  [SoundEffect.AttackStart]: effect("ui", 40, 0.75, 120, 1),
  [SoundEffect.IncomingAttack]: effect("alert", 85, 0.95, 0, 1),
  [SoundEffect.IncomingBomb]: effect("alert", 95, 0.25, 0, 1),
  [SoundEffect.BombLaunch]: effect("strategic", 88, 0.95, 0, 1),
  [SoundEffect.BetrayalAlert]: effect("alert", 100, 1, 0, 1),
  [SoundEffect.AllianceRequest]: effect("social", 60, 0.8, 200, 1),
  [SoundEffect.AllianceAccepted]: effect("social", 65, 0.85, 200, 1),
  [SoundEffect.AllianceBroken]: effect("social", 70, 0.85, 200, 1),
};

/** Must change with the files, as in their manifest, so that browsers don't use old files. */
const cacheBust = "edd6a406";

export function soundEffectSource(id: SoundEffect): string {
  return soundEffectUrl(`/sounds/effects/${id}.mp3`);
}

export function soundEffectUrl(url: string): string {
  return `${url}${url.includes("?") ? "&" : "?"}v=${cacheBust}`;
}

export function soundAssetUrl(url: string): string {
  return staticAssetUrl(url);
}

/** The phone app has too little memory for decoded sounds. */
export function useStreamedAudio(): boolean {
  return isAppMode();
}

/** The volume of the alarm, from 0 to 1, for the number of bombs on their way to the player. */
export function incomingBombAlarmGain(bombs: number): number {
  return Math.min(4, Math.max(0, bombs)) / 4;
}
