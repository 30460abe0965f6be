import { createReadStream } from "node:fs";
import { stat } from "node:fs/promises";
import { extname, join } from "node:path";
import { decodePath } from "../http/decodePath";
import type { Reply } from "../http/reply";
import type { ServiceRequest } from "../http/ServiceRequest";

const contentTypes: Readonly<Record<string, string>> = {
  ".css": "text/css; charset=utf-8",
  ".html": "text/html; charset=utf-8",
  ".jpg": "image/jpeg",
  ".js": "text/javascript; charset=utf-8",
  ".json": "application/json",
  ".md": "text/plain; charset=utf-8",
  ".mp3": "audio/mpeg",
  ".png": "image/png",
  ".svg": "image/svg+xml",
  ".txt": "text/plain; charset=utf-8",
  ".webp": "image/webp",
  ".woff2": "font/woff2",
  ".zip": "application/zip",
};

/** A file of the site; undefined when there is none. */
export async function fileReply(
  request: ServiceRequest,
  path: string,
  folders: readonly string[],
): Promise<Reply | undefined> {
  const name = decodePath(path);
  // No way up, no hidden files, and none of the tricks of other systems.
  if (/\/\.|[\\\0]/.test(name)) return undefined;
  for (const folder of folders) {
    const file = join(folder, name);
    const facts = await stat(file).catch(() => null);
    if (facts?.isFile()) return contentReply(request, file, facts);
  }
  return undefined;
}

function contentReply(
  request: ServiceRequest,
  file: string,
  { size, mtimeMs }: { size: number; mtimeMs: number },
): Reply {
  const type = contentTypes[extname(file)] ?? "application/octet-stream";
  const etag = `W/"${size.toString(36)}-${Math.floor(mtimeMs).toString(36)}"`;
  const headers = {
    "content-type": type,
    "cache-control": cachingOf(file, type),
    "accept-ranges": "bytes",
    etag,
  };
  if (request.header("if-none-match")?.includes(etag)) return { status: 304, headers };

  const part = partOf(request.header("range"), size);
  const { start, end } = part ?? { start: 0, end: size - 1 };
  const length = end - start + 1;
  return {
    status: part ? 206 : 200,
    headers: part ? { ...headers, "content-range": `bytes ${start}-${end}/${size}` } : headers,
    body: length > 0 ? { length, open: () => createReadStream(file, { start, end }) } : undefined,
  };
}

/**
 * The build names its files by their content. Pictures and sounds may be old for a while.
 * Maps must not: players with different ones would play different matches.
 */
function cachingOf(file: string, type: string): string {
  if (/[\\/]assets[\\/]/.test(file)) return "public, max-age=31536000, immutable";
  return /^(image|audio|font)\//.test(type) ? "public, max-age=3600" : "no-cache";
}

/** Some browsers play a sound only from a server that hands out parts of it. */
function partOf(range: string | undefined, size: number): { start: number; end: number } | null {
  const [, first, last] = range?.match(/^bytes=(\d*)-(\d*)$/) ?? [];
  if (!first && !last) return null;
  const start = first ? Number(first) : Math.max(0, size - Number(last));
  const end = first && last ? Math.min(Number(last), size - 1) : size - 1;
  return start <= end ? { start, end } : null;
}
