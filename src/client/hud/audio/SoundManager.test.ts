/*
 * Tests the SoundManager with a fake player whose sounds last until a test, or the manager, ends
 * them. The player collects each sound it creates in `sounds`; `soundOf` finds one by file name,
 * and `playing` lists a name for each active voice. Fake timers make cooldowns and limits exact to
 * the millisecond. Voices report their end in a microtask, so tests await a resolved promise
 * before they check what follows from it.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { AudioPlayer, Sound, SoundOptions } from "./player/AudioPlayer";
import { SoundManager } from "./SoundManager";
import { incomingBombAlarmGain, SoundEffect, soundEffectUrl } from "./soundEffects";

/** Plays nothing, and lets the test end its voices. */
class SilentSound implements Sound {
  /**
   * The functions that end the voices still playing, in the order of their start.
   */
  readonly voices: (() => void)[] = [];
  volume: number;

  constructor(readonly options: SoundOptions) {
    this.volume = options.volume;
  }

  play(onEnd: () => void) {
    // The same function serves as `stop` and as the natural end. The check lets `onEnd` run only
    // once per voice.
    const end = () => {
      if (!this.voices.includes(end)) return;
      this.voices.splice(this.voices.indexOf(end), 1);
      queueMicrotask(onEnd);
    };
    this.voices.push(end);
    return { stop: end };
  }

  setVolume(volume: number) {
    this.volume = volume;
  }

  stop() {
    // Iterates over a copy, because each call removes its voice from the array.
    for (const end of [...this.voices]) end();
  }

  fail() {
    // The voices end before the error is reported, but their `onEnd` runs after it, in a
    // microtask.
    this.stop();
    this.options.onError("load error");
  }
}

let player: AudioPlayer & { isAudible: boolean };
let sounds: SilentSound[];
let manager: SoundManager;

/** The last sound that was created for a file. */
const soundOf = (name: string) =>
  sounds.filter(({ options }) => options.url.includes(name)).at(-1)!;
/**
 * The names follow the order in which the sounds were created, not the order in which they
 * started.
 */
const playing = () =>
  sounds.flatMap(({ options, voices }) =>
    voices.map(() => /([\w-]+)\.mp3/.exec(options.url)?.[1] ?? ""),
  );

beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  sounds = [];
  player = {
    isAudible: true,
    createSound: (options) => {
      const sound = new SilentSound(options);
      sounds.push(sound);
      return sound;
    },
    setMuted: vi.fn(),
    resume: vi.fn(),
  };
  manager = new SoundManager(player);
  const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
  // Vitest runs the returned function after each test.
  return () => {
    warn.mockRestore();
    vi.useRealTimers();
  };
});

test("a new explosion stops an old one, but no effect of another category", () => {
  const { NukeImpact, SamIntercept, BombLaunch, BetrayalAlert, IncomingAttack } = SoundEffect;
  const starts = [NukeImpact, SamIntercept, BombLaunch, BetrayalAlert, IncomingAttack];
  // The interception replaces the explosion before it, while the attack alert is refused because
  // the betrayal alert is playing.
  expect(starts.map((id) => manager.playSoundEffect(id))).toEqual([true, true, true, true, false]);
  expect(playing()).toEqual(["sam-intercept", "bomb-launch", "betrayal-alert"]);
  expect(manager.playSoundEffect(BombLaunch)).toBe(true);
  expect(playing()).toEqual(["sam-intercept", "bomb-launch", "betrayal-alert"]);
});

test("an effect can't start again during its cooldown, even after a match", () => {
  const play = () => manager.playSoundEffect(SoundEffect.KaChing);
  expect(play()).toBe(true);
  manager.stopAllEffects();
  // The cooldown lasts 350 ms and survives `stopAllEffects`: a start is refused at 349 ms and
  // allowed one millisecond later.
  vi.advanceTimersByTime(349);
  expect(play()).toBe(false);
  vi.advanceTimersByTime(1);
  expect(play()).toBe(true);
});

test("the impact of a MIRV plays without a gap, and starts again each second", () => {
  const starts: number[] = [];
  // Of 30 attempts, one every 100 ms, only those at 0, 1000 and 2000 ms start. The fake voice
  // never ends by itself, so exactly one must be left after each attempt.
  for (let time = 0; time < 3000; time += 100) {
    if (manager.playSoundEffect(SoundEffect.MirvImpact)) starts.push(time);
    expect(playing()).toEqual(["mirv-impact"]);
    vi.advanceTimersByTime(100);
  }
  expect(starts).toEqual([0, 1000, 2000]);
});

test("at most eight effects start within a second", () => {
  const launch = () => manager.playSoundEffect(SoundEffect.BombLaunch);
  // The limit counts starts, not voices: each launch replaces the one before, so only one is
  // playing after eight starts.
  expect(Array.from({ length: 9 }, launch)).toEqual([...Array(8).fill(true), false]);
  expect(playing()).toEqual(["bomb-launch"]);
  vi.advanceTimersByTime(1000);
  expect(launch()).toBe(true);
});

