import { readFile, stat } from "node:fs/promises";
import { z } from "zod";
import type { Log } from "../Log";

const NamedSchema = z.looseObject({ id: z.string() });

/** A file that the operator writes by hand, and may change at any time. */
export class HandwrittenList<Item extends { id: string }> {
  private items: readonly Item[] = [];
  private readAs?: number;

  constructor(
    private readonly file: string,
    private readonly item: z.ZodType<Item>,
    private readonly log: Log,
  ) {}

  /** Without a file there is nothing in the list. A file that is no list changes nothing. */
  async read(): Promise<readonly Item[]> {
    // A `chmod` that lets the server read the file doesn't change the time of the last writing.
    const changedAt = await stat(this.file).then(
      ({ ctimeMs }) => ctimeMs,
      () => undefined,
    );
    if (changedAt === this.readAs) return this.items;
    this.readAs = changedAt;
    if (changedAt === undefined) this.items = [];
    else {
      try {
        const entries = z.array(z.unknown()).parse(JSON.parse(await readFile(this.file, "utf8")));
        this.items = entries.flatMap((entry, index) => this.understand(entry, index));
      } catch (error) {
        this.log.error("file not understood", { file: this.file }, reasonOf(error));
      }
    }
    return this.items;
  }

  /** A slip in a running event must not end the event, so an entry that was good before stays. */
  private understand(entry: unknown, index: number): Item[] {
    const { data, error } = this.item.safeParse(entry);
    if (data) return [data];
    const id = NamedSchema.safeParse(entry).data?.id;
    const before = this.items.filter((item) => item.id === id);
    const outcome = before.length > 0 ? "entry stays as it was" : "entry left out";
    this.log.error(outcome, { file: this.file, entry: id ?? index + 1 }, reasonOf(error));
    return before;
  }
}

function reasonOf(error: unknown): unknown {
  return error instanceof z.ZodError ? z.prettifyError(error) : error;
}
