import type { Random } from "../../../Random";
import { bell, strikeMetal } from "../instruments/metal";
import { oud, pluck, type StringInstrument, santur } from "../instruments/pluckedString";
import { frequencyOf } from "../instruments/voice";
import { inRoom, type Room } from "../synth/reverb";
import { type Layer, layers, type Signal } from "../synth/signal";
import type { Effect } from "./Effect";

const LOUDNESS = -17;
const chamber: Room = { decay: 0.6, size: 0.3, damping: 5000, preDelay: 0.003 };

/** Notes of [start in seconds, pitch, strength] on one instrument. */
function played(
  notes: [number, number, number][],
  instrument: StringInstrument,
  random: Random,
): Layer[] {
  return notes.map(([start, pitch, strength]) => ({
    sound: pluck(frequencyOf(pitch), strength, instrument, random),
    gain: 1,
    start,
  }));
}

/** Two notes upwards, like a question. */
function request(random: Random): Signal {
  const question = played(
    [
      [0, 69, 0.7],
      [0.09, 74, 0.85],
    ],
    santur,
    random,
  );
  return inRoom(layers(0.32, question), chamber, 0.3, random);
}

/** The answer to the request: the same two notes, continued to a bright chord. */
function accepted(random: Random): Signal {
  const answer = played(
    [
      [0, 69, 0.7],
      [0.06, 74, 0.75],
      [0.12, 78, 0.8],
      [0.18, 81, 0.9],
    ],
    santur,
    random,
  );
  const shine = {
    sound: strikeMetal(0.22, frequencyOf(93), bell, random),
    gain: 0.06,
    start: 0.18,
  };
  return inRoom(layers(0.4, [...answer, shine]), chamber, 0.35, random);
}

/** The first note of the request, followed by low notes that do not fit together. */
function broken(random: Random): Signal {
  const dull: StringInstrument = { ...oud, sustain: 0.9, knock: 0.5 };
  const refusal = [
    ...played([[0, 69, 0.8]], santur, random),
    ...played(
      [
        [0.1, 63, 0.95],
        [0.104, 62, 0.95],
        [0.108, 50, 1],
      ],
      dull,
      random,
    ),
  ];
  return inRoom(layers(0.45, refusal), chamber, 0.3, random);
}

export const diplomacy: Effect[] = [
  { id: "alliance-request", seconds: 0.32, loudness: LOUDNESS, sound: request },
  { id: "alliance-accepted", seconds: 0.4, loudness: LOUDNESS, sound: accepted },
  { id: "alliance-broken", seconds: 0.45, loudness: LOUDNESS, sound: broken },
];
