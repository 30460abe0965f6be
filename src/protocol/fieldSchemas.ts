import { z } from "zod";

/** The id of a client, a player, a nation or a game. */
export const IdSchema = z.string().regex(/^[a-zA-Z0-9]{8}$/);

export function isValidId(text: string): boolean {
  return IdSchema.safeParse(text).success;
}

/** JSON can contain -0. The schemas turn it into 0. */
const withoutNegativeZero = (value: number) => value + 0;

export const TileSchema = z.int().min(0).overwrite(withoutNegativeZero);

/** Troops or gold. */
export const AmountSchema = z.number().min(0).overwrite(withoutNegativeZero);

/** An index, a turn number or a count. */
export const CountSchema = z.int().min(0).overwrite(withoutNegativeZero);

/** A UUID of any version. */
export const UuidSchema = z.guid();

export const TokenSchema = z.union([UuidSchema, z.jwt()], {
  error: "Token must be a valid UUID or JWT",
});

/** For the names of nations and teams, which come from map files. */
export const SafeTextSchema = z
  .string()
  .regex(
    /^[a-zA-Z0-9\s.,!?@#$%&*()\-_+=[\]{}|;:"'/©®üÜ\u{2000}-\u{3300}\u{1F000}-\u{1FBFF}]{0,1000}$/u,
  );

export const usernameCharacters = /^[\p{L}\p{N}_ [\].]+$/u;
export const UsernameSchema = z.string().min(3).max(27).regex(usernameCharacters);

/**
 * An untrusted list. Checks its length first and stops at the first invalid entry, because
 * thousands of errors take too much time.
 */
export function listOf<Entry extends z.ZodType>(
  entry: Entry,
  maxEntries = Number.POSITIVE_INFINITY,
) {
  return z
    .array(z.unknown())
    .max(maxEntries)
    .transform((inputs, context) => {
      const entries: z.output<Entry>[] = [];
      for (const [index, input] of inputs.entries()) {
        const { data, error } = entry.safeParse(input);
        if (error) {
          const [{ message, path }] = error.issues;
          context.addIssue({ code: "custom", message, path: [index, ...path] });
          return z.NEVER;
        }
        entries.push(data);
      }
      return entries;
    });
}

/** An untrusted record. Checks the number of keys first. */
export function recordOf<Key extends z.ZodType<string, string>, Value extends z.ZodType>(
  key: Key,
  value: Value,
  maxEntries: number,
) {
  return z
    .unknown()
    .refine((record) => isRecord(record) && Object.keys(record).length <= maxEntries)
    .pipe(z.record(key, value));
}

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

/** Removes null fields, for senders that write null instead of leaving a field out. */
export function withoutNullFields(record: unknown): unknown {
  if (!isRecord(record)) return record;
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value !== null));
}
