import { parse as parseDatabaseUrl } from "pg-connection-string";
import { MAX_HOUSE_BONUS_COINS } from "../protocol/lobby/tiers";
import { MAX_MATCH_MINUTES } from "../protocol/match/gameConfig";
import type { RuntimeAuthConfig } from "../protocol/site/runtimeAuthConfig";
import { GameEnv, MAX_WORKERS } from "../protocol/site/serverConfig";
import { defaultMatchTimes, type MatchTimes } from "./matches/MatchTimes";
import type { PublicLobbySettings } from "./publicLobbies/publicConfig";

export interface Settings {
  /** 0 chooses a free port. */
  port: number;
  /** The address to listen on. All addresses of the machine by default. */
  host?: string;
  /**
   * Contains the SQLite database, `events.json` and `announcements.json`. Must stay private: its
   * secrets are enough to sign in as any player.
   */
  dataFolder: string;
  /** A PostgreSQL server in place of SQLite. Several processes can share it. */
  databaseUrl?: string;
  /** The folders with the page and its files. The first folder that has a file is used. */
  siteFolders: readonly string[];
  gameEnv: string;
  /** Why `gameEnv` has its value, for the log. */
  gameEnvReason?: string;
  /** The workers whose matches this process runs. All workers by default. */
  workers?: readonly number[];
  /**
   * The only origin of this site. With "", each page uses the origin from which it was opened, so
   * that a server in a home network works as localhost, by IP address and by name.
   */
  apiBase: string;
  /** Whether to trust a proxy about the client's IP address and protocol. */
  isBehindProxy: boolean;
  gitCommit: string;
  matchTimes: MatchTimes;
  publicLobbies: PublicLobbySettings;
  /** The server of the teams' voice chats. */
  voice?: VoiceSettings;
  /** Gets a POST request with `phone` and `text` as JSON for each text message. */
  textMessageUrl?: string;
  /** The links of this site that the page shows. */
  page?: Pick<RuntimeAuthConfig, "officialChannels" | "tutorialVideoUrl" | "hasPhoneApp">;
}

/** The voice server, and the key and secret that sign the players' tokens for it. */
export interface VoiceSettings {
  url: string;
  key: string;
  secret: string;
}

export function readSettings(env: NodeJS.ProcessEnv): Settings {
  const isBehindProxy = readFlag("BEHIND_PROXY", env.BEHIND_PROXY);
  return {
    port: readNumber("PORT", env.PORT || "3000", 0, 65_535),
    // Clients that bypass the proxy could pretend to have any IP address.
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

/** "dev" gives coins away and logs sign-in codes, so a public site must not get it by mistake. */
function chooseGameEnv(env: NodeJS.ProcessEnv): Pick<Settings, "gameEnv" | "gameEnvReason"> {
  const { GAME_ENV: gameEnv, TEXT_MESSAGE_URL } = env;
  if (gameEnv && !gameEnvs.includes(gameEnv)) {
    throw new Error(`GAME_ENV must be one of ${gameEnvs}, got ${JSON.stringify(gameEnv)}`);
  }
  if (gameEnv === "dev" && TEXT_MESSAGE_URL) {
    throw new Error('GAME_ENV "dev" gives coins away: with TEXT_MESSAGE_URL it must be "prod"');
  }
  if (gameEnv) return { gameEnv, gameEnvReason: "GAME_ENV is set" };
  const publicSetting = ["TEXT_MESSAGE_URL", "BEHIND_PROXY", "AUTH_ISSUER"].find(
    (name) => env[name],
  );
  if (publicSetting) return { gameEnv: "prod", gameEnvReason: `${publicSetting} is set` };
  return { gameEnv: "dev", gameEnvReason: "no setting of a public site is set" };
}

function readFlag(name: string, text: string | undefined): boolean {
  if (!text || text === "1") return text === "1";
  throw new Error(`${name} must be 1 or not be set, got ${JSON.stringify(text)}`);
}

function readNumber(name: string, text: string, min: number, max: number): number {
  const number = /^\s*\d+\s*$/.test(text) ? Number(text) : Number.NaN;
  if (number >= min && number <= max) return number;
  throw new Error(
    `${name} must be a whole number from ${min} to ${max}, got ${JSON.stringify(text)}`,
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
  if (url || key || secret)
    throw new Error("Voice chat needs VOICE_URL, VOICE_KEY and VOICE_SECRET");
  return undefined;
}

function readUrl(name: string, text: string | undefined, scheme: "http" | "ws" = "http") {
  if (!text) return undefined;
  const url = URL.canParse(text) ? new URL(text) : undefined;
  // The errors don't show the URL, since it can contain a key.
  if (!url || ![`${scheme}:`, `${scheme}s:`].includes(url.protocol)) {
    throw new Error(`${name} must begin with ${scheme}:// or ${scheme}s://`);
  }
  if (url.username || url.password) {
    throw new Error(
      `${name} must not contain a user name or a password. Its path can contain a key`,
    );
  }
  return text;
}

function readDatabaseUrl(text: string | undefined): string | undefined {
  if (!text) return undefined;
  // The errors don't show the URL, since it can contain a password.
  if (!/^postgres(ql)?:\/\//i.test(text)) {
    throw new Error("DATABASE_URL must begin with postgres:// or postgresql://");
  }
  try {
    parseDatabaseUrl(text);
  } catch (error) {
    const reason = error instanceof Error ? error.message : error;
    throw new Error(
      `DATABASE_URL cannot be used: ${reason}. If its password contains # / or ?, write %23 %2F or %3F`,
    );
  }
  return text;
}

function readWorkers({ WORKERS: text, NUM_WORKERS, DATABASE_URL }: NodeJS.ProcessEnv) {
  const maxWorker = readNumber("NUM_WORKERS", NUM_WORKERS || "1", 1, MAX_WORKERS) - 1;
  if (!text) return undefined;
  if (!/^\d+(,\d+)*$/.test(text)) {
    throw new Error(`WORKERS must be like 0,1,2, got ${JSON.stringify(text)}`);
  }
  if (!NUM_WORKERS || !DATABASE_URL) {
    throw new Error("WORKERS needs the NUM_WORKERS and the DATABASE_URL that all processes share");
  }
  const workers = text.split(",").map(Number);
  if (workers.every((worker) => worker <= maxWorker)) return workers;
  throw new Error(`WORKERS must be from 0 to ${maxWorker} with this NUM_WORKERS, got ${text}`);
}

function readOrigin(text: string): string {
  if (text === "") return "";
  const origin = URL.canParse(text) ? new URL(text).origin : "null";
  if (/^https?:/.test(origin) && text.replace(/\/$/, "") === origin) return origin;
  throw new Error(`AUTH_ISSUER must be like https://play.example, got ${JSON.stringify(text)}`);
}
