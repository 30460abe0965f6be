import { SeededRandom } from "../basics/SeededRandom";

/** Draws the same share of every range: 0 makes every chance come true, 0.99 hardly any. */
export function steadyRandom(share: number): SeededRandom {
  const random = new SeededRandom(0);
  random.next = () => share;
  return random;
}
