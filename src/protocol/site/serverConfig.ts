import { stringHash } from "../textHash";

/** Where the program runs. The values are the names by which pages and replies call it. */
export enum GameEnv {
  Dev = "dev",
  Preprod = "staging",
  Prod = "prod",
}

const LOCAL_AUDIENCE = "localhost";
const LOCAL_ISSUER = "http://localhost:8787";
/** Passes every visitor; a deployment that checks for bots has its own. */
const OPEN_SITE_KEY = "1x00000000000000000000AA";

const environments = {
  [GameEnv.Dev]: {
    logName: "dev",
    numWorkers: 2,
    gameCreationRate: 180_000,
    jwtAudience: () => setting("AUTH_AUDIENCE") ?? LOCAL_AUDIENCE,
  },
  [GameEnv.Preprod]: {
    logName: "preprod",
    numWorkers: 2,
    gameCreationRate: 120_000,
    jwtAudience: () => "staging.quellmark.example",
  },
  [GameEnv.Prod]: {
    logName: "prod",
    numWorkers: 20,
    gameCreationRate: 120_000,
    jwtAudience: () => setting("AUTH_AUDIENCE") ?? "quellmark.example",
  },
} as const;

/** The environment that a client or a server belongs to. */
export class ServerConfig {
  constructor(private readonly gameEnv: GameEnv) {}

  env(): GameEnv {
    return this.gameEnv;
  }

  numWorkers(): number {
    return resolveNumWorkers(environments[this.gameEnv].numWorkers);
  }

  turnIntervalMs(): number {
    return 100;
  }

  /** How long a public lobby stays open, in milliseconds. */
  gameCreationRate(): number {
    return environments[this.gameEnv].gameCreationRate;
  }

  /** The worker that hosts a game. */
  workerIndex(gameID: string): number {
    return stringHash(gameID) % this.numWorkers();
  }

  workerPath(gameID: string): string {
    return this.workerPathByIndex(this.workerIndex(gameID));
  }

  workerPathByIndex(index: number): string {
    return `w${index}`;
  }

  jwtAudience(): string {
    return environments[this.gameEnv].jwtAudience();
  }

  /** Whose sign-in tokens are accepted. */
  jwtIssuers(): string[] {
    const issuers = setting("JWT_ISSUER");
    if (issuers !== undefined) {
      return issuers
        .split(",")
        .map((issuer) => issuer.trim())
        .filter((issuer) => issuer !== "");
    }
    const issuer = setting("AUTH_ISSUER");
    if (issuer !== undefined) return [issuer];
    const audience = this.jwtAudience();
    return [audience === LOCAL_AUDIENCE ? LOCAL_ISSUER : `https://api.${audience}`];
  }

  jwtIssuer(): string {
    return this.jwtIssuers()[0] ?? LOCAL_ISSUER;
  }

  turnstileSiteKey(): string {
    return OPEN_SITE_KEY;
  }
}

export function serverConfigForEnv(name: string): ServerConfig {
  const env = Object.values(GameEnv).find((known) => known === name);
  if (env === undefined) {
    throw new Error(`unsupported server configuration: ${name}`);
  }
  console.log(`using ${environments[env].logName} server config`);
  return new ServerConfig(env);
}

const MIN_WORKERS = 1;
export const MAX_WORKERS = 40;

/** What the server told this page, which outranks the defaults. */
let toldNumWorkers: number | undefined;

export function setNumWorkers(count: number): void {
  toldNumWorkers = validNumWorkers(count);
}

export function resolveNumWorkers(defaultCount: number): number {
  return toldNumWorkers ?? parseNumWorkers(setting("NUM_WORKERS"), defaultCount);
}

export function parseNumWorkers(text: string | undefined, defaultCount: number): number {
  if (text === undefined || text.trim() === "") return validNumWorkers(defaultCount);
  const count = Number.parseInt(text, 10);
  if (!isNumWorkers(count)) {
    throw new Error(
      `NUM_WORKERS must be an integer ${MIN_WORKERS}-${MAX_WORKERS}, got ${JSON.stringify(text)}`,
    );
  }
  return count;
}

function validNumWorkers(count: number): number {
  if (!isNumWorkers(count)) {
    throw new Error(`worker count must be an integer ${MIN_WORKERS}-${MAX_WORKERS}, got ${count}`);
  }
  return count;
}

function isNumWorkers(count: number): boolean {
  return Number.isInteger(count) && count >= MIN_WORKERS && count <= MAX_WORKERS;
}

/** A key of the process environment. A page has none. */
function setting(key: string): string | undefined {
  return typeof process === "undefined" ? undefined : process.env?.[key] || undefined;
}