test("the alarm changes its volume, and keeps other alerts from playing", async () => {
  const alarm = (bombs: number) =>
    manager.startOrUpdateLoopedEffect(SoundEffect.IncomingBomb, incomingBombAlarmGain(bombs));
  alarm(1);
  alarm(3);
  manager.setSoundEffectsVolume(0.5);
  // Three bombs give a gain of 0.75, and 0.75 * 0.5 = 0.375. Both changes reach the voice that is
  // already running, so there is still one alarm.
  expect(soundOf("incoming-bomb")).toMatchObject({ volume: 0.375, options: { loop: true } });
  expect(playing()).toEqual(["incoming-bomb"]);
  expect(manager.playSoundEffect(SoundEffect.BetrayalAlert)).toBe(false);
  alarm(0);
  expect(playing()).toEqual([]);
  expect(manager.playSoundEffect(SoundEffect.BetrayalAlert)).toBe(true);
});

test("onComplete is called once, even if the effect is stopped or fails", async () => {
  const onComplete = vi.fn();
  const play = () => manager.playSoundEffect(SoundEffect.NukeImpact, { onComplete });
  play();
  manager.stopAllEffects();
  await Promise.resolve();
  expect(onComplete).toHaveBeenCalledTimes(1);

  play();
  soundOf("nuke-impact").fail();
  await Promise.resolve();
  // The failure both stops the voice and reports an error, yet this second playback adds only one
  // call.
  expect(onComplete).toHaveBeenCalledTimes(2);
  // A failed effect is refused for a while; after 60 seconds it may be tried again. The second
  // failure logs no further warning.
  expect(play()).toBe(false);
  vi.advanceTimersByTime(60_000);
  expect(play()).toBe(true);
  soundOf("nuke-impact").fail();
  expect(console.warn).toHaveBeenCalledOnce();
});

test("no effect starts while the page is silent", () => {
  player.isAudible = false;
  manager.startOrUpdateLoopedEffect(SoundEffect.IncomingBomb, 1);
  expect(manager.playSoundEffect(SoundEffect.AttackStart)).toBe(false);
  player.isAudible = true;
  // The player is audible again, so this checks suspension as a separate reason for silence.
  manager.suspendForBackground();
  expect(manager.playSoundEffect(SoundEffect.AttackStart)).toBe(false);
  manager.resumeFromBackground();
  expect(manager.playSoundEffect(SoundEffect.AttackStart)).toBe(true);
});

test("music is loaded and played only during a match and above volume 0", () => {
  manager.playBackgroundMusic();
  // The music is wanted, but at volume 0 not even a sound object is created.
  expect(sounds).toEqual([]);
  manager.setBackgroundMusicVolume(0.5);
  expect(playing()).toEqual(["dw4"]);
  manager.setBackgroundMusicVolume(0);
  expect(playing()).toEqual([]);
  manager.setBackgroundMusicVolume(0.5);
  expect(playing()).toEqual(["dw4"]);

  // Suspension ends the music for good: neither resuming nor a new volume brings it back without
  // another call to play.
  manager.suspendForBackground();
  manager.resumeFromBackground();
  manager.setBackgroundMusicVolume(1);
  expect(playing()).toEqual([]);
});

test("the music plays one track after the other, and continues with the next match", async () => {
  manager.setBackgroundMusicVolume(0.5);
  manager.playBackgroundMusic();
  // A second call while a track is playing must not start a second voice.
  manager.playBackgroundMusic();
  expect(playing()).toEqual(["dw4"]);
  // Ends the voice as if the track had finished, which starts the next track.
  soundOf("dw4").voices[0]();
  await Promise.resolve();
  // A volume above 1 is limited to 1.
  manager.setBackgroundMusicVolume(2);
  expect(playing()).toEqual(["duskward"]);
  expect(soundOf("duskward").volume).toBe(1);

  // The stopped voice also reports its end, but BackgroundMusic has already let go of it, so the
  // next track does not start. The following match begins with the same track.
  manager.stopBackgroundMusic();
  await Promise.resolve();
  expect(playing()).toEqual([]);
  manager.playBackgroundMusic();
  expect(playing()).toEqual(["duskward"]);
  // A failure pauses the music instead of skipping to the next track.
  soundOf("duskward").fail();
  await Promise.resolve();
  expect(playing()).toEqual([]);
});

test("sound URLs keep their query, and the alarm gets louder with up to four bombs", () => {
  // The version is appended with "&", because the URL already has a query.
  expect(soundEffectUrl("/a.mp3?b=1")).toMatch(/^\/a\.mp3\?b=1&v=\w+$/);
  // Each bomb adds 0.25, so nine bombs would give 2.25, which is capped at 1.
  expect([0, 1, 3, 9].map(incomingBombAlarmGain)).toEqual([0, 0.25, 0.75, 1]);
});
