import { buffer } from "node:stream/consumers";
import { pipeline } from "node:stream/promises";
import { promisify } from "node:util";
import { createGzip, gunzip } from "node:zlib";
import { bigintReplacer } from "../../protocol/match/gameRecord";
import type { GameRecord } from "../../protocol/match/gameRecordSchema";

const unpack = promisify(gunzip);

export type ArchivedMatch = Omit<GameRecord, "turns">;

/** Takes the list of turns as JSON, in pieces. */
export function packRecord(
  record: ArchivedMatch,
  turns: Iterable<string> | AsyncIterable<string>,
  gitCommit: string,
): Promise<Uint8Array> {
  const rest = { ...withoutSecrets(record), turns: undefined, gitCommit };
  const pieces = async function* () {
    yield '{"turns":';
    yield* turns;
    yield `,${JSON.stringify(rest, bigintReplacer).slice(1)}`;
  };
  return pipeline(pieces, createGzip(), buffer);
}

/** As JSON. */
export async function unpackRecord(packed: Uint8Array): Promise<string> {
  return String(await unpack(packed));
}

/** Whoever knows a player's persistent id can play under it. */
function withoutSecrets(record: ArchivedMatch): ArchivedMatch {
  const { allowedPersistentIds: _, ...config } = record.info.config;
  const players = record.info.players.map(({ persistentID: _, ...player }) => player);
  return { ...record, info: { ...record.info, config, players } };
}
