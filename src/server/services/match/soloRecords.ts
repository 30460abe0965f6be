import type { IncomingMessage } from "node:http";
import { GameType } from "../../../protocol/vocabulary";
import { Archive } from "../../archive/Archive";
import { readSoloRecord, type SoloRecord, type SoloRecordTask } from "../../archive/soloRecord";
import { HttpError } from "../../http/HttpError";
import type { Services } from "../../http/openServices";
import { ipAddressOf } from "../../http/sender";
import { networkOf } from "../../sharing/limitsOf";
import { isOutOfMemory, Threads } from "../../threads/Threads";
import type { Backend } from "../Backend";
import { ownerOf } from "../ownerOf";
import { Uploads } from "./Uploads";

/** Shorter records are read without a thread, which would take longer to start. */
const shortBytes = 64 * 1024;
/** `JSON.parse` takes less than half of it for any body. */
const threadMegabytes = 512;

/** Stores the records of single-player matches, which run on the players' machines. */
export function addSoloRecords(services: Services, backend: Backend): void {
  const { archive, database, matches, settings, soloWins, workQueue } = backend;
  const { gitCommit } = settings;
  const threads = new Threads(1, threadMegabytes);
  const uploads = new Uploads(shortBytes);

  async function read(
    takeBody: () => Buffer,
    isShort: boolean,
    network: string,
  ): Promise<SoloRecord> {
    const readTask = () => ({ body: takeBody(), gitCommit });
    const record = await (isShort ? readSoloRecord(readTask()) : readInThread(readTask, network));
    if (record) return record;
    throw new HttpError(400, "invalid_input", "This is no record of a match.");
  }

  /** Reading a long record on the main thread would delay the turns of all matches. */
  async function readInThread(
    readTask: () => SoloRecordTask,
    network: string,
  ): Promise<SoloRecord | undefined> {
    try {
      return await threads.run("readSoloRecord", readTask, { owners: [network] });
    } catch (error) {
      if (!isOutOfMemory(error)) throw error;
      throw new HttpError(413, "body_too_large", "This takes too much memory to be read.");
    }
  }

  async function keep({ info, packed }: SoloRecord, request: IncomingMessage): Promise<void> {
    if (info.config.gameType !== GameType.Singleplayer) {
      const reason = "The server keeps the other matches by itself.";
      throw new HttpError(400, "invalid_input", reason);
    }
    // A record must not take the id of a match that is still being played.
    if (await matches.knows(info.gameID)) {
      throw new HttpError(409, "game_exists", "There is a game of this name.");
    }
    const [{ persistentID }] = info.players;
    const owner = await ownerOf(persistentID?.toLowerCase(), request, backend);
    if (!(await archive.reserveSpace(owner, packed.length))) {
      throw new HttpError(429, "archive_full", "There is room for more records tomorrow.");
    }
    // In one transaction: after an error, the page sends the record again, and only a new record
    // can be claimed.
    const claim = await database.transaction().execute(async (transaction) => {
      const isNew = await new Archive(transaction).add(info.gameID, packed, gitCommit);
      return isNew ? soloWins.claim(transaction, info) : undefined;
    });
    if (claim) void soloWins.check(claim);
  }

  services.register(async (scope) => {
    scope.removeAllContentTypeParsers();
    scope.addContentTypeParser("*", (_request, _payload, done) => done(null));
    scope.addHook("onClose", () => threads.stop());
    scope.post(
      "/w:worker(^\\d+$)/api/archive_singleplayer_game",
      { decompress: false },
      async ({ raw }) => {
        const client = workQueue.clientOf(raw);
        // A slow upload must not block other requests of the IP address.
        client.address.end(raw);
        const network = networkOf(ipAddressOf(raw, settings));
        await uploads.receive(raw, network, async (takeBody, isShort) => {
          // When a lesson ends, a whole school may send its records at the same moment.
          await client.turn();
          const record = await read(takeBody, isShort, network);
          // Waiting takes memory, and the thread reads only a few long records in a second.
          if (isShort) await client.address.begin(raw);
          await keep(record, raw);
        });
        return {};
      },
    );
  });
}
