/** The details of an event. Must not contain tokens, persistent ids or phone numbers. */
export type LogFields = Readonly<Record<string, string | number | boolean | undefined>>;

/** Logs the same error once in this time, since a match can fail at every turn. */
const repeatMs = 10_000;

/** More lines with the same error are only counted. */
const maxLines = 20;

interface Failure {
  lines: Set<string>;
  repeats: number;
}

/** Writes one line for each event that an operator needs to know. */
export class Log {
  /** The errors of the last seconds, by event and message. */
  private readonly recent = new Map<string, Failure>();
  private readonly loggedOnce = new Set<string>();

  constructor(private readonly write: (line: string) => void) {}

  info(event: string, fields: LogFields = {}): void {
    this.writeEvent("info", event, fields);
  }

  error(event: string, fields: LogFields, error: unknown): void {
    const key = `${event}: ${error}`;
    const failure = this.recent.get(key) ?? this.remember(key, event);
    const line = JSON.stringify(fields);
    if (failure.lines.has(line) || failure.lines.size === maxLines) {
      failure.repeats++;
      return;
    }
    failure.lines.add(line);
    this.writeEvent("error", event, fields);
    if (failure.lines.size === 1) this.write(describe(error));
  }

  /** For a mistake of the operator, which would otherwise be logged for every player. */
  errorOnce(event: string, fields: LogFields): void {
    const key = `${event}: ${JSON.stringify(fields)}`;
    if (this.loggedOnce.has(key)) return;
    this.loggedOnce.add(key);
    this.writeEvent("error", event, fields);
  }

  private remember(key: string, event: string): Failure {
    const failure: Failure = { lines: new Set(), repeats: 0 };
    this.recent.set(key, failure);
    setTimeout(() => {
      this.recent.delete(key);
      if (failure.repeats) this.writeEvent("error", event, { repeats: failure.repeats });
    }, repeatMs).unref();
    return failure;
  }

  private writeEvent(level: string, event: string, fields: LogFields): void {
    const texts = Object.entries(fields).flatMap(([name, value]) =>
      value === undefined ? [] : ` ${name}=${quoted(String(value))}`,
    );
    this.write(`${new Date().toISOString()} ${level} ${event}${texts.join("")}`);
  }
}

/** Includes the causes: "fetch failed" alone does not say that a certificate has expired. */
function describe(error: unknown): string {
  if (!(error instanceof Error)) return String(error);
  const text = error.stack ?? error.message;
  return error.cause === undefined ? text : `${text}\ncaused by ${describe(error.cause)}`;
}

/** A text from a client must not look like another log line. */
function quoted(text: string): string {
  return /^[\w.:/-]+$/.test(text) ? text : JSON.stringify(text);
}
