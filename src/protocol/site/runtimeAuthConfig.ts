import type { DeploymentSlot } from "./serverEnv";

/** The app store through which players pay in an Android build. */
export type PaymentChannel = "bazaar" | "cpsa" | "myket";

/** Features that some servers don't have. */
export type ParityCapability =
  | "leaderboards"
  | "rankedMatchmaking"
  | "challengeDuels"
  | "voicePtt"
  | "archivedReplays"
  | "achievements"
  | "checkout"
  | "discordLink"
  | "announcements"
  | "events";

interface ChannelLink {
  handle: string;
  url: string;
}

/** The configuration that the server writes into the page as `__RUNTIME_AUTH_CONFIG__`. */
export interface RuntimeAuthConfig {
  /** The base address of the services, and the issuer of their tokens. "" is the page's origin. */
  apiBase: string;
  webBase?: string;
  jwtIssuer?: string;
  jwtAudience?: string;
  authMode?: string;
  turnstileEnabled?: boolean;
  analyticsEnabled?: boolean;
  crazyGamesEnabled?: boolean;
  gameEnv: string;
  port?: number;
  requireJwt?: boolean;
  appMode?: boolean;
  numWorkers?: number;
  parityCapabilities?: Partial<Record<ParityCapability, boolean>>;
  apkPaymentChannel?: PaymentChannel;
  apkPackageId?: string;
  officialChannels?: { telegram?: ChannelLink; bale?: ChannelLink };
  /** The page of the tutorial video, for a frame. */
  tutorialVideoUrl?: string;
  /** Whether phone browsers are sent to the pages that install the app. */
  hasPhoneApp?: boolean;
  /** The slot that served the page. */
  deploymentSlot?: DeploymentSlot;
  /** The slot that was active when the page was served. */
  activeDeploymentSlot?: DeploymentSlot;
  publicLobbyRelayWsBase?: string;
  gameWsRelayEnabled?: boolean;
  gameWsRelayBase?: string;
  staticAssetBase?: string;
  staticAssetFallbackBase?: string;
  tutorialOnboardingEnabled?: boolean;
  tutorialOnboardingVersion?: string;
  public10HouseBonusCoins?: number;
  public100HouseBonusCoins?: number;
}
