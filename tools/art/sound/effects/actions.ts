/*
 * Composes two short sound effects from filtered noise, struck metal and drums. Each one mixes
 * layers with their own gain and start, and places them in the same small room. The exported list
 * passes on the functions without calling them; `renderEffect` sets the final loudness, so the
 * gains matter relative to each other.
 */
import type { Random } from "../../../Random";
import { daf, strike, tombak } from "../instruments/drums";
import { bell, coin, strikeMetal } from "../instruments/metal";
import { path, struck } from "../synth/envelopes";
import { bandpass } from "../synth/filters";
import { noise } from "../synth/oscillators";
import { inRoom, type Room } from "../synth/reverb";
import { layers, type Signal, shaped } from "../synth/signal";
import type { Effect } from "./Effect";

const LOUDNESS = -17;
const chamber: Room = { decay: 0.45, size: 0.25, damping: 6000, preDelay: 0.002 };

/** A cash register opens, and coins fall into it. */
function kaChing(random: Random): Signal {
  const spring = (centre: number) =>
    shaped(bandpass(noise(0.05, random), centre, 1.6), struck(0.04));
  // Start plus length stays within the 0.5 seconds: 0.07 + 0.43 and 0.1 + 0.4 end exactly there.
  return inRoom(
    layers(0.5, [
      { sound: spring(420), gain: 0.8 },
      { sound: spring(1300), gain: 0.8 },
      { sound: spring(2100), gain: 0.7, start: 0.035 },
      { sound: strikeMetal(0.43, 1047, bell, random), gain: 0.3, start: 0.07 },
      { sound: strikeMetal(0.43, 1760, coin, random), gain: 0.35, start: 0.07 },
      { sound: strikeMetal(0.4, 2217, coin, random), gain: 0.35, start: 0.1 },
      { sound: strikeMetal(0.2, 2637, coin, random), gain: 0.13, start: 0.19 },
      { sound: strikeMetal(0.2, 2349, coin, random), gain: 0.1, start: 0.26 },
    ]),
    chamber,
    0.25,
    random,
  );
}

/** Two quick beats on drums, and a rush of air. */
function attackStart(random: Random): Signal {
  // The pairs are time and value: the frequency rises from 700 to 3200 at 0.16 seconds and then
  // falls, while the volume peaks earlier, at 0.11.
  const rush = shaped(
    bandpass(noise(0.25, random), path([0, 700], [0.16, 3200], [0.25, 1800]), 1.3),
    path([0, 0], [0.11, 1], [0.25, 0]),
  );
  return inRoom(
    layers(0.32, [
      { sound: strike("edge", 0.9, tombak, random), gain: 0.9 },
      { sound: strike("edge", 1, daf, random), gain: 0.7, start: 0.085 },
      { sound: strike("middle", 1, tombak, random), gain: 0.6, start: 0.085 },
      { sound: rush, gain: 0.8, start: 0.03 },
    ]),
    chamber,
    0.25,
    random,
  );
}

/**
 * `seconds` should equal the length given to `layers`, because `renderEffect` cuts off what is
 * longer and leaves silence after what is shorter.
 */
export const actions: Effect[] = [
  { id: "ka-ching", seconds: 0.5, loudness: LOUDNESS, sound: kaChing },
  { id: "attack-start", seconds: 0.32, loudness: LOUDNESS, sound: attackStart },
];
