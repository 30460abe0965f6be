import type { DiscordUser } from "../../../protocol/services/account";
import { discordImageHost } from "../outsideHosts";

/** The account's own picture, or a default one. The names of animated pictures begin with "a_". */
export function discordAvatarUrl(
  user: Pick<DiscordUser, "id"> & Partial<DiscordUser>,
): string | null {
  const { id, avatar, discriminator } = user;
  if (avatar && /^\d+$/.test(id) && /^(a_)?[0-9a-f]+$/.test(avatar)) {
    const format = avatar.startsWith("a_") ? "gif" : "png";
    return `https://${discordImageHost}/avatars/${id}/${avatar}.${format}?size=64`;
  }
  const number = Number.parseInt(discriminator ?? "", 10);
  if (Number.isNaN(number)) return null;
  return `https://${discordImageHost}/embed/avatars/${number % 5}.png`;
}
