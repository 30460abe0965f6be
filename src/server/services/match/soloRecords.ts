import type { FastifyReply, FastifyRequest } from "fastify";
import { GameType } from "../../../protocol/vocabulary";
import { readSoloRecord } from "../../archive/soloRecord";
import type { Services } from "../../http/openServices";
import { Refusal } from "../../http/Refusal";
import { lineOf } from "../../http/sender";
import { Threads } from "../../threads/Threads";
import type { Backend } from "../Backend";

/** Up to here, a thread takes longer to start than the record to be read. */
const shortBytes = 64 * 1024;

/** From here on, it takes hours of play with thousands of orders. */
const longBytes = 1024 * 1024;
const limitOfLong = { max: 10, timeWindow: 3_600_000 };
/** Records that are on their way, or wait to be read, lie in memory. Short ones do not count. */
const mostWaiting = 16;
const mostWaitingOnLine = 4;

const options = { bodyLimit: 8 * 1024 * 1024, config: { rateLimit: { max: 60 } } };

/** Takes up the matches that players have played on their own machines. */
export function addSoloRecords(services: Services, backend: Backend): void {
  const { archive, matches, settings, soloWins } = backend;
  const { gitCommit } = settings;
  const threads = new Threads(1);
  const countLong = services.createRateLimit(limitOfLong);
  /** By their lines. */
  const waiting: string[] = [];

  /** Before the body is read. */
  async function admit(request: FastifyRequest, reply: FastifyReply): Promise<void> {
    const bytes = Number(request.headers["content-length"] ?? Number.POSITIVE_INFINITY);
    if (bytes <= shortBytes) return;
    const line = lineOf(request.raw, settings);
    const neighbours = waiting.filter((other) => other === line);
    if (waiting.length >= mostWaiting || neighbours.length >= mostWaitingOnLine) {
      throw new Refusal(503, "busy", "Too many records are waiting. Try again in a minute.");
    }
    waiting.push(line);
    reply.raw.once("close", () => waiting.splice(waiting.indexOf(line), 1));
    if (bytes <= longBytes) return;
    const count = await countLong(request);
    if (count.isAllowed || !count.isExceeded) return;
    throw new Refusal(429, "rate_limited", "Too many long records. Try again in an hour.");
  }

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
      { ...options, onRequest: admit },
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
