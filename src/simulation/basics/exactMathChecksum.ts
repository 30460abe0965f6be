import { atan2, exp, pow } from "./exactMath";
import { SeededRandom } from "./SeededRandom";

/** A checksum of the bits of 300,000 results. It must be the same in every script engine. */
export function exactMathChecksum(): string {
  const random = new SeededRandom(1);
  const bits = new DataView(new ArrayBuffer(8));
  let checksum = 0;
  const add = (result: number) => {
    bits.setFloat64(0, result);
    checksum = Math.imul(checksum, 31) + bits.getInt32(0);
    checksum = (Math.imul(checksum, 31) + bits.getInt32(4)) | 0;
  };
  for (let i = 0; i < 75_000; i++) {
    add(pow(random.nextInt(1, 4_000_000), random.nextFloat(0.5, 0.8)));
    add(pow(random.nextFloat(0, 100), random.nextFloat(-150, 150)));
    add(exp(random.nextFloat(-50, 50)));
    add(atan2(random.nextInt(-100, 101), random.nextInt(-100, 101)));
  }
  return (checksum >>> 0).toString(16);
}
