import { atan2, exp, pow } from "./exactMath";
import { SeededRandom } from "./SeededRandom";

/** One number from the exact bits of 300,000 results, to compare script engines by. */
export function exactMathChecksum(): string {
  const random = new SeededRandom(1);
  const bits = new DataView(new ArrayBuffer(8));
  let checksum = 0;
  const take = (result: number) => {
    bits.setFloat64(0, result);
    checksum = Math.imul(checksum, 31) + bits.getInt32(0);
    checksum = (Math.imul(checksum, 31) + bits.getInt32(4)) | 0;
  };
  for (let i = 0; i < 75_000; i++) {
    take(pow(random.nextInt(1, 4_000_000), random.nextFloat(0.5, 0.8)));
    take(pow(random.nextFloat(0, 100), random.nextFloat(-150, 150)));
    take(exp(random.nextFloat(-50, 50)));
    take(atan2(random.nextInt(-100, 101), random.nextInt(-100, 101)));
  }
  return (checksum >>> 0).toString(16);
}
