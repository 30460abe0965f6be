import { fillTurnGaps } from "../../protocol/match/gameRecord";
import { GameRecordSchema } from "../../protocol/match/gameRecordSchema";
import { unpackRecord } from "../archive/packedRecord";
import { replayMatch } from "./replayMatch";

/** Replays a single-player match to see whether its player has won it. */
export async function isWonAlone({
  packed,
  siteFolders,
}: {
  packed: Uint8Array;
  siteFolders: readonly string[];
}): Promise<boolean> {
  const record = GameRecordSchema.parse(JSON.parse(await unpackRecord(packed)));
  const { info, turns } = fillTurnGaps(record);
  const [{ clientID, username }] = info.players;
  const { outcome } = await replayMatch({
    // Other fields of the record could give the player an advantage.
    startInfo: {
      gameID: info.gameID,
      lobbyCreatedAt: info.lobbyCreatedAt,
      config: info.config,
      players: [{ clientID, username }],
    },
    turns: turns.map(({ intents }) => JSON.stringify(intents)),
    siteFolders,
  });
  return outcome?.winner[0] === "player" && outcome.winner[1] === clientID;
}
