/** What a line tells besides its event: never a token, the id behind a player, or a phone number. */
export type Facts = Readonly<Record<string, string | number | boolean | undefined>>;

/** A match that cannot go on says so at every turn. */
const repeatMs = 10_000;

/** Of all matches that fail in the same way. The others are counted. */
const maxNamed = 20;

interface Failure {
  named: Set<string>;
  again: number;
}

/** One line for each thing that an operator needs to know. */
export class Log {
  /** The errors of the last seconds. */
  private readonly recent = new Map<string, Failure>();
  private readonly loggedOnce = new Set<string>();

  constructor(private readonly write: (line: string) => void) {}

  info(event: string, facts: Facts = {}): void {
    this.put("info", event, facts);
  }

  error(event: string, facts: Facts, error: unknown): void {
    const key = `${event}: ${error}`;
    const failure = this.recent.get(key) ?? this.remember(key, event);
    const whom = JSON.stringify(facts);
    if (failure.named.has(whom) || failure.named.size === maxNamed) {
      failure.again++;
      return;
    }
    failure.named.add(whom);
    this.put("error", event, facts);
    if (failure.named.size === 1) this.write(describe(error));
  }

  /** For a mistake of the operator that every player would bring up again until it is mended. */
  once(event: string, facts: Facts): void {
    const key = `${event}: ${JSON.stringify(facts)}`;
    if (this.loggedOnce.has(key)) return;
    this.loggedOnce.add(key);
    this.put("error", event, facts);
  }

  private remember(key: string, event: string): Failure {
    const failure: Failure = { named: new Set(), again: 0 };
    this.recent.set(key, failure);
    setTimeout(() => {
      this.recent.delete(key);
      if (failure.again) this.put("error", event, { again: failure.again });
    }, repeatMs).unref();
    return failure;
  }

  private put(level: string, event: string, facts: Facts): void {
    const told = Object.entries(facts).flatMap(([name, fact]) =>
      fact === undefined ? [] : ` ${name}=${quoted(String(fact))}`,
    );
    this.write(`${new Date().toISOString()} ${level} ${event}${told.join("")}`);
  }
}

/** With what led to it: "fetch failed" alone tells nobody that a certificate has expired. */
function describe(error: unknown): string {
  if (!(error instanceof Error)) return String(error);
  const text = error.stack ?? error.message;
  return error.cause === undefined ? text : `${text}\nbecause of ${describe(error.cause)}`;
}

/** A text from outside cannot begin a line of its own. */
function quoted(text: string): string {
  return /^[\w.:/-]+$/.test(text) ? text : JSON.stringify(text);
}
