import { Refusal } from "../http/Refusal";
import type { Router } from "../http/Router";
import { type Reply, redirect } from "../http/reply";
import type { ServiceRequest } from "../http/ServiceRequest";
import { fileReply } from "./files";
import { isPagePath, pageReply, wantsPage } from "./page";

export interface Site {
  router: Router;
  /** The first folder that has a file gives it. */
  folders: readonly string[];
  /** Tells the page about its server. */
  pageScript: string;
}

/** Finds who answers: the page, a service or a file. */
export async function answerSite(request: ServiceRequest, site: Site): Promise<Reply> {
  const path = withoutSlot(request.path);
  const isReading = request.method === "GET" || request.method === "HEAD";
  if (isReading && isPagePath(path) && wantsPage(request)) {
    return path === request.path
      ? pageReply(site.folders, site.pageScript)
      : redirect(path + request.search);
  }
  const reply =
    (await site.router.answer(request, path)) ??
    (isReading ? await fileReply(request, withoutResources(path), site.folders) : undefined);
  if (reply) return reply;
  throw new Refusal(404, "not_found", "There is nothing here.");
}

/** An address may name the copy of the site that is to answer. Here there is only one. */
function withoutSlot(path: string): string {
  return path.replace(/^\/__slot\/(blue|green)(?=\/|$)/, "") || "/";
}

/** Pictures have an older address, too. */
function withoutResources(path: string): string {
  return path.replace(/^\/resources\/images\//, "/images/");
}
