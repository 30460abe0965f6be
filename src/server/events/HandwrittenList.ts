import { readFile, stat } from "node:fs/promises";
import { z } from "zod";
import type { Log } from "../Log";

const NamedSchema = z.looseObject({ id: z.string() });

/** A file that the operator writes by hand, and may change at any time. */
export class HandwrittenList<Item extends { id: string }> {
  /** When the file was last changed, in milliseconds since the epoch. 0 without a file. */
  changedAt = 0;
  private items: readonly Item[] = [];

  constructor(
    private readonly file: string,
    private readonly item: z.ZodType<Item>,
    private readonly log: Log,
  ) {}

  /** Empty without a file. After a mistake in the file's syntax, the last list stays. */
  async read(): Promise<readonly Item[]> {
    // Unlike `mtimeMs`, `ctimeMs` changes when a `chmod` lets the server read the file.
    const changedAt = await stat(this.file).then(
      ({ ctimeMs }) => ctimeMs,
      () => 0,
    );
    if (changedAt === this.changedAt) return this.items;
    this.changedAt = changedAt;
    if (changedAt === 0) this.items = [];
    else {
      try {
        const entries = z.array(z.unknown()).parse(JSON.parse(await readFile(this.file, "utf8")));
        this.items = entries.flatMap((entry, index) => this.parseEntry(entry, index));
        this.reportSharedIds();
      } catch (error) {
        this.log.error("file is not a valid list", { file: this.file }, reasonOf(error));
      }
    }
    return this.items;
  }

  /** An invalid entry keeps its last valid version: a typing error must not end a running event. */
  private parseEntry(entry: unknown, index: number): Item[] {
    const { data, error } = this.item.safeParse(entry);
    if (data) return [data];
    const id = NamedSchema.safeParse(entry).data?.id;
    const before = this.items.filter((item) => item.id === id);
    const outcome =
      before.length > 0 ? "invalid entry: its last valid version stays" : "invalid entry left out";
    this.log.error(outcome, { file: this.file, entry: id ?? index + 1 }, reasonOf(error));
    return before;
  }

  /** Events would share their points, and players would see only one of the announcements. */
  private reportSharedIds(): void {
    const ids = this.items.map(({ id }) => id);
    const shared = ids.filter((id, index) => ids.indexOf(id) !== index);
    for (const entry of shared) {
      this.log.errorOnce("several entries have the same id", { file: this.file, entry });
    }
  }
}

function reasonOf(error: unknown): unknown {
  return error instanceof z.ZodError ? z.prettifyError(error) : error;
}
