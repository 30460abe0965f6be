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

export function staticAssetUrls(path: string): { primary: string; fallback: string } {
  return { primary: staticAssetUrl(path), fallback: staticAssetFallbackUrl(path) };
}

/** Takes the second address when the first gives an error, nothing or no answer in time. */
export async function fetchStaticAsset(path: string, request?: RequestInit): Promise<Response> {
  const load = (url: string) =>
    fetch(url, { ...request, signal: abortAfter(patienceMs, request?.signal) });
  const { primary, fallback } = staticAssetUrls(path);
  if (primary !== fallback) {
    try {
      const reply = await load(primary);
      if (reply.ok && (await reply.clone().blob()).size > 0) return reply;
    } catch {
      // The fallback answers for it.
    }
  }
  return load(fallback);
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
