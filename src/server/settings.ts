import { clampHouseBonusCoins } from "../protocol/lobby/tiers";
import { MOST_MATCH_MINUTES } from "../protocol/match/gameConfig";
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
}

/** A server of the kind that the pages' voice library speaks to, and what signs for it. */
export interface VoiceSettings {
  url: string;
  key: string;
  secret: string;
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
    gitCommit: env.GIT_COMMIT?.trim() || "DEV",
    matchTimes: {
      ...defaultMatchTimes,
      lobby: env.LOBBY_SECONDS ? readNumber("LOBBY_SECONDS", env.LOBBY_SECONDS) * 1000 : undefined,
    },
    publicLobbies: {
      matchMinutes: env.MATCH_MINUTES
        ? readNumber("MATCH_MINUTES", env.MATCH_MINUTES, MOST_MATCH_MINUTES)
        : undefined,
      houseBonus: {
        public_10: clampHouseBonusCoins(Number(env.PUBLIC10_HOUSE_BONUS)),
        public_100: clampHouseBonusCoins(Number(env.PUBLIC100_HOUSE_BONUS)),
      },
    },
    voice: readVoice(env),
    textMessageUrl: readUrl("TEXT_MESSAGE_URL", env.TEXT_MESSAGE_URL),
  };
}

function readNumber(name: string, text: string, most = 999_999): number {
  if (/^[1-9]\d{0,5}$/.test(text) && Number(text) <= most) return Number(text);
  throw new Error(`${name} must be a number from 1 to ${most}, got ${JSON.stringify(text)}`);
}

function readVoice({ VOICE_URL: url, VOICE_KEY: key, VOICE_SECRET: secret }: NodeJS.ProcessEnv) {
  if (url && key && secret) return { url, key, secret };
  if (url || key || secret) throw new Error("Voice needs VOICE_URL, VOICE_KEY and VOICE_SECRET");
  return undefined;
}

function readUrl(name: string, text: string | undefined): string | undefined {
  if (!text || /^https?:$/.test(URL.canParse(text) ? new URL(text).protocol : "")) {
    return text || undefined;
  }
  // It may hold a key.
  throw new Error(`${name} must be an address that begins with http`);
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
