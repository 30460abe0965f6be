import { BackgroundMusic } from "./BackgroundMusic";
import type { AudioPlayer, Sound, Voice } from "./player/AudioPlayer";
import { WebAudioPlayer } from "./player/WebAudioPlayer";
import {
  categoryVoices,
  MAX_ACTIVE_VOICES,
  MAX_STARTS_PER_SECOND,
  QUARANTINE_MS,
  type SoundEffect,
  soundAssetUrl,
  soundEffectDefinitions,
  soundEffectSource,
  useStreamedAudio,
} from "./soundEffects";

interface EffectSound {
  sound: Sound;
  isLoop: boolean;
  /** From 0 to 1, relative to the volume of all effects. */
  gain: number;
}

interface ActiveVoice {
  effect: SoundEffect;
  voice: Voice;
}

/**
 * Plays music and sound effects, and limits how many effects play at once. There is one for
 * the whole page. It loads nothing before the first sound.
 */
export class SoundManager {
  private readonly music: BackgroundMusic;
  private readonly soundEffects = new Map<SoundEffect, EffectSound>();
  private soundEffectsVolume = 1;
  private suspended = false;
  /** Oldest first. */
  private activeVoices: ActiveVoice[] = [];
  private recentStarts: number[] = [];
  private readonly lastStartByEffect = new Map<SoundEffect, number>();
  /** The effects whose files have failed, and the time until which they are not played. */
  private readonly quarantinedUntil = new Map<SoundEffect, number>();

  constructor(private readonly player: AudioPlayer = new WebAudioPlayer()) {
    this.music = new BackgroundMusic(player);
  }

  playBackgroundMusic(): void {
    attempt("playBackgroundMusic", () => this.music.play());
  }

  stopBackgroundMusic(): void {
    attempt("stopBackgroundMusic", () => this.music.stop());
  }

  setBackgroundMusicVolume(volume: number): void {
    attempt("setBackgroundMusicVolume", () => this.music.setVolume(clampVolume(volume)));
  }

  setSoundEffectsVolume(volume: number): void {
    this.soundEffectsVolume = clampVolume(volume);
    for (const { sound, gain } of this.soundEffects.values()) {
      sound.setVolume(this.soundEffectsVolume * gain);
    }
  }

  /** Returns whether the effect plays. `onComplete` is called once, when it ends or is stopped. */
  playSoundEffect(id: SoundEffect, { onComplete }: { onComplete?: () => void } = {}): boolean {
    const started = attempt(`playSoundEffect(${id})`, () => {
      const now = performance.now();
      if (!this.canAcceptStart(id, now)) return false;
      if (!this.hasFreeVoice(id) && !this.tryStealStrategicVoice(id)) return false;
      const { gain } = soundEffectDefinitions[id];
      this.startVoice(id, this.ensureEffectSound(id, false, gain), onComplete);
      this.lastStartByEffect.set(id, now);
      this.recentStarts.push(now);
      return true;
    });
    return started ?? false;
  }

  /** Plays the effect again and again until it is stopped. Another call only changes its volume. */
  startOrUpdateLoopedEffect(id: SoundEffect, relativeGain: number): void {
    if (this.suspended || this.soundEffectsVolume <= 0 || relativeGain <= 0) {
      this.stopLoopedEffect(id);
      return;
    }
    attempt(`startOrUpdateLoopedEffect(${id})`, () => {
      if (!this.player.isAudible || this.isQuarantined(id, performance.now())) return;
      const effect = this.ensureEffectSound(id, true, clampVolume(relativeGain));
      if (!this.activeVoices.some((active) => active.effect === id)) this.startVoice(id, effect);
    });
  }

  stopLoopedEffect(id: SoundEffect): void {
    attempt(`stopLoopedEffect(${id})`, () => this.stopVoices(id));
  }

  /** The music continues. */
  stopAllEffects(): void {
    attempt("stopAllEffects", () => {
      for (const id of this.soundEffects.keys()) this.stopVoices(id);
      this.recentStarts = [];
    });
  }

  /** Makes a phone silent while the player uses another app. */
  suspendForBackground(): void {
    this.suspended = true;
    this.stopAllEffects();
    this.stopBackgroundMusic();
    this.player.setMuted(true);
  }

