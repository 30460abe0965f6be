import { MAX_HOUSE_BONUS_COINS } from "../protocol/lobby/tiers";
import { MAX_MATCH_MINUTES } from "../protocol/match/gameConfig";
import type { RuntimeAuthConfig } from "../protocol/site/runtimeAuthConfig";
import { GameEnv, MAX_WORKERS } from "../protocol/site/serverConfig";
import { defaultMatchTimes, type MatchTimes } from "./matches/MatchTimes";
import type { PublicLobbySettings } from "./publicLobbies/publicConfig";

export interface Settings {
  /** 0 takes any that is free. */
  port: number;
  /** The address to listen on. None is every address of the machine. */
  host?: string;
  /**
   * Holds the database, unless another one is named, and what the organiser writes: events and
   * announcements. Whoever reads it can be anybody.
   */
  dataFolder: string;
  /** A PostgreSQL server. Processes that share one are one installation. */
  databaseUrl?: string;
  /** Where the page and its files are. The first folder that has a file gives it. */
  siteFolders: readonly string[];
  gameEnv: string;
  /** Why it is this one, for the operator. */
  gameEnvReason?: string;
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
  publicLobbies: PublicLobbySettings;
  /** Where the teams' voice rooms are. */
  voice?: VoiceSettings;
  /** Takes text messages for phones, as JSON with a phone and a text. */
  textMessageUrl?: string;
  /** What only this site has to show. */
  page?: Pick<RuntimeAuthConfig, "officialChannels" | "tutorialVideoUrl" | "hasPhoneApp">;
}

/** A server of the kind that the pages' voice library speaks to, and what signs for it. */
export interface VoiceSettings {
  url: string;
  key: string;
  secret: string;
}

export function readSettings(env: NodeJS.ProcessEnv): Settings {
  const isBehindProxy = readFlag("BEHIND_PROXY", env.BEHIND_PROXY);
  return {
    port: readNumber("PORT", env.PORT || "3000", 0, 65_535),
    // Whoever came past the proxy could pretend to be anybody's line.
    host: env.HOST || (isBehindProxy ? "127.0.0.1" : undefined),
    dataFolder: env.DATA_FOLDER || "data",
    databaseUrl: readDatabaseUrl(env.DATABASE_URL),
    siteFolders: ["dist", "public"],
    ...chooseGameEnv(env),
    workers: readWorkers(env),
    apiBase: readOrigin(env.AUTH_ISSUER || ""),
    isBehindProxy,
    gitCommit: env.GIT_COMMIT?.trim() || "DEV",
    matchTimes: {
      ...defaultMatchTimes,
      lobby: env.LOBBY_SECONDS
        ? readNumber("LOBBY_SECONDS", env.LOBBY_SECONDS, 1, 999_999) * 1000
        : undefined,
    },
    publicLobbies: {
      matchMinutes: env.MATCH_MINUTES
        ? readNumber("MATCH_MINUTES", env.MATCH_MINUTES, 1, MAX_MATCH_MINUTES)
        : undefined,
      houseBonus: {
        public_10: readHouseBonus("PUBLIC10_HOUSE_BONUS", env),
        public_100: readHouseBonus("PUBLIC100_HOUSE_BONUS", env),
      },
    },
    voice: readVoice(env),
    textMessageUrl: readUrl("TEXT_MESSAGE_URL", env.TEXT_MESSAGE_URL),
    page: {
      officialChannels: {
        telegram: readChannel("TELEGRAM_CHANNEL", env.TELEGRAM_CHANNEL, "https://t.me"),
        bale: readChannel("BALE_CHANNEL", env.BALE_CHANNEL, "https://ble.ir"),
      },
      tutorialVideoUrl: readUrl("TUTORIAL_VIDEO_URL", env.TUTORIAL_VIDEO_URL),
      hasPhoneApp: readFlag("PHONE_APP", env.PHONE_APP),
    },
  };
}

const gameEnvs: readonly string[] = Object.values(GameEnv);

