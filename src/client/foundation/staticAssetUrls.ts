import { getRuntimeAuthConfig, isAppMode } from "./page/runtimeConfig";
import { parseUrl } from "./parseUrl";

/** Whether the phone app loaded the page from its own files: from localhost or a custom scheme. */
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

/** Null for an invalid URL. */
export function pathAndQueryOf(url: string): string | null {
  if (!hasUrlScheme(url)) return ensureLeadingSlash(url);
  const parsed = parseUrl(url);
  if (!parsed) return null;
  // With some schemes the path has no leading slash, and would become a part of the host's name.
  return `${ensureLeadingSlash(parsed.pathname)}${parsed.search}`;
}

/** The phone app has its pictures in /images instead of /resources/images. */
export function appImagePath(path: string): string {
  return path.replace(/^\/resources\/images\//, "/images/");
}
