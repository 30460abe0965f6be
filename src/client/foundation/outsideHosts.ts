/** Where linked Discord accounts have their pictures. */
export const discordImageHost: string =
  import.meta.env.VITE_DISCORD_IMAGE_HOST ?? "cdn.discordapp.com";

/** The one host whose emoji pictures may stand in messages; empty for none. */
export const emojiImageHost: string = import.meta.env.VITE_EMOJI_IMAGE_HOST ?? "";

/** The page of the tutorial video, made for a frame; empty where there is no video. */
export const TUTORIAL_VIDEO_EMBED_URL: string = import.meta.env.VITE_TUTORIAL_VIDEO_EMBED_URL ?? "";

/** The site of Duskward, from which this game grew; empty to name it without a link. */
export const duskwardUrl: string = import.meta.env.VITE_DUSKWARD_URL ?? "";
