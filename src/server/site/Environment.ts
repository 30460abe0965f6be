import { generateID } from "../../protocol/generateID";
import type { ParityCapability, RuntimeAuthConfig } from "../../protocol/site/runtimeAuthConfig";
import { type ServerConfig, serverConfigForEnv } from "../../protocol/site/serverConfig";
import type { DeploymentSlot, ServerEnvResponse } from "../../protocol/site/serverEnv";
import type { Settings } from "../settings";

/** A single server has nobody to take turns with. */
export const activeSlot: DeploymentSlot = "blue";

/** What clients have to know of this server before anything else. */
export class Environment {
  readonly serverConfig: ServerConfig;
  private readonly instanceId = generateID();
  /** The features that a service here stands behind. */
  private readonly capabilities: Partial<Record<ParityCapability, boolean>>;

  constructor(private readonly settings: Settings) {
    this.serverConfig = serverConfigForEnv(settings.gameEnv);
    this.capabilities = {
      achievements: true,
      announcements: true,
      archivedReplays: true,
      challengeDuels: true,
      checkout: settings.gameEnv === "dev",
      events: true,
      leaderboards: true,
      rankedMatchmaking: true,
      voicePtt: settings.voice !== undefined,
    };
  }

  get audience(): string {
    return this.serverConfig.jwtAudience();
  }

  /** For the phone app, and for pages that have lost touch. */
  envReply(origin: string): ServerEnvResponse {
    return {
      game_env: this.serverConfig.env(),
      num_workers: this.serverConfig.numWorkers(),
      auth_issuer: origin,
      auth_audience: this.audience,
      self_host_auth: true,
      parity_capabilities: this.capabilities,
    };
  }

  /** Every page carries the same in itself. */
  pageScript(): string {
    const { houseBonus } = this.settings.publicLobbies;
    const config: RuntimeAuthConfig = {
      apiBase: this.settings.apiBase,
      jwtAudience: this.audience,
      // The page hides what no service here stands behind.
      authMode: "self-host",
      turnstileEnabled: false,
      gameEnv: this.serverConfig.env(),
      numWorkers: this.serverConfig.numWorkers(),
      parityCapabilities: this.capabilities,
      deploymentSlot: activeSlot,
      activeDeploymentSlot: activeSlot,
      tutorialOnboardingEnabled: true,
      public10HouseBonusCoins: houseBonus.public_10,
      public100HouseBonusCoins: houseBonus.public_100,
      ...this.settings.page,
    };
    const globals = {
      __RUNTIME_AUTH_CONFIG__: config,
      GIT_COMMIT: this.settings.gitCommit,
      INSTANCE_ID: this.instanceId,
    };
    // A text must not end the script.
    return `Object.assign(globalThis, ${JSON.stringify(globals).replaceAll("<", "\\u003c")})`;
  }
}
