export interface Settings {
  /** 0 takes any that is free. */
  port: number;
  /** The address to listen on. None is every address of the machine. */
  host?: string;
  /** Holds the accounts and the key that signs their tokens. Whoever reads it can be anybody. */
  dataFolder: string;
  /** Where the page and its files are. The first folder that has a file gives it. */
  siteFolders: readonly string[];
  gameEnv: string;
  /**
   * The one address of this site. "" lets a page use the origin under which it was opened,
   * so that one server answers as localhost, by its number and by its name in a home network.
   */
  apiBase: string;
  /** A proxy stands in front and tells who has asked, and how. */
  isBehindProxy: boolean;
  gitCommit: string;
}

export function readSettings(env: NodeJS.ProcessEnv): Settings {
  return {
    port: readPort(env.PORT || "3000"),
    host: env.HOST || undefined,
    dataFolder: env.DATA_FOLDER || "data",
    siteFolders: ["dist", "public"],
    gameEnv: env.GAME_ENV || "dev",
    apiBase: readOrigin(env.AUTH_ISSUER || ""),
    isBehindProxy: env.BEHIND_PROXY === "1",
    gitCommit: env.GIT_COMMIT || "DEV",
  };
}

function readPort(text: string): number {
  const port = Number(text);
  if (Number.isInteger(port) && port >= 0 && port <= 65_535) return port;
  throw new Error(`PORT must be a number from 0 to 65535, got ${JSON.stringify(text)}`);
}

function readOrigin(text: string): string {
  if (text === "") return "";
  const origin = URL.canParse(text) ? new URL(text).origin : "null";
  if (origin !== "null" && text.replace(/\/$/, "") === origin) return origin;
  throw new Error(`AUTH_ISSUER must be like https://play.example, got ${JSON.stringify(text)}`);
}
