import type { OfficialChannel } from "../../../protocol/services/announcements";
import { parseUrl } from "../parseUrl";
import { phonePlugin } from "./phoneBridge";
import { getRuntimeAuthConfig, isAppMode } from "./runtimeConfig";

const telegramHandle: string = import.meta.env.VITE_TELEGRAM_HANDLE ?? "quellmark";
const baleHandle: string = import.meta.env.VITE_BALE_HANDLE ?? "quellmark";

const OFFICIAL_CHANNEL_DEFAULTS = {
  telegram: { handle: telegramHandle, url: `https://t.me/${telegramHandle}` },
  bale: { handle: baleHandle, url: `https://ble.ir/${baleHandle}` },
};

export interface OfficialChannels {
  telegram: OfficialChannel;
  bale: OfficialChannel;
}

/** Where the makers of the game speak to its players. */
export function getOfficialChannels(): OfficialChannels {
  return { ...OFFICIAL_CHANNEL_DEFAULTS, ...getRuntimeAuthConfig()?.officialChannels };
}

export function isOfficialChannelUrl(url: string | null | undefined): boolean {
  const { telegram, bale } = getOfficialChannels();
  const wanted = normalizeChannelUrl(url ?? "");
  return (
    wanted !== "" && [telegram, bale].some((channel) => normalizeChannelUrl(channel.url) === wanted)
  );
}

function normalizeChannelUrl(url: string): string {
  return url.trim().replace(/\/$/, "");
}

/** Opens a channel outside of the game, and nothing else. Answers whether it did. */
export async function openExternalUrl(url: string): Promise<boolean> {
  if (!isAllowedExternalUrl(url)) {
    console.warn("[openExternalUrl] blocked non-allowlisted url", url);
    return false;
  }
  await openOutside(url);
  return true;
}

function isAllowedExternalUrl(url: string): boolean {
  const channels = [OFFICIAL_CHANNEL_DEFAULTS, getOfficialChannels()];
  return channels.some(({ telegram, bale }) => url === telegram.url || url === bale.url);
}

/** For the link of an announcement, which may lead anywhere that is encrypted. */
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
