import { randomUuid } from "../../foundation/platform/randomUuid";

/** A name such as "Anon042", for a player who has not chosen one. */
export function generateAnonUsername(): string {
  const number = BigInt(`0x${randomUuid().replaceAll("-", "")}`) % 1000n;
  return `Anon${String(number).padStart(3, "0")}`;
}
