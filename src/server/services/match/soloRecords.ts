import type { FastifyRequest } from "fastify";
import { GameType } from "../../../protocol/vocabulary";
import { readSoloRecord, type SoloRecord, type SoloRecordTask } from "../../archive/soloRecord";
import type { Services } from "../../http/openServices";
import { Refusal } from "../../http/Refusal";
import { ipAddressOf } from "../../http/sender";
import { isOutOfMemory, Threads } from "../../threads/Threads";
import type { Backend } from "../Backend";
import { Uploads } from "./Uploads";

/** Up to here, a thread takes longer to start than the record to be read. */
const shortBytes = 64 * 1024;
/** No text takes half of it before its fields are looked at. */
const threadMegabytes = 512;

/** From here on, it takes hours of play with thousands of orders. */
const longBytes = 1024 * 1024;
const limitOfLong = { max: 10, timeWindow: 3_600_000 };

/** Takes up the matches that players have played on their own machines. */
export function addSoloRecords(services: Services, backend: Backend): void {
  const { archive, matches, settings, soloWins } = backend;
  const { gitCommit } = settings;
  const threads = new Threads(1, threadMegabytes);
  const uploads = new Uploads(shortBytes);
  const countLong = services.createRateLimit(limitOfLong);

  async function read(body: Buffer): Promise<SoloRecord> {
    const task = { body, gitCommit };
    const record = await (body.length <= shortBytes ? readSoloRecord(task) : readInThread(task));
    if (record) return record;
    throw new Refusal(400, "invalid_input", "This is no record of a match.");
  }

  /** To read a long match here would keep everybody's turns waiting. */
  async function readInThread(task: SoloRecordTask): Promise<SoloRecord | undefined> {
    try {
      return await threads.run("readSoloRecord", task);
    } catch (error) {
      if (!isOutOfMemory(error)) throw error;
      throw new Refusal(413, "body_too_large", "This takes too much memory to be read.");
    }
  }

  async function keep({ info, packed }: SoloRecord): Promise<void> {
    if (info.config.gameType !== GameType.Singleplayer) {
      const reason = "The server keeps the other matches by itself.";
      throw new Refusal(400, "invalid_input", reason);
    }
    // Anybody could take the place of a match that is still being played.
    if (await matches.knows(info.gameID)) {
      throw new Refusal(409, "game_exists", "There is a game of this name.");
    }
    if (await archive.add(info.gameID, packed, gitCommit)) await soloWins.claim(info);
  }

  async function refuseTooMany(request: FastifyRequest): Promise<void> {
    const count = await countLong(request);
    if (count.isAllowed || !count.isExceeded) return;
    throw new Refusal(429, "rate_limited", "Too many long records. Try again in an hour.");
  }

  services.register(async (scope) => {
    scope.removeAllContentTypeParsers();
    scope.addContentTypeParser("*", (_request, _payload, done) => done(null));
    scope.addHook("onClose", () => threads.stop());
    scope.post(
      "/w:worker(^\\d+$)/api/archive_singleplayer_game",
      { decompress: false, config: { rateLimit: { max: 60 } } },
      async (request) => {
        const line = ipAddressOf(request.raw, settings);
        await uploads.receive(request.raw, line, async (body) => {
          const record = await read(body);
          if (body.length > longBytes) await refuseTooMany(request);
          await keep(record);
        });
        return {};
      },
    );
  });
}
