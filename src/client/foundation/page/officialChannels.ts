import type { RuntimeAuthConfig } from "../../../protocol/site/runtimeAuthConfig";
import { parseUrl } from "../parseUrl";
import { phonePlugin } from "./phoneBridge";
import { getRuntimeAuthConfig, isAppMode } from "./runtimeConfig";

/** The site's own messenger channels for its players. Empty if there are none. */
export function getOfficialChannels(): NonNullable<RuntimeAuthConfig["officialChannels"]> {
  return getRuntimeAuthConfig()?.officialChannels ?? {};
}

export function isOfficialChannelUrl(url: string | null | undefined): boolean {
  return channelUrls()
    .map(normalizeChannelUrl)
    .includes(normalizeChannelUrl(url ?? ""));
}

function channelUrls(): string[] {
  const { telegram, bale } = getOfficialChannels();
  return [telegram, bale].flatMap((channel) => channel?.url ?? []);
}

function normalizeChannelUrl(url: string): string {
  return url.trim().replace(/\/$/, "");
}

/** Opens an official channel outside the game. Returns false for all other URLs. */
export async function openExternalUrl(url: string): Promise<boolean> {
  if (!channelUrls().includes(url)) {
    console.warn("[openExternalUrl] blocked non-allowlisted url", url);
    return false;
  }
  await openOutside(url);
  return true;
}

/** Opens the link of an announcement, which may lead to any https page. */
export async function openAnnouncedUrl(url: string): Promise<boolean> {
  if (parseUrl(url)?.protocol !== "https:") return false;
  await openOutside(url);
  return true;
}

async function openOutside(url: string): Promise<void> {
  const browser = isAppMode() ? phonePlugin("Browser") : undefined;
  try {
    if (browser) return await browser.open({ url });
  } catch (error) {
    console.warn("[openExternalUrl] the browser of the app failed", error);
  }
  window.open(url, "_blank", "noopener,noreferrer");
}
