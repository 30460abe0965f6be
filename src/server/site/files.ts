import { resolve } from "node:path";
import staticFiles from "@fastify/static";
import { gameMaps, mapDirectory } from "../../protocol/maps";
import type { Services } from "../http/openServices";

/** Builds the files of a map if they are missing or out of date. */
export type PrepareMap = (directory: string, file: string) => Promise<void>;

/** Serves each file from the first folder that contains it. */
export async function addFiles(
  services: Services,
  folders: readonly string[],
  prepareMap: PrepareMap | undefined,
): Promise<void> {
  await services.register(staticFiles, {
    root: folders.map((folder) => resolve(folder)),
    index: false,
    cacheControl: false,
    preCompressed: true,
    suppressWarning: true,
    setHeaders: (reply, file) => void reply.header("cache-control", cachingOf(file)),
  });
  // Older links to pictures use this path.
  services.get("/resources/images/*", (request, reply) =>
    reply.sendFile(`images/${(request.params as { "*": string })["*"]}`),
  );

  if (!prepareMap) return;
  const directories = new Set<string>(gameMaps.map(mapDirectory));
  services.addHook("onRequest", async ({ url }) => {
    const [, directory, file] = /^\/maps\/(\w+)\/([\w.]+)/.exec(url) ?? [];
    if (directory && directories.has(directory)) await prepareMap(directory, file);
  });
}

/**
 * Built files have a hash of their content in their names, so they never change. Pictures and
 * sounds may be out of date for an hour. Maps must not: players with different ones would play
 * different matches.
 */
function cachingOf(file: string): string {
  if (/[\\/]assets[\\/]/.test(file)) return "public, max-age=31536000, immutable";
  return /\.(jpg|mp3|png|svg|webp|woff2)$/.test(file) ? "public, max-age=3600" : "no-cache";
}
