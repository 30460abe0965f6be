import { buffer } from "node:stream/consumers";
import { pipeline } from "node:stream/promises";
import { promisify } from "node:util";
import { createGzip, gunzip } from "node:zlib";
import { bigintReplacer } from "../../protocol/match/gameRecord";
import type { GameRecord } from "../../protocol/match/gameRecordSchema";

const unpack = promisify(gunzip);

export type ArchivedMatch = Omit<GameRecord, "turns">;

/** `turns` is a JSON list in any number of chunks. */
export function packRecord(
  record: ArchivedMatch,
  turns: Iterable<string> | AsyncIterable<string>,
  gitCommit: string,
): Promise<Uint8Array> {
  const otherFields = { ...withoutSecrets(record), turns: undefined, gitCommit };
  const chunks = async function* () {
    yield '{"turns":';
    yield* turns;
    yield `,${JSON.stringify(otherFields, bigintReplacer).slice(1)}`;
  };
  return pipeline(chunks, createGzip(), buffer);
}

/** Returns the record as JSON. */
export async function unpackRecord(packed: Uint8Array): Promise<string> {
  return String(await unpack(packed));
}

/** Removes all persistent ids, since such an id is enough to play as its player. */
function withoutSecrets(record: ArchivedMatch): ArchivedMatch {
  const { allowedPersistentIds: _, ...config } = record.info.config;
  const players = record.info.players.map(({ persistentID: _, ...player }) => player);
  return { ...record, info: { ...record.info, config, players } };
}