/** "dev" gives coins away and shows the codes, so no public site may become one by oversight. */
function chooseGameEnv(env: NodeJS.ProcessEnv): Pick<Settings, "gameEnv" | "gameEnvReason"> {
  const { GAME_ENV: named, TEXT_MESSAGE_URL } = env;
  if (named && !gameEnvs.includes(named)) {
    throw new Error(`GAME_ENV must be one of ${gameEnvs}, got ${JSON.stringify(named)}`);
  }
  if (named === "dev" && TEXT_MESSAGE_URL) {
    throw new Error('GAME_ENV "dev" gives coins away: with TEXT_MESSAGE_URL it must be "prod"');
  }
  if (named) return { gameEnv: named, gameEnvReason: "GAME_ENV says so" };
  const sign = ["TEXT_MESSAGE_URL", "BEHIND_PROXY", "AUTH_ISSUER"].find((name) => env[name]);
  if (sign) return { gameEnv: "prod", gameEnvReason: `${sign} is set` };
  return { gameEnv: "dev", gameEnvReason: "nothing is set for a public site" };
}

function readFlag(name: string, text: string | undefined): boolean {
  if (!text || text === "1") return text === "1";
  throw new Error(`${name} must be 1 or not be set, got ${JSON.stringify(text)}`);
}

function readNumber(name: string, text: string, least: number, most: number): number {
  const number = /^\s*\d+\s*$/.test(text) ? Number(text) : Number.NaN;
  if (number >= least && number <= most) return number;
  throw new Error(
    `${name} must be a whole number from ${least} to ${most}, got ${JSON.stringify(text)}`,
  );
}

function readHouseBonus(name: string, env: NodeJS.ProcessEnv): number {
  return readNumber(name, env[name] || "0", 0, MAX_HOUSE_BONUS_COINS);
}

function readChannel(name: string, handle: string | undefined, service: string) {
  if (!handle) return undefined;
  if (/^\w+$/.test(handle)) return { handle, url: `${service}/${handle}` };
  throw new Error(`${name} must be a name such as quellmark_news, got ${JSON.stringify(handle)}`);
}

function readVoice({ VOICE_URL, VOICE_KEY: key, VOICE_SECRET: secret }: NodeJS.ProcessEnv) {
  const url = readUrl("VOICE_URL", VOICE_URL, "ws");
  if (url && key && secret) return { url, key, secret };
  if (url || key || secret) throw new Error("Voice needs VOICE_URL, VOICE_KEY and VOICE_SECRET");
  return undefined;
}

function readUrl(name: string, text: string | undefined, scheme: "http" | "ws" = "http") {
  if (!text) return undefined;
  const url = URL.canParse(text) ? new URL(text) : undefined;
  // The errors don't show it, since it may hold a key.
  if (!url || ![`${scheme}:`, `${scheme}s:`].includes(url.protocol)) {
    throw new Error(`${name} must begin with ${scheme}:// or ${scheme}s://`);
  }
  if (url.username || url.password) {
    throw new Error(`${name} can't carry a name and a password. A key may stand in its path`);
  }
  return text;
}

function readDatabaseUrl(text: string | undefined): string | undefined {
  if (!text || /^postgres(ql)?:\/\//i.test(text)) return text || undefined;
  // The error doesn't show the address, since that may hold a password.
  throw new Error("DATABASE_URL must begin with postgres:// or postgresql://");
}

function readWorkers({ WORKERS: text, NUM_WORKERS, DATABASE_URL }: NodeJS.ProcessEnv) {
  const most = readNumber("NUM_WORKERS", NUM_WORKERS || "1", 1, MAX_WORKERS) - 1;
  if (!text) return undefined;
  if (!/^\d+(,\d+)*$/.test(text)) {
    throw new Error(`WORKERS must be like 0,1,2, got ${JSON.stringify(text)}`);
  }
  if (!NUM_WORKERS || !DATABASE_URL) {
    throw new Error("WORKERS needs the NUM_WORKERS and the DATABASE_URL that all processes share");
  }
  const workers = text.split(",").map(Number);
  if (workers.every((worker) => worker <= most)) return workers;
  throw new Error(`WORKERS must be from 0 to ${most} with this NUM_WORKERS, got ${text}`);
}

function readOrigin(text: string): string {
  if (text === "") return "";
  const origin = URL.canParse(text) ? new URL(text).origin : "null";
  if (origin !== "null" && text.replace(/\/$/, "") === origin) return origin;
  throw new Error(`AUTH_ISSUER must be like https://play.example, got ${JSON.stringify(text)}`);
}
