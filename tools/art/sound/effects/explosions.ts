/*
 * Builds the sounds of impacts, interceptions and sinking from one shared model of an explosion.
 * `blast` layers filtered noise, a falling sine and scattered knocks, and the effects differ in
 * its settings and in what they mix around it, such as struck metal, a groan or bubbles. The
 * finished mix then goes through a wide or a near room. Noise, pitches and times come from one
 * random generator, so adding a draw or changing the order of the calls alters what follows.
 */
import type { Random } from "../../../Random";
import { coin, hull, strikeMetal } from "../instruments/metal";
import { saturated } from "../synth/dynamics";
import { falling, path, struck } from "../synth/envelopes";
import { bandpass, highpass, lowpass } from "../synth/filters";
import { noise, pinkNoise, saw, sine } from "../synth/oscillators";
import { inRoom, type Room } from "../synth/reverb";
import { layers, mixInto, type Signal, samples, shaped, silence } from "../synth/signal";
import type { Effect } from "./Effect";

const LOUDNESS = -13;
const openField: Room = { decay: 1.6, size: 0.9, damping: 2600, preDelay: 0.012 };
const closeBy: Room = { decay: 0.5, size: 0.35, damping: 4200, preDelay: 0.004 };

interface Blast {
  /** The final pitch of the shock, in Hz. */
  pitch: number;
  /** How long the fire burns, in seconds. */
  burn: number;
  /**
   * The gain of the bright noise at the very start.
   */
  crack: number;
  /**
   * The gain of the falling pieces, which `rubble` also multiplies by `burn`. Zero mutes them, but
   * their random numbers are still drawn.
   */
  rubble: number;
}

/** An explosion: a crack, a deep shock, fire, and falling rubble. */
function blast(seconds: number, settings: Blast, random: Random): Signal {
  const crack = shaped(highpass(noise(seconds, random), 1400), struck(0.07));
  // The shock drops two octaves to its final pitch: with a pitch of 44 and a burn of 1.7 it goes
  // from 176 Hz to 44 Hz, with a fall time of 0.374 seconds.
  const shock = shaped(
    sine(seconds, falling(settings.pitch * 4, settings.pitch, settings.burn * 0.22)),
    struck(settings.burn * 0.9, 0.002),
  );
  const fire = shaped(
    lowpass(pinkNoise(seconds, random), falling(7000, 260, settings.burn * 0.7)),
    struck(settings.burn, 0.003),
  );
  return layers(seconds, [
    { sound: crack, gain: settings.crack },
    { sound: saturated(shock, 2.6), gain: 0.5 },
    { sound: saturated(fire, 3), gain: 1 },
    { sound: rubble(seconds, settings, random), gain: settings.rubble },
  ]);
}

function rubble(seconds: number, settings: Blast, random: Random): Signal {
  const sound = silence(seconds);
  for (let piece = 0; piece < 26; piece++) {
    // The exponent crowds the pieces towards the beginning. With 1.05 seconds, a draw of 0.5 gives
    // 0.05 + 0.33 * 0.95, about 0.36, instead of 0.525. The latest start is 0.05 before the end,
    // which is also the greatest length of a piece, so none is cut off. `seconds` must be more
    // than 0.1 for this.
    const start = 0.05 + random.next() ** 1.6 * (seconds - 0.1);
    const length = random.between(0.015, 0.05);
    const knock = bandpass(noise(length, random), random.between(350, 2600), 2.2);
    // Later pieces are quieter: one that starts at 0.36 of 1.05 seconds keeps about two thirds of
    // its drawn gain.
    const gain = random.between(0.2, 1) * (1 - start / seconds);
    mixInto(sound, shaped(knock, struck(length)), samples(start), gain * settings.burn);
  }
  return sound;
}

function mirvImpact(random: Random): Signal {
  const warheads = [0, 0.085, 0.15, 0.245, 0.3, 0.41];
  const sound = silence(1.15);
  warheads.forEach((start, index) => {
    const last = index === warheads.length - 1;
    const settings = {
      pitch: random.between(46, 68),
      burn: last ? 1.2 : 0.45,
      crack: 0.5,
      rubble: 0.2,
    };
    // Each blast gets just the time that is left, so all of them end with the buffer: the last one
    // starts at 0.41 and lasts 0.74 seconds. It also burns longer and is louder, which closes the
    // series.
    mixInto(sound, blast(1.15 - start, settings, random), samples(start), last ? 1 : 0.75);
  });
  return inRoom(sound, openField, 0.3, random);
}

