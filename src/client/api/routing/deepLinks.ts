import { parseUrl } from "../../foundation/parseUrl";
import { siteOrigin } from "../config/siteOrigin";

/** Pages that are opened by the part of the address after "#". */
const hashRoutes: readonly string[] = ["token-login", "purchase-completed"];

/** The page to show for a link that opened the phone app. Null for a link to another site. */
export function appDeepLinkToRoute(link: string): string | null {
  const url = parseUrl(link);
  if (!url) return null;
  const { protocol, host, pathname, search, hash } = url;
  // A path that begins with two slashes, or backslashes, would lead to another host.
  const path = pathname.replace(/^[/\\]*/, "/");
  const route = `${path}${search}${hash}`;
  if (protocol === "http:" || protocol === "https:") {
    return host === new URL(siteOrigin()).host ? route : null;
  }
  const name = host || path.slice(1);
  if (!name) return "/";
  return hashRoutes.includes(name) ? `#${name}${search}` : route;
}
