import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { Refusal } from "../http/Refusal";
import type { Reply } from "../http/reply";
import type { ServiceRequest } from "../http/ServiceRequest";

/** The game is one page, whatever the player wants to see in it. */
export function isPagePath(path: string): boolean {
  return /^\/(index\.html|streamer-mode|(w\d+\/)?game\/[^/]+)?$/.test(path);
}

/** The archive shares its addresses with the pages of the games. */
export function wantsPage(request: ServiceRequest): boolean {
  const accepted = request.header("accept") ?? "";
  return accepted.includes("text/html") || !accepted.includes("application/json");
}

export async function pageReply(folders: readonly string[], script: string): Promise<Reply> {
  for (const folder of folders) {
    const page = await readFile(join(folder, "index.html"), "utf8").catch(() => null);
    if (page === null) continue;
    return {
      status: 200,
      headers: {
        "content-type": "text/html; charset=utf-8",
        "cache-control": "no-cache",
        vary: "accept",
      },
      // The scripts of the page need it, so it comes before them.
      body: Buffer.from(
        page.replace(/<head[^>]*>/i, (head) => `${head}<script>${script}</script>`),
      ),
    };
  }
  throw new Refusal(503, "page_missing", "The page has not been built yet.");
}
