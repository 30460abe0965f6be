import { parseUrl } from "../../foundation/parseUrl";
import { siteOrigin } from "../config/siteOrigin";

/** These pages of the app open on the part after "#". */
const hashRoutes: readonly string[] = ["token-login", "purchase-completed"];

/** Where in the app a link leads that opened it. None for a link to elsewhere. */
export function appDeepLinkToRoute(link: string): string | null {
  const url = parseUrl(link);
  if (!url) return null;
  const { protocol, host, pathname, search, hash } = url;
  // Two slashes would lead to another host, and browsers take a backslash for one.
  const path = pathname.replace(/^[/\\]*/, "/");
  const route = `${path}${search}${hash}`;
  if (protocol === "http:" || protocol === "https:") {
    return host === new URL(siteOrigin()).host ? route : null;
  }
  const name = host || path.slice(1);
  if (!name) return "/";
  return hashRoutes.includes(name) ? `#${name}${search}` : route;
}
