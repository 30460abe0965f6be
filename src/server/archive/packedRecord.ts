import { promisify } from "node:util";
import { gunzip, gzip } from "node:zlib";
import { bigintReplacer } from "../../protocol/match/gameRecord";
import type { GameRecord } from "../../protocol/match/gameRecordSchema";

const pack = promisify(gzip);
const unpack = promisify(gunzip);

export type ArchivedMatch = Omit<GameRecord, "turns">;

/** Takes the turns as JSON. */
export function packRecord(
  record: ArchivedMatch,
  turns: string,
  gitCommit: string,
): Promise<Uint8Array> {
  const rest = { ...withoutSecrets(record), turns: undefined, gitCommit };
  return pack(`{"turns":${turns},${JSON.stringify(rest, bigintReplacer).slice(1)}`);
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
