import type { IntentType, TurnIntent } from "../../../protocol/match/intents";
import type { EncodedTurn } from "../../replay/replayMatch";

/** In characters. Some seconds of a match with 100 players. */
const maxRecentLength = 32 * 1024;

/**
 * The turns that a match has had. Only the latest are kept in memory: older ones are read from the
 * journal page by page, so that players cannot fill the memory with orders.
 */
export class TurnLog {
  /** The number of the next turn. */
  length = 0;
  /**
   * All turns with intents from `recentFrom` on. Matches go on while a client's old turns are read. If
   * the turns of that time had to be read as well, a slow database would never give a client all turns.
   */
  private readonly recent: EncodedTurn[] = [];
  private recentFrom = 0;
  private recentLength = 0;

  constructor(
    private readonly readTurns: (first: number, end: number) => AsyncIterable<EncodedTurn[]>,
  ) {}

  /** For a match of an earlier process. All turns before `length` are in the journal. */
  resume(length: number): void {
    this.length = length;
    this.recentFrom = length;
  }

  /** Adds a turn that is in the journal, and returns it. */
  add(intents: string): EncodedTurn {
    const turn = { turnNumber: this.length++, intents };
    if (intents === "[]") return turn;
    this.recent.push(turn);
    this.recentLength += intents.length;
    while (this.recentLength > maxRecentLength) {
      const [oldest] = this.recent.splice(0, 1);
      this.recentLength -= oldest.intents.length;
      this.recentFrom = oldest.turnNumber + 1;
    }
    return turn;
  }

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
    const isRecent = first >= this.recentFrom;
    const pages = isRecent
      ? [this.recent.filter(({ turnNumber }) => turnNumber >= first)]
      : this.readTurns(first, end);
    for await (const page of pages) {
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

  /** Yields the turns with intents page by page, for replays. */
  pages(end = this.length): AsyncIterable<EncodedTurn[]> {
    return this.readTurns(0, end);
  }
}

export function encodeTurn({ turnNumber, intents }: EncodedTurn): string {
  return `{"turnNumber":${turnNumber},"intents":${intents}}`;
}
