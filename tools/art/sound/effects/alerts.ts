/*
 * Builds three warning sounds: horns with drums, a blade followed by falling horns, and a siren
 * made to be repeated. The horn sounds stack one voice function at several pitches with `layers`,
 * then place the mix in a shared room. The siren fills a silent buffer with equal rounds and cuts
 * its loop out after the reverb. One random generator passes through the instruments and the room,
 * so the order of those calls is part of the result.
 */
import type { Random } from "../../../Random";
import { dohol, strike } from "../instruments/drums";
import { blade, strikeMetal } from "../instruments/metal";
import { horn } from "../instruments/timbres";
import { performVoice, type Timbre } from "../instruments/voice";
import { saturated } from "../synth/dynamics";
import { path } from "../synth/envelopes";
import { lowpass } from "../synth/filters";
import { saw } from "../synth/oscillators";
import { inRoom, type Room } from "../synth/reverb";
import { layers, mixInto, type Signal, samples, shaped, silence } from "../synth/signal";
import type { Effect } from "./Effect";

const LOUDNESS = -15;
const courtyard: Room = { decay: 0.9, size: 0.5, damping: 3800, preDelay: 0.008 };
const warHorn: Timbre = { ...horn, attack: 0.03, release: 0.07, scoop: 1 };

/** Horns play two notes, the second a fifth higher, with a drum. */
function incomingAttack(random: Random): Signal {
  const length = samples(0.5);
  const call = (root: number) =>
    performVoice(
      [
        { start: 0, duration: 0.11, pitch: root, strength: 0.95 },
        { start: 0.14, duration: 0.24, pitch: root + 7, strength: 1 },
      ],
      length,
      warHorn,
      random,
    );
  // The voices at 57 and 57.06 are almost in tune and beat slowly against each other, while 45
  // lies an octave below. The drum strokes at 0 and 0.14 match the starts of the two notes, so
  // they must move together.
  const sound = layers(0.5, [
    { sound: call(57), gain: 0.5 },
    { sound: call(57.06), gain: 0.45 },
    { sound: call(45), gain: 0.4 },
    { sound: strike("middle", 0.9, dohol, random), gain: 0.5 },
    { sound: strike("middle", 1, dohol, random), gain: 0.5, start: 0.14 },
  ]);
  return inRoom(sound, courtyard, 0.35, random);
}

/** The sound of a sword, followed by falling horns. */
function betrayal(random: Random): Signal {
  const length = samples(0.75);
  const fall = (from: number, to: number) =>
    performVoice(
      [
        { start: 0, duration: 0.16, pitch: from, strength: 1 },
        { start: 0.18, duration: 0.34, pitch: to, strength: 0.95 },
      ],
      length,
      { ...warHorn, glide: 0.09 },
      random,
    );
  // The horns start at 0.09 and their 0.75 seconds end at 0.84, just inside 0.85. Their second
  // note begins at 0.09 + 0.18 = 0.27, together with the second drum stroke.
  const sound = layers(0.85, [
    { sound: strikeMetal(0.6, 1240, blade, random, 0.5), gain: 1 },
    { sound: fall(58, 51), gain: 0.5, start: 0.09 },
    { sound: fall(57, 50), gain: 0.5, start: 0.09 },
    { sound: fall(46, 38), gain: 0.55, start: 0.09 },
    { sound: strike("middle", 1, dohol, random), gain: 0.6, start: 0.09 },
    { sound: strike("middle", 0.8, dohol, random), gain: 0.5, start: 0.27 },
  ]);
  return inRoom(sound, courtyard, 0.4, random);
}

/**
 * A siren that howls twice a second. It is the last of three equal seconds, so that its beginning
 * contains the echo of its end, and the sound can be repeated without a jump.
 */
function incomingBomb(random: Random): Signal {
  const howl = (low: number, high: number) => {
    const pitch = path([0, low], [0.26, high], [0.46, high * 0.94]);
    const voices = layers(0.46, [
      { sound: saw(0.46, pitch), gain: 0.5 },
      { sound: saw(0.46, (time) => pitch(time) * 1.006), gain: 0.5 },
      { sound: saw(0.46, (time) => pitch(time) / 2), gain: 0.35 },
    ]);
    const soft = lowpass(saturated(voices, 1.4), path([0, 900], [0.2, 2600], [0.46, 1100]));
    // The level reaches zero at 0.44, before the voices end at 0.46, so that a howl does not stop
    // with a click.
    return shaped(soft, path([0, 0], [0.035, 0.85], [0.24, 1], [0.44, 0], [0.46, 0]));
  };
  const rounds = silence(3);
  for (let second = 0; second < 3; second++) {
    // The howls fill 0.02 to 0.48 and 0.52 to 0.98 of a second, so none of them crosses the cut at
    // 2.
    mixInto(rounds, howl(494, 740), samples(second + 0.02));
    mixInto(rounds, howl(440, 660), samples(second + 0.52));
  }
  const echo: Room = { decay: 0.5, size: 0.4, damping: 3000, preDelay: 0.006 };
  return inRoom(rounds, echo, 0.2, random).slice(samples(2));
}

export const alerts: Effect[] = [
  { id: "incoming-attack", seconds: 0.5, loudness: LOUDNESS, sound: incomingAttack },
  { id: "incoming-bomb", seconds: 1, loudness: LOUDNESS, loops: true, sound: incomingBomb },
  { id: "betrayal-alert", seconds: 0.85, loudness: LOUDNESS, sound: betrayal },
];
