/*
 * Turns the bytes that a page sends into a packed record, by parsing, checking and then packing.
 * Bad JSON or a record that breaks the schema gives undefined, but an error while packing still
 * rejects.
 */
import { type GameRecord, GameRecordSchema } from "../../protocol/match/gameRecordSchema";
import { type ArchivedMatch, packRecord } from "./packedRecord";

const maxVersionLength = 80;

export interface SoloRecordTask {
  body: Uint8Array;
  gitCommit: string;
}

export interface SoloRecord {
  info: ArchivedMatch["info"];
  packed: Uint8Array;
}

/** Reads the record of a single-player match from a page. Undefined when it is not valid. */
export async function readSoloRecord({
  body,
  gitCommit,
}: SoloRecordTask): Promise<SoloRecord | undefined> {
  const record = parse(new TextDecoder().decode(body));
  if (record?.info.players.length !== 1 || record.version.length > maxVersionLength)
    return undefined;
  // The task's commit replaces any that the page names, as `packRecord` spreads it last.
  const packed = await packRecord(record, [JSON.stringify(record.turns)], gitCommit);
  return { info: record.info, packed };
}

function parse(text: string): GameRecord | undefined {
  try {
    return GameRecordSchema.safeParse(JSON.parse(text)).data;
  } catch {
    return undefined;
  }
}
