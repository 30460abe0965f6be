/*
 * Builds the seven seconds of a missile launch from noise, a low saw tone and an irregular
 * crackle. The lasting layers share one loudness curve, so they approach and fade as a single
 * object, while the ignition keeps its own short decay. Everything is then mixed and placed in a
 * large room.
 */
import type { Random } from "../../../Random";
import { saturated } from "../synth/dynamics";
import { falling, path, struck } from "../synth/envelopes";
import { bandpass, highpass, lowpass } from "../synth/filters";
import { noise, pinkNoise, saw, sine } from "../synth/oscillators";
import { inRoom } from "../synth/reverb";
import { layers, type Signal, shaped } from "../synth/signal";
import type { Effect } from "./Effect";

const SECONDS = 7;

/** A missile starts, flies past the listener and disappears in the distance. */
function bombLaunch(random: Random): Signal {
  const ignition = layers(SECONDS, [
    { sound: shaped(sine(1, falling(150, 42, 0.25)), struck(0.8, 0.003)), gain: 0.9 },
    { sound: shaped(highpass(noise(0.5, random), 1800), struck(0.35, 0.01)), gain: 0.25 },
  ]);
  // The peak at 0.7 is the moment of passing. The curve ends at zero so that the engine layers are
  // silent when the buffer ends.
  const distance = path(
    [0, 0],
    [0.05, 0.45],
    [0.7, 1],
    [1.5, 0.95],
    [3, 0.42],
    [4.6, 0.14],
    [6.2, 0.03],
    [7, 0],
  );
  const brightness = path([0, 500], [0.5, 3800], [1.5, 4200], [2.6, 1700], [4.2, 650], [7, 260]);
  const roar = shaped(lowpass(pinkNoise(SECONDS, random), brightness), distance);
  const tone = shaped(
    lowpass(saw(SECONDS, path([0, 48], [0.8, 68], [1.4, 66], [3, 49], [7, 42])), 320),
    distance,
  );
  const air = shaped(
    bandpass(noise(SECONDS, random), path([0, 700], [1.1, 1900], [2.4, 1000], [7, 420]), 4),
    distance,
  );
  const flight = layers(SECONDS, [
    { sound: saturated(roar, 2.2), gain: 0.7 },
    { sound: shaped(crackle(random), distance), gain: 0.5 },
    { sound: tone, gain: 0.3 },
    { sound: air, gain: 0.3 },
    { sound: saturated(ignition, 2), gain: 0.6 },
  ]);
  return inRoom(flight, { decay: 3, size: 1.1, damping: 2200, preDelay: 0.03 }, 0.3, random);
}

/** The irregular crackling of a rocket engine. */
function crackle(random: Random): Signal {
  let burst = 0;
  const torn = noise(SECONDS, random).map((value) => {
    // A new burst starts about once in 625 samples and loses half its strength in about 277.
    // Squaring makes strong bursts rare, and `Math.max` keeps a weak one from cutting a stronger
    // one short.
    if (random.next() < 0.0016) burst = Math.max(burst, random.next() ** 2 * 2.4);
    burst *= 0.9975;
    return value * burst;
  });
  return lowpass(highpass(torn, 350), path([0, 3000], [1.5, 4200], [3, 1500], [7, 400]));
}

export const launch: Effect[] = [
  { id: "bomb-launch", seconds: SECONDS, loudness: -20, sound: bombLaunch },
];
