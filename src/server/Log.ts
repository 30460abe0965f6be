/** What a line tells besides its event: never a token, the id behind a player, or a phone number. */
export type Facts = Readonly<Record<string, string | number | boolean | undefined>>;

/** One line for each thing that an operator needs to know. */
export class Log {
  constructor(private readonly write: (line: string) => void) {}

  info(event: string, facts: Facts = {}): void {
    this.put("info", event, facts);
  }

  error(event: string, facts: Facts, error: unknown): void {
    this.put("error", event, facts);
    this.write(error instanceof Error ? (error.stack ?? error.message) : String(error));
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
