/*
 * Renders small profile pictures and swaps in a second address when one fails to load. The path
 * travels on the image as a data attribute, from which the error handler works out the fallback.
 */
import { html } from "lit";
import { staticAssetFallbackUrl, staticAssetUrl } from "../foundation/staticAssets";

/** The icons of coins, levels and achievements. */
export const profileIconPaths = {
  tierCoin: "/images/profile/tier-coin.svg",
  level: "/images/profile/icon-level.svg",
  publicTier: "/images/profile/icon-public-tier.svg",
  soloMedal: "/images/profile/icon-solo-medal.svg",
  check: "/images/profile/icon-check.svg",
  trophy: "/images/profile/icon-trophy.svg",
} as const;

export function renderProfileIcon(path: string, className: string, width: number, height = width) {
  return html`
    <img
      class=${className}
      src=${staticAssetUrl(path)}
      data-profile-icon-path=${path}
      width=${width}
      height=${height}
      alt=""
      @error=${onProfileIconError}
    />
  `;
}

/** Tries the second address of the picture, once. */
export function onProfileIconError({ currentTarget }: Event): void {
  if (!(currentTarget instanceof HTMLImageElement)) return;
  const path = currentTarget.dataset.profileIconPath;
  if (!path) return;
  const fallback = staticAssetFallbackUrl(path);
  // This comparison ends the retries: if the fallback fails too, `src` already equals it and is
  // not assigned again. `src` reads back as an absolute address, so the two match only if the
  // fallback is absolute.
  if (currentTarget.src !== fallback) currentTarget.src = fallback;
}
