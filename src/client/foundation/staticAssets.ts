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

const patienceMs = 8000;

/** Where a picture, a sound or a table is: on the content host, where there is one. */
export function staticAssetUrl(path: string): string {
  const contentHost = isLocalAppOrigin() ? null : staticAssetBaseUrl();
  const file = contentHost && pathAndQueryOf(path);
  return file ? contentHost + file : staticAssetFallbackUrl(path);
}

/** Where the same file is when the content host fails. */
export function staticAssetFallbackUrl(path: string): string {
  if (isLocalAppOrigin()) {
    return hasUrlScheme(path) ? path : pageOrigin() + appImagePath(ensureLeadingSlash(path));
  }
  const file = pathAndQueryOf(path);
  return file === null ? path : (configuredFallbackBase() || pageOrigin()) + file;
}

/** Takes the second address when the first gives an error, nothing or no answer in time. */
export async function fetchStaticAsset(path: string, request?: RequestInit): Promise<Response> {
  const load = (url: string) =>
    fetch(url, { ...request, signal: abortAfter(patienceMs, request?.signal) });
  const url = staticAssetUrl(path);
  const fallbackUrl = staticAssetFallbackUrl(path);
  if (url !== fallbackUrl) {
    try {
      const reply = await load(url);
      if (reply.ok && (await reply.clone().blob()).size > 0) return reply;
    } catch {
      // The fallback answers for it.
    }
  }
  return load(fallbackUrl);
}

/** Where the map files are when they are not where the maps are loaded from first. */
export function remoteMapsBaseUrl(): string {
  const site = isLocalAppOrigin() ? baseOf(getRuntimeAuthConfig()?.webBase) : "";
  return `${configuredFallbackBase() || site || pageOrigin()}/maps`;
}

function configuredFallbackBase(): string {
  return baseOf(getRuntimeAuthConfig()?.staticAssetFallbackBase);
}

function baseOf(address: string | undefined): string {
  return trimTrailingSlash(address?.trim() ?? "");
}
