import type { Database } from "./openDatabase";

/** A secret that all processes on one database share. The first process creates it. */
export async function sharedSecret(
  database: Database,
  name: string,
  make: () => Uint8Array,
): Promise<Buffer> {
  await database
    .insertInto("secrets")
    .values({ name, value: make() })
    .onConflict((conflict) => conflict.column("name").doNothing())
    .execute();
  const { value } = await database
    .selectFrom("secrets")
    .select("value")
    .where("name", "=", name)
    .executeTakeFirstOrThrow();
  return Buffer.from(value);
}
