import { stringHash } from "../textHash";

/** The environment of the program. Pages and server replies use these values. */
export enum GameEnv {
  Dev = "dev",
  Preprod = "staging",
  Prod = "prod",
}

const LOCAL_AUDIENCE = "localhost";
const LOCAL_ISSUER = "http://localhost:8787";
/** Accepts every visitor. Deployments that check for bots have their own key. */
const TEST_SITE_KEY = "1x00000000000000000000AA";

const environments = {
  [GameEnv.Dev]: {
    logName: "dev",
    numWorkers: 2,
    gameCreationRate: 180_000,
    jwtAudience: () => environmentVariable("AUTH_AUDIENCE") ?? LOCAL_AUDIENCE,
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
    jwtAudience: () => environmentVariable("AUTH_AUDIENCE") ?? "quellmark.example",
  },
} as const;

/** The settings of one environment, for clients and servers. */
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

  /** The issuers whose sign-in tokens are accepted. */
  jwtIssuers(): string[] {
    const issuers = environmentVariable("JWT_ISSUER");
    if (issuers !== undefined) {
      return issuers
        .split(",")
        .map((issuer) => issuer.trim())
        .filter((issuer) => issuer !== "");
    }
    const issuer = environmentVariable("AUTH_ISSUER");
    if (issuer !== undefined) return [issuer];
    const audience = this.jwtAudience();
    return [audience === LOCAL_AUDIENCE ? LOCAL_ISSUER : `https://api.${audience}`];
  }

  jwtIssuer(): string {
    return this.jwtIssuers()[0] ?? LOCAL_ISSUER;
  }

  turnstileSiteKey(): string {
    return TEST_SITE_KEY;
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

/** The number that the server has sent to this page. It replaces the defaults. */
let receivedNumWorkers: number | undefined;

export function setNumWorkers(count: number): void {
  receivedNumWorkers = validNumWorkers(count);
}

export function resolveNumWorkers(defaultCount: number): number {
  return receivedNumWorkers ?? parseNumWorkers(environmentVariable("NUM_WORKERS"), defaultCount);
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

/** The value of an environment variable. Pages have none. */
function environmentVariable(key: string): string | undefined {
  return typeof process === "undefined" ? undefined : process.env?.[key] || undefined;
}
