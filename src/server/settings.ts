import { defaultMatchTimes, type MatchTimes } from "./matches/MatchTimes";

export interface Settings {
  /** 0 takes any that is free. */
  port: number;
  /** The address to listen on. None is every address of the machine. */
  host?: string;
  /** Holds the database, unless another one is named. Whoever reads it can be anybody. */
  dataFolder: string;
  /** A PostgreSQL server. Processes that share one are one installation. */
  databaseUrl?: string;
  /** Where the page and its files are. The first folder that has a file gives it. */
  siteFolders: readonly string[];
  gameEnv: string;
  /** The workers whose games this process carries. None named is all of them. */
  workers?: readonly number[];
  /**
   * The one address of this site. "" lets a page use the origin under which it was opened,
   * so that one server answers as localhost, by its number and by its name in a home network.
   */
  apiBase: string;
  /** A proxy stands in front and tells who has asked, and how. */
  isBehindProxy: boolean;
  gitCommit: string;
  matchTimes: MatchTimes;
}

export function readSettings(env: NodeJS.ProcessEnv): Settings {
  return {
    port: readPort(env.PORT || "3000"),
    host: env.HOST || undefined,
    dataFolder: env.DATA_FOLDER || "data",
    databaseUrl: env.DATABASE_URL || undefined,
    siteFolders: ["dist", "public"],
    gameEnv: env.GAME_ENV || "dev",
    workers: env.WORKERS ? readWorkers(env.WORKERS) : undefined,
    apiBase: readOrigin(env.AUTH_ISSUER || ""),
    isBehindProxy: env.BEHIND_PROXY === "1",
    gitCommit: env.GIT_COMMIT || "DEV",
    matchTimes: defaultMatchTimes,
  };
}

function readPort(text: string): number {
  const port = Number(text);
  if (Number.isInteger(port) && port >= 0 && port <= 65_535) return port;
  throw new Error(`PORT must be a number from 0 to 65535, got ${JSON.stringify(text)}`);
}

function readWorkers(text: string): number[] {
  if (/^\d+(,\d+)*$/.test(text)) return text.split(",").map(Number);
  throw new Error(`WORKERS must be like 0,1,2, got ${JSON.stringify(text)}`);
}

function readOrigin(text: string): string {
  if (text === "") return "";
  const origin = URL.canParse(text) ? new URL(text).origin : "null";
  if (origin !== "null" && text.replace(/\/$/, "") === origin) return origin;
  throw new Error(`AUTH_ISSUER must be like https://play.example, got ${JSON.stringify(text)}`);
}
