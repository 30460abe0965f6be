import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { FastifyReply, FastifyRequest } from "fastify";
import { z } from "zod";
import { HttpError } from "../http/HttpError";
import type { Services } from "../http/openServices";
import { originOf } from "../http/sender";
import type { Backend } from "../services/Backend";

/** The same page for all paths. Its scripts choose the screen. */
const pagePaths = ["/", "/index.html", "/streamer-mode", "/w:worker(^\\d+$)/game/:gameID"];

const params = z.object({ gameID: z.string() });

export function addPage(
  services: Services,
  readPage: () => Promise<string>,
  { archive, environment, settings, workQueue }: Backend,
): void {
  const script = environment.pageScript();
  for (const path of pagePaths) services.get(path, (request, reply) => sendPage(request, reply));
  // Browsers get the page, and programs the match's record from the archive.
  const options = { schema: { params }, exposeHeadRoute: false } as const;
  services.get("/game/:gameID", options, async (request, reply) => {
    reply.header("vary", "accept");
    if (request.headers.accept?.includes("text/html")) return sendPage(request, reply);
    const client = workQueue.clientOf(request.raw);
    const record = await archive.read(request.params.gameID, () => client.turn());
    if (!record) return reply.callNotFound();
    // Always packed: a record can be a thousand times as long when it is unpacked.
    return reply.type("application/json").header("content-encoding", "gzip").send(record);
  });

  async function sendPage(request: FastifyRequest, reply: FastifyReply) {
    if (request.originalUrl !== request.url) return reply.redirect(request.url);
    const page = await readPage();
    const html = page
      // The page's own scripts need this one, so it comes first.
      .replace(/<head[^>]*>/i, (head) => `${head}<script>${script}</script>`)
      // Chats show the picture of a link only if its address is whole.
      .replace(/"og:image" content="/, (start) => start + originOf(request.raw, settings));
    return reply
      .headers({ "content-type": "text/html; charset=utf-8", "cache-control": "no-cache" })
      .send(html);
  }
}

export async function readBuiltPage(folders: readonly string[]): Promise<string> {
  for (const folder of folders) {
    const page = await readFile(join(folder, "index.html"), "utf8").catch(() => null);
    if (page !== null) return page;
  }
  throw new HttpError(503, "page_missing", "The page has not been built yet.");
}
