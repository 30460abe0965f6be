import { SeededRandom } from "../basics/SeededRandom";

/** `next` always returns `value`, from 0 to 1. With 0, `chance` always returns true. */
export function constantRandom(value: number): SeededRandom {
  const random = new SeededRandom(0);
  random.next = () => value;
  return random;
}