  /** The music only starts again with the next match. */
  resumeFromBackground(): void {
    this.suspended = false;
    this.player.setMuted(false);
    this.player.resume();
  }

  isSuspended(): boolean {
    return this.suspended;
  }

  private canAcceptStart(id: SoundEffect, now: number): boolean {
    const { cooldownMs } = soundEffectDefinitions[id];
    if (this.suspended || this.soundEffectsVolume <= 0 || !this.player.isAudible) return false;
    if (this.isQuarantined(id, now)) return false;
    if (now - (this.lastStartByEffect.get(id) ?? Number.NEGATIVE_INFINITY) < cooldownMs) {
      return false;
    }
    this.recentStarts = this.recentStarts.filter((start) => now - start < 1000);
    return this.recentStarts.length < MAX_STARTS_PER_SECOND;
  }

  private hasFreeVoice(id: SoundEffect): boolean {
    const { category, maxVoices } = soundEffectDefinitions[id];
    return (
      this.activeVoices.length < MAX_ACTIVE_VOICES &&
      this.activeVoices.filter(({ effect }) => categoryOf(effect) === category).length <
        categoryVoices[category] &&
      this.activeVoices.filter(({ effect }) => effect === id).length < maxVoices
    );
  }

  /** Stops an old explosion, so that a new one can play. */
  private tryStealStrategicVoice(id: SoundEffect): boolean {
    if (categoryOf(id) !== "strategic") return false;
    const oldest =
      this.activeVoices.find(({ effect }) => effect === id) ??
      this.activeVoices.find(({ effect }) => categoryOf(effect) === "strategic");
    if (!oldest) return false;
    this.removeVoice(oldest);
    oldest.voice.stop();
    return true;
  }

  private startVoice(id: SoundEffect, { sound }: EffectSound, onComplete?: () => void): void {
    const voice = sound.play(() => {
      this.removeVoice(active);
      attempt("onComplete", () => onComplete?.());
    });
    const active: ActiveVoice = { effect: id, voice };
    this.activeVoices.push(active);
  }

  private removeVoice(voice: ActiveVoice): void {
    this.activeVoices = this.activeVoices.filter((active) => active !== voice);
  }

  private stopVoices(id: SoundEffect): void {
    this.activeVoices = this.activeVoices.filter(({ effect }) => effect !== id);
    this.soundEffects.get(id)?.sound.stop();
  }

  /** Returns the sound of an effect. A sound either loops or not, so a change needs a new one. */
  private ensureEffectSound(id: SoundEffect, isLoop: boolean, gain: number): EffectSound {
    const volume = this.soundEffectsVolume * gain;
    const known = this.soundEffects.get(id);
    if (known?.isLoop === isLoop) {
      if (known.gain !== gain) known.sound.setVolume(volume);
      known.gain = gain;
      return known;
    }
    this.stopVoices(id);
    const sound = this.player.createSound({
      url: soundAssetUrl(soundEffectSource(id)),
      volume,
      loop: isLoop,
      streamed: useStreamedAudio() && !isLoop,
      onError: (reason) => this.quarantine(id, reason),
    });
    const effect = { sound, isLoop, gain };
    this.soundEffects.set(id, effect);
    return effect;
  }

  private isQuarantined(id: SoundEffect, now: number): boolean {
    return now < (this.quarantinedUntil.get(id) ?? 0);
  }

  private quarantine(id: SoundEffect, reason: string): void {
    if (!this.quarantinedUntil.has(id)) {
      console.warn(`[SoundManager] Quarantining ${id}: ${reason}`);
    }
    this.quarantinedUntil.set(id, performance.now() + QUARANTINE_MS);
  }
}

const categoryOf = (id: SoundEffect) => soundEffectDefinitions[id].category;

function clampVolume(volume: number): number {
  return volume > 0 ? Math.min(1, volume) : 0;
}

/** Logs errors and doesn't throw them, because a match must go on without sound. */
function attempt<T>(what: string, run: () => T): T | undefined {
  try {
    return run();
  } catch (error) {
    console.warn(`[SoundManager] ${what} failed:`, error);
    return undefined;
  }
}

export const soundManager = new SoundManager();
