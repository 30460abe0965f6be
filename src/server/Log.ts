/** What a line tells besides its event: never a token, the id behind a player, or a phone number. */
export type Facts = Readonly<Record<string, string | number | boolean | undefined>>;

/** A match that cannot go on says so at every turn. */
const repeatMs = 10_000;

/** One line for each thing that an operator needs to know. */
export class Log {
  /** How often the errors of the last seconds have come again. */
  private readonly repeats = new Map<string, number>();

  constructor(private readonly write: (line: string) => void) {}

  info(event: string, facts: Facts = {}): void {
    this.put("info", event, facts);
  }

  error(event: string, facts: Facts, error: unknown): void {
    const key = `${event}: ${error}`;
    const repeats = this.repeats.get(key);
    if (repeats !== undefined) {
      this.repeats.set(key, repeats + 1);
      return;
    }
    this.repeats.set(key, 0);
    this.put("error", event, facts);
    this.write(error instanceof Error ? (error.stack ?? error.message) : String(error));
    setTimeout(() => {
      const times = this.repeats.get(key);
      this.repeats.delete(key);
      if (times) this.put("error", event, { again: times });
    }, repeatMs).unref();
  }

  private put(level: string, event: string, facts: Facts): void {
    const told = Object.entries(facts).flatMap(([name, fact]) =>
      fact === undefined ? [] : ` ${name}=${quoted(String(fact))}`,
    );
    this.write(`${new Date().toISOString()} ${level} ${event}${told.join("")}`);
  }
}

/** A text from outside cannot begin a line of its own. */
function quoted(text: string): string {
  return /^[\w.:/-]+$/.test(text) ? text : JSON.stringify(text);
}
