import { readFile, stat } from "node:fs/promises";
import { z } from "zod";
import type { Log } from "../Log";

/** A file that whoever runs the server writes by hand, and may change at any time. */
export class HandwrittenList<Item> {
  private items: readonly Item[] = [];
  private readAs?: number;

  constructor(
    private readonly file: string,
    private readonly item: z.ZodType<Item>,
    private readonly log: Log,
  ) {}

  /** Without a file there is nothing in it. After a slip of the pen, it stays as it was. */
  async read(): Promise<readonly Item[]> {
    const changedAt = await stat(this.file).then(
      ({ mtimeMs }) => mtimeMs,
      () => undefined,
    );
    if (changedAt === this.readAs) return this.items;
    this.readAs = changedAt;
    if (changedAt === undefined) this.items = [];
    else {
      try {
        this.items = z.array(this.item).parse(JSON.parse(await readFile(this.file, "utf8")));
      } catch (error) {
        const reason = error instanceof z.ZodError ? z.prettifyError(error) : error;
        this.log.error("file not understood", { file: this.file }, reason);
      }
    }
    return this.items;
  }
}
