import type { Game } from "../../src/simulation/model/Game";
import { readState, type StatePart, stateParts } from "./matchState";

export interface MatchDigest {
  tick: number;
  /** The state hash of the match itself. */
  hash: number;
  /** A hash of each part of the state. */
  parts: Record<StatePart, string>;
}

/** Call this after a tick. */
export function digestState(game: Game): MatchDigest {
  const hashes = new Map(stateParts.map((part) => [part, new Hash()]));
  readState(game, (part, _name, value) => {
    const hash = hashes.get(part)!;
    if (typeof value === "string") hash.addText(value);
    else hash.addNumbers(value);
  });
  const parts = Object.fromEntries(
    Array.from(hashes, ([part, hash]) => [part, hash.toString()]),
  ) as MatchDigest["parts"];
  return { tick: game.ticks() - 1, hash: game.hash(), parts };
}

/** Two 32-bit hashes that also depend on the order of the values. */
class Hash {
  private a = 0x811c9dc5;
  private b = 0x9e3779b9;

  addText(text: string): void {
    for (let i = 0; i < text.length; i++) this.add(text.charCodeAt(i));
    this.add(text.length);
  }

  addNumbers(numbers: ArrayLike<number>): void {
    for (let i = 0; i < numbers.length; i++) this.add(numbers[i]);
    this.add(numbers.length);
  }

  toString(): string {
    return [this.a, this.b].map((sum) => (sum >>> 0).toString(16).padStart(8, "0")).join("");
  }

  private add(value: number): void {
    this.a = Math.imul(this.a ^ value, 0x01000193);
    this.a ^= this.a >>> 15;
    this.b = (Math.imul(this.b, 0x85ebca6b) + value) | 0;
    this.b ^= this.b >>> 13;
  }
}
