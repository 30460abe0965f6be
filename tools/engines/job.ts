import type { GameStartInfo } from "../../src/protocol/match/gameStart";
import type { Turn } from "../../src/protocol/match/intents";

/** A recorded match, and the way in which a shell is to play it. */
export interface ShellJob {
  startInfo: GameStartInfo;
  turns: readonly Turn[];
  /** Where the files of the map are. */
  mapFolder: string;
  /** In this span of ticks, the state is digested after every so many of them. */
  digest: { from: number; every: number; to?: number };
  /** After this tick the whole state is written out, and the run ends. */
  describe?: number;
  /** So many turns come at once. */
  batch: number;
  /** Between two batches the page asks what it can ask. */
  withQuestions: boolean;
  /** Another match is played for so many ticks before. */
  ticksBefore: number;
}