function samIntercept(random: Random): Signal {
  // The moment of impact. The approaching noise is highest and loudest here, and the burst starts
  // here too. Its 0.34 seconds end at 0.415, inside the 0.42 of the mix, so a later hit needs a
  // longer effect.
  const hit = 0.075;
  const approach = shaped(
    bandpass(noise(0.1, random), path([0, 900], [hit, 4200]), 1.8),
    path([0, 0], [hit, 1], [0.095, 0]),
  );
  const burst = blast(0.34, { pitch: 105, burn: 0.4, crack: 0.8, rubble: 0.2 }, random);
  const shards = strikeMetal(0.3, 1720, coin, random, -0.4);
  return inRoom(
    layers(0.42, [
      { sound: approach, gain: 0.8 },
      { sound: burst, gain: 0.9, start: hit },
      { sound: shards, gain: 0.14, start: hit + 0.012 },
    ]),
    closeBy,
    0.3,
    random,
  );
}

function structureDestroy(random: Random): Signal {
  // The negative bends let the metal sag while it rings: the first hull falls from 148 Hz to about
  // 130 Hz in its half second.
  const collapse = layers(0.7, [
    { sound: blast(0.7, { pitch: 62, burn: 0.75, crack: 0.55, rubble: 1.2 }, random), gain: 0.9 },
    { sound: strikeMetal(0.5, 148, hull, random, -0.25), gain: 0.3, start: 0.03 },
    { sound: strikeMetal(0.4, 211, hull, random, -0.3), gain: 0.22, start: 0.14 },
  ]);
  return inRoom(collapse, closeBy, 0.35, random);
}

/** A dull explosion, the creaking hull, and air bubbles. */
function warshipSink(random: Random): Signal {
  const seconds = 1.1;
  const groan = shaped(
    bandpass(
      saw(seconds, (time) => 96 - 38 * time + 5 * Math.sin(2 * Math.PI * 7 * time)),
      path([0, 260], [0.5, 520], [1.1, 190]),
      3,
    ),
    path([0, 0], [0.18, 0.3], [0.45, 1], [1.1, 0]),
  );
  const bubbles = silence(seconds);
  for (let bubble = 0; bubble < 22; bubble++) {
    // The latest bubble ends at 1.07, before the buffer does. The factor `1.25 - start` below
    // stays positive over this range, going from 0.95 down to 0.25.
    const start = random.between(0.3, 1);
    const pitch = random.between(190, 620);
    const pop = shaped(
      sine(0.07, (time) => pitch * (1 + 9 * time)),
      struck(0.06, 0.006),
    );
    mixInto(bubbles, pop, samples(start), random.between(0.25, 1) * (1.25 - start));
  }
  const water = shaped(
    lowpass(pinkNoise(seconds, random), path([0, 900], [0.5, 1500], [1.1, 300])),
    path([0, 0], [0.3, 0.5], [0.55, 0.8], [1.1, 0]),
  );
  return inRoom(
    layers(seconds, [
      {
        sound: blast(seconds, { pitch: 50, burn: 0.8, crack: 0.25, rubble: 0.3 }, random),
        gain: 0.6,
      },
      { sound: groan, gain: 1.5 },
      { sound: bubbles, gain: 0.55 },
      { sound: water, gain: 0.4 },
    ]),
    openField,
    0.2,
    random,
  );
}

/**
 * `seconds` repeats the length rendered by each function, so both must change together. Where a
 * layer starts late, its own length is shorter: the main blast of the hydrogen bomb has 1.27
 * seconds after a start at 0.08, which makes 1.35.
 */
export const explosions: Effect[] = [
  {
    id: "nuke-impact",
    seconds: 1.05,
    loudness: LOUDNESS,
    sound: (random) =>
      inRoom(
        blast(1.05, { pitch: 44, burn: 1.7, crack: 0.8, rubble: 0.3 }, random),
        openField,
        0.3,
        random,
      ),
  },
  {
    id: "hydrogen-bomb-impact",
    seconds: 1.35,
    loudness: LOUDNESS,
    // A small explosion is followed by the main one.
    sound: (random) =>
      inRoom(
        layers(1.35, [
          {
            sound: blast(1.35, { pitch: 58, burn: 0.3, crack: 0.9, rubble: 0 }, random),
            gain: 0.6,
          },
          {
            sound: blast(1.27, { pitch: 36, burn: 2.5, crack: 0.6, rubble: 0.25 }, random),
            gain: 1,
            start: 0.08,
          },
        ]),
        openField,
        0.4,
        random,
      ),
  },
  { id: "mirv-impact", seconds: 1.15, loudness: LOUDNESS, sound: mirvImpact },
  { id: "sam-intercept", seconds: 0.42, loudness: LOUDNESS - 1, sound: samIntercept },
  { id: "structure-destroy", seconds: 0.7, loudness: LOUDNESS - 1, sound: structureDestroy },
  { id: "warship-sink", seconds: 1.1, loudness: LOUDNESS - 1, sound: warshipSink },
  {
    id: "explosion-small",
    seconds: 0.35,
    loudness: LOUDNESS - 1,
    sound: (random) =>
      inRoom(
        blast(0.35, { pitch: 82, burn: 0.42, crack: 0.5, rubble: 0.5 }, random),
        closeBy,
        0.25,
        random,
      ),
  },
];
