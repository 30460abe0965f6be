/** The key with the largest value, the first of several. Null if no value is above 0. */
export function maxByValue<K>(values: ReadonlyMap<K, number>): K | null {
  let best: K | null = null;
  let largest = 0;
  for (const [key, value] of values) {
    if (value > largest) {
      best = key;
      largest = value;
    }
  }
  return best;
}
