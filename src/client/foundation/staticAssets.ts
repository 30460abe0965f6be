import { pageOrigin } from "./page/pageOrigin";
import { getRuntimeAuthConfig } from "./page/runtimeConfig";
import {
  appImagePath,
  ensureLeadingSlash,
  hasUrlScheme,
  isLocalAppOrigin,
  pathAndQueryOf,
  staticAssetBaseUrl,
  trimTrailingSlash,
} from "./staticAssetUrls";
import { abortAfter } from "./timeLimit";

const timeoutMs = 8000;

/** The URL of a picture, sound or table: on the content host if there is one, else on the site. */
export function staticAssetUrl(path: string): string {
  const contentHost = isLocalAppOrigin() ? null : staticAssetBaseUrl();
  const file = contentHost && pathAndQueryOf(path);
  return file ? contentHost + file : staticAssetFallbackUrl(path);
}

/** The URL of the same file for when the content host fails. */
export function staticAssetFallbackUrl(path: string): string {
  if (isLocalAppOrigin()) {
    return hasUrlScheme(path) ? path : pageOrigin() + appImagePath(ensureLeadingSlash(path));
  }
  const file = pathAndQueryOf(path);
  return file === null ? path : (configuredFallbackBase() || pageOrigin()) + file;
}

export function staticAssetUrls(path: string): { primary: string; fallback: string } {
  return { primary: staticAssetUrl(path), fallback: staticAssetFallbackUrl(path) };
}

/** Uses the fallback URL if the primary one fails, times out or returns an empty file. */
export async function fetchStaticAsset(path: string, request?: RequestInit): Promise<Response> {
  const load = (url: string) =>
    fetch(url, { ...request, signal: abortAfter(timeoutMs, request?.signal) });
  const { primary, fallback } = staticAssetUrls(path);
  if (primary !== fallback) {
    try {
      const reply = await load(primary);
      if (reply.ok && (await reply.clone().blob()).size > 0) return reply;
    } catch {
      // The request below uses the fallback URL.
    }
  }
  return load(fallback);
}

/** The base URL for map files that can't be loaded from their usual URL. */
export function remoteMapsBaseUrl(): string {
  const site = isLocalAppOrigin() ? normalizeBaseUrl(getRuntimeAuthConfig()?.webBase) : "";
  return `${configuredFallbackBase() || site || pageOrigin()}/maps`;
}

function configuredFallbackBase(): string {
  return normalizeBaseUrl(getRuntimeAuthConfig()?.staticAssetFallbackBase);
}

function normalizeBaseUrl(url: string | undefined): string {
  return trimTrailingSlash(url?.trim() ?? "");
}
