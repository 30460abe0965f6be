import type { IntentType, TurnIntent } from "../../../protocol/match/intents";
import type { EncodedTurn } from "./Journal";

/**
 * The turns that a match has had. Only their number is kept in memory: intents are read from the
 * journal page by page, so that players cannot fill the memory with orders.
 */
export class TurnLog {
  /** The number of the next turn. */
  length = 0;

  constructor(
    private readonly readTurns: (first: number, end: number) => AsyncIterable<EncodedTurn[]>,
  ) {}

  /**
   * The turns from `first` on, as a JSON list that ends after about `maxLength` characters. Clients
   * fill gaps with empty turns, so an empty turn is only listed at the end.
   */
  async list(first: number, maxLength: number): Promise<{ turns: string; nextTurn: number }> {
    const end = this.length;
    const turns: string[] = [];
    const upTo = (nextTurn: number) => ({ turns: `[${turns.join()}]`, nextTurn });
    let length = 0;
    let nextTurn = first;
    for await (const page of this.readTurns(first, end)) {
      for (const turn of page) {
        const text = encodeTurn(turn);
        length += text.length;
        if (length > maxLength && turns.length > 0) return upTo(nextTurn);
        turns.push(text);
        nextTurn = turn.turnNumber + 1;
      }
    }
    if (nextTurn < end) turns.push(encodeTurn({ turnNumber: end - 1, intents: "[]" }));
    return upTo(Math.max(first, end));
  }

  /** Yields all intents of the given types. */
  async *intentsOfType<Type extends IntentType>(
    ...types: Type[]
  ): AsyncGenerator<TurnIntent & { type: Type }> {
    const hasType = (intent: TurnIntent): intent is TurnIntent & { type: Type } =>
      types.some((type) => type === intent.type);
    for await (const page of this.readTurns(0, this.length)) {
      for (const { intents } of page) {
        // Few turns have such intents. The others need not be parsed.
        if (!types.some((type) => intents.includes(type))) continue;
        yield* (JSON.parse(intents) as TurnIntent[]).filter(hasType);
      }
    }
  }

  /** Yields a JSON list of all turns with intents, for the archive. */
  async *jsonChunks(): AsyncGenerator<string> {
    yield "[";
    let separator = "";
    for await (const page of this.readTurns(0, this.length)) {
      yield separator + page.map(encodeTurn).join();
      separator = ",";
    }
    yield "]";
  }

  /** Yields the intents of every turn as JSON, also of empty turns, for replays. */
  async *intents(end = this.length): AsyncGenerator<string[]> {
    let next = 0;
    for await (const page of this.readTurns(0, end)) {
      yield page.flatMap(({ turnNumber, intents }) => {
        const gap = emptyTurns(turnNumber - next);
        next = turnNumber + 1;
        return [...gap, intents];
      });
    }
    yield emptyTurns(end - next);
  }
}

function emptyTurns(count: number): string[] {
  return new Array(count).fill("[]");
}

export function encodeTurn({ turnNumber, intents }: EncodedTurn): string {
  return `{"turnNumber":${turnNumber},"intents":${intents}}`;
}
