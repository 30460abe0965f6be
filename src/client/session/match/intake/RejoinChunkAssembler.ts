import type { ServerRejoinChunkMessage } from "../../../../protocol/connection/serverMessages";
import type { Turn } from "../../../../protocol/match/intents";
import { turnsChecksum } from "../../../../protocol/match/turnsChecksum";

type RejoinChunk = Pick<ServerRejoinChunkMessage, "seq" | "turns" | "checksum" | "last">;

type ChunkResult =
  | { ok: false; reason: "out_of_order" | "checksum" }
  | { ok: true; complete: false }
  | { ok: true; complete: true; turns: Turn[] };

/** Joins the parts in which the server sends what a returning player has missed. */
export class RejoinChunkAssembler {
  private expectedSeq = 0;
  private turns: Turn[] = [];

  /** After a refusal, only `reset` and a new set of chunks lead on. */
  push({ seq, turns, checksum, last }: RejoinChunk): ChunkResult {
    if (seq !== this.expectedSeq) return { ok: false, reason: "out_of_order" };
    if (checksum !== turnsChecksum(turns)) return { ok: false, reason: "checksum" };
    this.expectedSeq++;
    for (const turn of turns) this.turns.push(turn);
    if (!last) return { ok: true, complete: false };
    const complete = this.turns;
    this.reset();
    return { ok: true, complete: true, turns: complete };
  }

  reset(): void {
    this.expectedSeq = 0;
    this.turns = [];
  }
}
