import { getRuntimeAuthConfig } from "./page/runtimeConfig";

/** Where linked Discord accounts have their pictures. */
export const discordImageHost = "cdn.discordapp.com";

/** The one host whose emoji pictures may stand in messages; empty for none. */
export const emojiImageHost: string = "";

/** The page of the tutorial video, made for a frame; empty where there is no video. */
export const TUTORIAL_VIDEO_EMBED_URL = getRuntimeAuthConfig()?.tutorialVideoUrl ?? "";

/** The site of Duskward, from which this game grew; empty to name it without a link. */
export const duskwardUrl: string = "";

/** Where the game is written. Its addresses in the news become short links; empty for none. */
export const changelogRepositoryUrl: string = "";

/** Where the people who write it have their pages, by their handles; empty for none. */
export const changelogProfileUrlBase: string = "";
