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
   * A list that brings a client from one turn to the newest. It fills gaps with empty turns
   * by itself, so that only the last one of these is needed.
   */
  since(first: number): string {
    const turns: string[] = [];
    for (let i = first; i < this.length; i++) {
      const intents = this.intents[i];
      if (intents !== noIntents || i === this.length - 1) turns.push(encodeTurn(i, intents));
    }
    return `[${turns.join()}]`;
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
