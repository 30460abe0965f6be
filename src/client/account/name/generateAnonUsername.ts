import { randomUuid } from "../../foundation/platform/randomUuid";

/** For players who have not said what to call them. */
export function generateAnonUsername(): string {
  const number = BigInt(`0x${randomUuid().replaceAll("-", "")}`) % 1000n;
  return `Anon${String(number).padStart(3, "0")}`;
}
