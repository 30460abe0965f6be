import type { DeploymentSlot } from "../../../protocol/serverEnv";
import { isNativePlatform } from "../page/phoneBridge";

export type PaymentChannel = "bazaar" | "cpsa" | "myket";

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

/** What the server that serves the page writes into it. */
export interface RuntimeAuthConfig {
  /** The base address of the services and the issuer of their tokens; "" is the page's origin. */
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
  parityCapabilities?: Record<string, boolean>;
  apkPaymentChannel?: PaymentChannel;
  apkPackageId?: string;
  officialChannels?: { telegram?: ChannelLink; bale?: ChannelLink };
  /** The slot that served the page. */
  deploymentSlot?: DeploymentSlot;
  /** The slot that was active then. */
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

declare global {
  var __RUNTIME_AUTH_CONFIG__: RuntimeAuthConfig | undefined;
  /** The commit of this build. */
  var GIT_COMMIT: string | undefined;
  var INSTANCE_ID: string | undefined;
}

export function getRuntimeAuthConfig(): RuntimeAuthConfig | null {
  const config = globalThis.__RUNTIME_AUTH_CONFIG__;
  return typeof config?.apiBase === "string" ? config : null;
}

/** Whether this is the phone app rather than a browser. */
export function isAppMode(): boolean {
  return getRuntimeAuthConfig()?.appMode === true || isNativePlatform();
}

export function toDeploymentSlot(value: unknown): DeploymentSlot | null {
  return value === "blue" || value === "green" ? value : null;
}

export function runtimeDeploymentSlot(): DeploymentSlot | null {
  return toDeploymentSlot(getRuntimeAuthConfig()?.deploymentSlot);
}

export function runtimeActiveDeploymentSlot(): DeploymentSlot | null {
  return toDeploymentSlot(getRuntimeAuthConfig()?.activeDeploymentSlot);
}

/** The switches of the server win over those of the page. */
export function mergeParityCapabilities(capabilities: Record<string, boolean> | undefined): void {
  const config = globalThis.__RUNTIME_AUTH_CONFIG__;
  if (!config || !capabilities) return;
  globalThis.__RUNTIME_AUTH_CONFIG__ = {
    ...config,
    parityCapabilities: { ...config.parityCapabilities, ...capabilities },
  };
}

export function hasParityCapability(name: ParityCapability): boolean {
  return getRuntimeAuthConfig()?.parityCapabilities?.[name] === true;
}

export function isSelfHostMode(): boolean {
  return getRuntimeAuthConfig()?.authMode === "self-host";
}

export function isSelfHostFeatureOff(name: ParityCapability): boolean {
  return isSelfHostMode() && !hasParityCapability(name);
}

export function isCheckoutAvailable(): boolean {
  return !isSelfHostFeatureOff("checkout");
}
