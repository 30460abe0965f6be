type Envelope = (time: number) => number;

/** Rises from 0 to 1 in `attack` seconds, and falls by 60 dB in `length` seconds after that. */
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

/** Falls from one value towards another. After `length` seconds, 95% of the change is done. */
export function falling(from: number, to: number, length: number): Envelope {
  return (time) => to + (from - to) * Math.exp((-3 * time) / length);
}
