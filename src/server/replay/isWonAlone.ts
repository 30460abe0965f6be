import { GameRecordSchema } from "../../protocol/match/gameRecordSchema";
import type { IntentType } from "../../protocol/match/intents";
import { unpackRecord } from "../archive/packedRecord";
import { replayMatch } from "./replayMatch";

/** Only a server gives these. A player who took over the leading nation would win without a fight. */
const serverOrders: readonly IntentType[] = ["assume_nation", "mark_disconnected"];

/** Replays a single-player match to see whether its player has won it. */
export async function isWonAlone({
  packed,
  siteFolders,
}: {
  /** Undefined when the record has been deleted. */
  packed?: Uint8Array;
  siteFolders: readonly string[];
}): Promise<boolean> {
  if (!packed) return false;
  const { info, turns } = GameRecordSchema.parse(JSON.parse(await unpackRecord(packed)));
  const [{ clientID, username }] = info.players;
  const { outcome } = await replayMatch({
    // Other fields of the record could give the player an advantage.
    startInfo: {
      gameID: info.gameID,
      lobbyCreatedAt: info.lobbyCreatedAt,
      config: info.config,
      players: [{ clientID, username }],
    },
    turns: turns.map(({ turnNumber, intents }) => ({
      turnNumber,
      intents: JSON.stringify(intents.filter(({ type }) => !serverOrders.includes(type))),
    })),
    numTurns: info.num_turns,
    siteFolders,
  });
  return outcome?.winner[0] === "player" && outcome.winner[1] === clientID;
}
