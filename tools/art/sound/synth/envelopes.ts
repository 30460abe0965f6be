type Envelope = (time: number) => number;

/** Rises within `attack` seconds and has lost 60 dB after another `length` seconds. */
export function struck(length: number, attack = 0.001): Envelope {
  return (time) => (time < attack ? time / attack : Math.exp((-6.908 * (time - attack)) / length));
}

/** Straight lines between points of [seconds, value]. */
export function path(...points: [number, number][]): Envelope {
  return (time) => {
    const next = points.findIndex(([moment]) => moment > time);
    if (next === 0) return points[0][1];
    if (next < 0) return points[points.length - 1][1];
    const [fromTime, from] = points[next - 1];
    const [toTime, to] = points[next];
    return from + ((to - from) * (time - fromTime)) / (toTime - fromTime);
  };
}

/** From one value towards another, most of the way within `length` seconds. */
export function falling(from: number, to: number, length: number): Envelope {
  return (time) => to + (from - to) * Math.exp((-3 * time) / length);
}
