/*
 * Writes a reply to the response, packed with gzip if the client accepts it and the content is
 * worth it. The headers are settled first, then the content is streamed.
 */
import type { ServerResponse } from "node:http";
import { Readable } from "node:stream";
import { pipeline } from "node:stream/promises";
import { createGzip } from "node:zlib";
import type { Reply } from "./reply";
import type { ServiceRequest } from "./ServiceRequest";

const compressibleTypes =
  /^(text\/|image\/svg|application\/(json|manifest\+json|octet-stream|wasm))/;

export async function sendReply(
  request: ServiceRequest,
  { status, headers, body }: Reply,
  response: ServerResponse,
): Promise<void> {
  const isCompressed =
    status === 200 &&
    body !== undefined &&
    body.length > 1024 &&
    compressibleTypes.test(headers["content-type"]) &&
    /\bgzip\b/.test(request.header("accept-encoding") ?? "");

  // The packed length is unknown at this point, so only unpacked content gets a `content-length`.
  response.writeHead(status, {
    "x-content-type-options": "nosniff",
    ...headers,
    ...(isCompressed && { "content-encoding": "gzip", vary: "accept-encoding" }),
    ...(!isCompressed && body && { "content-length": body.length }),
  });
  // HEAD gets the same headers as GET, but returns before `open` is called on a file.
  if (!body || request.method === "HEAD") {
    response.end();
    return;
  }
  const content = Buffer.isBuffer(body) ? Readable.from([body]) : body.open();
  if (isCompressed) await pipeline(content, createGzip({ level: 4 }), response);
  else await pipeline(content, response);
}
