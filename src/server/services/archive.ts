import { GameRecordSchema } from "../../protocol/match/gameRecordSchema";
import { GameType } from "../../protocol/vocabulary";
import type { Services } from "../http/openServices";
import { Refusal } from "../http/Refusal";
import type { Backend } from "./Backend";

const options = {
  schema: { body: GameRecordSchema },
  bodyLimit: 8 * 1024 * 1024,
  config: { rateLimit: { max: 60 } },
};

/** Takes up the matches that players have played on their own machines. */
export function addArchive(services: Services, backend: Backend): void {
  const { archive, matches, settings, soloWins } = backend;
  services.post("/w:worker(^\\d+$)/api/archive_singleplayer_game", options, async ({ body }) => {
    if (body.info.config.gameType !== GameType.Singleplayer) {
      throw new Refusal(400, "invalid_input", "The server keeps the other matches by itself.");
    }
    // Anybody could take the place of a match that is still being played.
    if (await matches.knows(body.info.gameID)) {
      throw new Refusal(409, "game_exists", "There is a game of this name.");
    }
    const isNew = await archive.add(body, JSON.stringify(body.turns), settings.gitCommit);
    if (isNew) await soloWins.claim(body);
    return {};
  });
}
