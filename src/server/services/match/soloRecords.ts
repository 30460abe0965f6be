import type { FastifyRequest } from "fastify";
import { GameType } from "../../../protocol/vocabulary";
import { readSoloRecord } from "../../archive/soloRecord";
import type { Services } from "../../http/openServices";
import { Refusal } from "../../http/Refusal";
import { Threads } from "../../threads/Threads";
import type { Backend } from "../Backend";

/** Up to here, a thread takes longer to start than the record to be read. */
const shortBytes = 64 * 1024;

const options = { bodyLimit: 8 * 1024 * 1024, config: { rateLimit: { max: 60 } } };

/** Takes up the matches that players have played on their own machines. */
export function addSoloRecords(services: Services, backend: Backend): void {
  const { archive, matches, settings, soloWins } = backend;
  const { gitCommit } = settings;
  const threads = new Threads(1);

  services.register(async (scope) => {
    // To read a long match here would keep everybody's turns waiting.
    scope.removeAllContentTypeParsers();
    scope.addContentTypeParser<Buffer>(
      "*",
      { parseAs: "buffer" },
      async (_request: FastifyRequest, body: Buffer) => body,
    );
    scope.addHook("onClose", () => threads.stop());
    scope.post<{ Body: Buffer | undefined }>(
      "/w:worker(^\\d+$)/api/archive_singleplayer_game",
      options,
      async ({ body }) => {
        const isShort = !body || body.length <= shortBytes;
        const task = { body: body ?? Buffer.of(), gitCommit };
        const record = await (isShort ? readSoloRecord(task) : threads.run("readSoloRecord", task));
        if (!record) throw new Refusal(400, "invalid_input", "This is no record of a match.");
        const { info, packed } = record;
        if (info.config.gameType !== GameType.Singleplayer) {
          const reason = "The server keeps the other matches by itself.";
          throw new Refusal(400, "invalid_input", reason);
        }
        // Anybody could take the place of a match that is still being played.
        if (await matches.knows(info.gameID)) {
          throw new Refusal(409, "game_exists", "There is a game of this name.");
        }
        if (await archive.add(info.gameID, packed, gitCommit)) await soloWins.claim(info);
        return {};
      },
    );
  });
}
