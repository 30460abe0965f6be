import { getRuntimeAuthConfig } from "./page/runtimeConfig";

/** The host of the profile pictures of linked Discord accounts. */
export const discordImageHost = "cdn.discordapp.com";

/** The only host from which messages may show emoji pictures. Empty if no host is allowed. */
export const emojiImageHost: string = "";

/** The page with the tutorial video, to be shown in an iframe. Empty if there is no video. */
export const TUTORIAL_VIDEO_EMBED_URL = getRuntimeAuthConfig()?.tutorialVideoUrl ?? "";

/** The website of Duskward, this game's predecessor. If empty, its name is shown without a link. */
export const duskwardUrl: string = "";

/** The game's source repository. The news shows its URLs as short links, unless this is empty. */
export const changelogRepositoryUrl: string = "";

/** The news links each "@handle" to the profile page below this URL, unless this is empty. */
export const changelogProfileUrlBase: string = "";
