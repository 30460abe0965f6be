import { getRuntimeAuthConfig, isAppMode } from "./page/runtimeConfig";
import { parseUrl } from "./parseUrl";

/** Whether the phone itself serves the page, under a scheme of the app or from the loopback. */
export function isLocalAppOrigin(): boolean {
  if (!isAppMode() || typeof location === "undefined") return false;
  const { protocol, hostname } = location;
  if (protocol !== "http:" && protocol !== "https:") return true;
  return hostname === "localhost" || hostname === "127.0.0.1";
}

export function staticAssetBaseUrl(): string | null {
  return trimTrailingSlash(getRuntimeAuthConfig()?.staticAssetBase?.trim() ?? "") || null;
}

export function trimTrailingSlash(text: string): string {
  return text.replace(/\/$/, "");
}

export function ensureLeadingSlash(path: string): string {
  return path.startsWith("/") ? path : `/${path}`;
}

export function hasUrlScheme(text: string): boolean {
  return /^[a-z][a-z\d+.-]*:/i.test(text);
}

/** None for a URL that cannot be read. */
export function pathAndQueryOf(url: string): string | null {
  if (!hasUrlScheme(url)) return ensureLeadingSlash(url);
  const parsed = parseUrl(url);
  if (!parsed) return null;
  // Some schemes have no slash there, and the path must not run on into the name of a host.
  return `${ensureLeadingSlash(parsed.pathname)}${parsed.search}`;
}

/** The app packs its pictures in another folder. */
export function appImagePath(path: string): string {
  return path.replace(/^\/resources\/images\//, "/images/");
}
