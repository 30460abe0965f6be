const noIntents = "[]";

/** All turns of a match, as the text that goes over the wire. */
export class TurnLog {
  private readonly intents: string[] = [];

  /** The number of the next turn. */
  get length(): number {
    return this.intents.length;
  }

  add(intents: string): void {
    // Most turns are empty and share one text.
    this.intents.push(intents === noIntents ? noIntents : intents);
  }

  /** For turns that nobody can have filled. */
  fillUpTo(length: number): void {
    while (this.length < length) this.add(noIntents);
  }

  /**
   * A list that brings a client from one turn to the newest, or as far as its length allows.
   * The client fills gaps with empty turns by itself, so that only the last one of these is
   * needed.
   */
  list(first: number, mostLength: number): { turns: string; nextTurn: number } {
    const turns: string[] = [];
    let length = 0;
    let nextTurn = first;
    for (; nextTurn < this.length; nextTurn++) {
      const intents = this.intents[nextTurn];
      if (intents === noIntents && nextTurn < this.length - 1) continue;
      const turn = encodeTurn(nextTurn, intents);
      length += turn.length;
      if (length > mostLength && turns.length > 0) break;
      turns.push(turn);
    }
    return { turns: `[${turns.join()}]`, nextTurn };
  }

  /** The intents of every turn, for replays. */
  texts(): readonly string[] {
    return this.intents;
  }

  /** Those with intents, for the archive. */
  filled(): string {
    const turns = this.intents.flatMap((intents, turnNumber) =>
      intents === noIntents ? [] : [encodeTurn(turnNumber, intents)],
    );
    return `[${turns.join()}]`;
  }
}

export function encodeTurn(turnNumber: number, intents: string): string {
  return `{"turnNumber":${turnNumber},"intents":${intents}}`;
}
