import { generateID } from "../../protocol/generateID";
import type { ParityCapability, RuntimeAuthConfig } from "../../protocol/site/runtimeAuthConfig";
import { type ServerConfig, serverConfigForEnv } from "../../protocol/site/serverConfig";
import type { DeploymentSlot, ServerEnvResponse } from "../../protocol/site/serverEnv";
import type { Settings } from "../settings";

/** Always the same slot, since this server is the only copy of the site. */
export const activeSlot: DeploymentSlot = "blue";

/** The facts about this server that clients need before they can use it. */
export class Environment {
  readonly serverConfig: ServerConfig;
  private readonly instanceId = generateID();
  /** The features that this server supports. */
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

  /** For the phone app, and for pages that have lost their connection. */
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

  /** A script in every page, with the same facts as `envReply`. */
  pageScript(): string {
    const { houseBonus } = this.settings.publicLobbies;
    const config: RuntimeAuthConfig = {
      apiBase: this.settings.apiBase,
      jwtAudience: this.audience,
      // In this mode, the page hides features that the server does not support.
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
    // A "</script>" in a text must not end the script.
    return `Object.assign(globalThis, ${JSON.stringify(globals).replaceAll("<", "\\u003c")})`;
  }
}
